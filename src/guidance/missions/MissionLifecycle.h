#pragma once

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"
#include "guidance/missions/IMissionService.h"
#include "meta/social/SocialEvent.h"

class MissionLevelObjectiveTracker;

/// Knows all missions that the player is at, whoever offers them, and moves them on. Main thread only.
class MissionLifecycle : public IAsyncInitializable {
 public:
  /// Null while there is none.
  static MissionLifecycle* Instance();

  void AsyncInitialize(std::function<void()> callback) override;

  /// Providers live elsewhere, as services, for as long as this one. A second time changes nothing.
  MissionLifecycle& AddActiveMissionProvider(IMissionService& provider);
  /// The first provider of the class, or null.
  template <class T>
  T* GetService() const {
    for (IMissionService* provider : _providers) {
      if (auto* found = dynamic_cast<T*>(provider)) return found;
    }
    return nullptr;
  }

  std::vector<MissionProgressPtr> GetAllActiveMissionsProgress() const;
  /// Null when the player isn't at it.
  MissionProgressPtr GetMissionProgressForMissionUniqueID(const std::string& id) const;
  /// A new attempt.
  MissionProgressPtr BuildMissionProgress(std::shared_ptr<const Mission> mission, bool sendStart);

  /// False when nothing counts at the moment. `force`: whatever the objective's conditions say.
  bool AdvanceObjective(MissionProgress& progress, int amount, bool force = false);
  bool AdvanceObjective(const std::string& missionId, int amount, bool force = false);
  /// Notices it when the objective was reached for the first time.
  bool CheckIfMissionIsDone(MissionProgress& progress);
  /// For developers.
  bool ForceObjectiveOnMissionToComplete(MissionProgress& progress);

  /// What counts for missions in the level that starts. The first argument: it was won before; the second:
  /// there are no more levels to play.
  std::vector<std::shared_ptr<MissionLevelObjectiveTracker>> BuildLevelObjectiveTrackers(
      bool isAReplay, bool isAtEndOfContent);
  virtual bool CheckIfPrerequisitesAreSatisfied(const MissionLevelObjectiveTracker& tracker);

  /// Tells all progress that wasn't told yet.
  void AttemptToSendAnalyticsProgressUpdates();
  void AfterLevel();
  virtual void AttemptToSendAnalyticsProgressUpdates(MissionProgress& progress, bool forceFlush);
  virtual void SendAnalyticsForMissionStart(const MissionProgress& progress);
  virtual void SendAnalyticsForMissionCompletion(const MissionProgress& progress);
  virtual AnalyticsParameters MakeAnalyticsParametersForMission(const MissionProgress& progress) const;
  void SendAnalyticsEvent(const MissionProgress& progress, const std::string& event,
                          const AnalyticsParameters& extra = {}) const;

 protected:
  virtual void DidCompleteMissionForTheFirstTime(MissionProgress& progress);

 private:
  std::vector<IMissionService*> _providers;
  bool _isInitialized = false;
};

/// The game's: objectives are also moved on by what happens outside of levels.
class KQMissionLifecycle : public MissionLifecycle {
 public:
  /// A mission was completed; comes on the main thread, once for each.
  Signal<const MissionProgressPtr&> MissionCompleted;

  /// Asks for each objective how much to add; what is below 1 adds nothing.
  void AdvanceObjectivesByCriteria(const std::function<int(const Objective&)>& criterion);
  void UpdateSocialObjectives(const SocialEvent& event);
  void AsyncInitialize(std::function<void()> callback) override;

 protected:
  void DidCompleteMissionForTheFirstTime(MissionProgress& progress) override;

 private:
  Subscription _socialEvents;
};
