#pragma once

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"
#include "guidance/missions/IMissionService.h"
#include "meta/social/SocialEvent.h"

class MissionLevelObjectiveTracker;

/// Manages all missions that the player has started, from all providers. Main thread only.
class MissionLifecycle : public IAsyncInitializable {
 public:
  /// Returns null if it doesn't exist.
  static MissionLifecycle* Instance();

  void AsyncInitialize(std::function<void()> callback) override;

  /// provider must outlive this object. Ignores providers that were already added.
  MissionLifecycle& AddActiveMissionProvider(IMissionService& provider);
  /// Returns the first provider of this class, or null.
  template <class T>
  T* GetService() const {
    for (IMissionService* provider : _providers) {
      if (auto* found = dynamic_cast<T*>(provider)) return found;
    }
    return nullptr;
  }

  std::vector<MissionProgressPtr> GetAllActiveMissionsProgress() const;
  /// Returns null if no provider finds the mission.
  MissionProgressPtr GetMissionProgressForMissionUniqueID(const std::string& id) const;
  /// Creates the progress for a new attempt at the mission. sendStart: reports the start to analytics.
  MissionProgressPtr BuildMissionProgress(std::shared_ptr<const Mission> mission, bool sendStart);

  /// Returns false if the mission is unknown or its objective doesn't accept progress at the moment. force:
  /// ignores the objective's prerequisites.
  bool AdvanceObjective(MissionProgress& progress, int amount, bool force = false);
  bool AdvanceObjective(const std::string& missionId, int amount, bool force = false);
  /// Returns whether the objective is reached. The first time, also marks the mission as completed and
  /// reports it.
  bool CheckIfMissionIsDone(MissionProgress& progress);
  /// For debugging.
  bool ForceObjectiveOnMissionToComplete(MissionProgress& progress);

  /// Creates trackers for the starting level. isAReplay: the level was won before. isAtEndOfContent: the
  /// player has completed the main path.
  std::vector<std::shared_ptr<MissionLevelObjectiveTracker>> BuildLevelObjectiveTrackers(
      bool isAReplay, bool isAtEndOfContent);
  virtual bool CheckIfPrerequisitesAreSatisfied(const MissionLevelObjectiveTracker& tracker);

  /// Sends the pending progress of all active missions.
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

/// This game's mission lifecycle. Also advances objectives outside of levels.
class KQMissionLifecycle : public MissionLifecycle {
 public:
  /// Sent when a mission has been completed, with a copy of its progress.
  Signal<const MissionProgressPtr&> MissionCompleted;

  /// Advances each mission by the value that the criterion returns for its objective. Values below 1 are
  /// ignored.
  void AdvanceObjectivesByCriteria(const std::function<int(const Objective&)>& criterion);
  /// Advances objectives that count collected rewards. `RewardablesManager` calls it for all rewards that it
  /// grants.
  void CountReward(const RewardGrant& reward, const std::string& source);
  void UpdateSocialObjectives(const SocialEvent& event);
  void AsyncInitialize(std::function<void()> callback) override;

 protected:
  void DidCompleteMissionForTheFirstTime(MissionProgress& progress) override;

 private:
  Subscription _socialEvents;
};
