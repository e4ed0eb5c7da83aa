/*
 * Advances the missions of all registered providers, detects their completion and reports both to
 * analytics. The missions stay with the providers: their progress objects are fetched again for
 * each operation and changed in place. An increment runs through AdvanceObjective and
 * CheckIfMissionIsDone, and the first completion ends in DidCompleteMissionForTheFirstTime, which
 * KQMissionLifecycle extends. For a level, BuildLevelObjectiveTrackers creates the trackers, whose
 * counts come back through AdvanceObjective, followed by one call of AfterLevel.
 * KQMissionLifecycle also advances objectives for rewards and social events.
 */
#include "guidance/missions/MissionLifecycle.h"

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/threading/TaskQueue.h"
#include "guidance/missions/LevelObjective.h"
#include "guidance/missions/MissionAnalytics.h"
#include "guidance/missions/Objectives.h"
#include "meta/social/SocialService.h"

namespace {
const Logger logger("MissionLifecycle");
using Events = MissionAnalytics::Events;
using Parameters = MissionAnalytics::Parameters;
}  // namespace

MissionLifecycle* MissionLifecycle::Instance() {
  return Services::Get<MissionLifecycle>();
}

void MissionLifecycle::AsyncInitialize(std::function<void()> callback) {
  _isInitialized = true;
  for (size_t i = 0; i < _providers.size(); ++i) _providers[i]->Initialize();
  SafeInvoke(callback);
}

MissionLifecycle& MissionLifecycle::AddActiveMissionProvider(IMissionService& provider) {
  // Adding the same provider twice has no effect; otherwise its missions would be listed and
  // advanced twice. Only the address is stored, so the provider must outlive its use here.
  if (std::find(_providers.begin(), _providers.end(), &provider) != _providers.end()) return *this;
  _providers.push_back(&provider);
  if (_isInitialized) provider.Initialize();
  return *this;
}

std::vector<MissionProgressPtr> MissionLifecycle::GetAllActiveMissionsProgress() const {
  std::vector<MissionProgressPtr> all;
  for (IMissionService* provider : _providers) {
    // The provider returns its list by value, so moving the pointers out of it doesn't change the
    // provider's own data.
    for (auto& progress : provider->GetAllActiveMissions()) all.push_back(std::move(progress));
  }
  return all;
}

MissionProgressPtr MissionLifecycle::GetMissionProgressForMissionUniqueID(const std::string& id) const {
  if (id.empty()) return nullptr;
  for (IMissionService* provider : _providers) {
    // Asks FindMission instead of searching the active missions, because a provider may still find
    // a mission that expired during the level. The provider that was added first wins.
    if (auto progress = provider->FindMission(id)) return progress;
  }
  return nullptr;
}

MissionProgressPtr MissionLifecycle::BuildMissionProgress(std::shared_ptr<const Mission> mission,
                                                          bool sendStart) {
  const auto progress = std::make_shared<MissionProgress>();
  progress->AttachMission(std::move(mission));
  // The mission and the attempt ID must both be set before the start event is sent, since its
  // parameters are read from them.
  progress->GeneratedAttemptId = MissionProgress::GenRandomAttemptId();
  if (sendStart) SendAnalyticsForMissionStart(*progress);
  return progress;
}

bool MissionLifecycle::AdvanceObjective(MissionProgress& progress, int amount, bool force) {
  // False means that the increment was refused; then nothing is reported and completion isn't
  // checked. An amount of 0 can be accepted too, which CheckIfPrerequisitesAreSatisfied uses.
  if (!progress.IncrementObjectiveByAmount(amount, force)) return false;
  // Comes before the completion check, so that the progress update is queued ahead of the
  // completion event.
  if (amount > 0) AttemptToSendAnalyticsProgressUpdates(progress, false);
  CheckIfMissionIsDone(progress);
  return true;
}

bool MissionLifecycle::AdvanceObjective(const std::string& missionId, int amount, bool force) {
  if (const auto progress = GetMissionProgressForMissionUniqueID(missionId)) {
    return AdvanceObjective(*progress, amount, force);
  }
  logger.Warn("Objectives not advanced by MissionLifecycle - could not find mission with unique ID: {}",
              missionId);
  return false;
}

bool MissionLifecycle::CheckIfMissionIsDone(MissionProgress& progress) {
  if (!progress.IsObjectiveComplete()) return false;
  // The exchange sets the flag and returns its old value, so the hook runs on the first completion
  // only. Later calls still return true.
  if (!std::exchange(progress.DidComplete, true)) DidCompleteMissionForTheFirstTime(progress);
  return true;
}

bool MissionLifecycle::ForceObjectiveOnMissionToComplete(MissionProgress& progress) {
  return progress.ForceObjectiveToComplete() && CheckIfMissionIsDone(progress);
}

void MissionLifecycle::DidCompleteMissionForTheFirstTime(MissionProgress& progress) {
  SendAnalyticsForMissionCompletion(progress);
}

std::vector<MissionTrackerPtr> MissionLifecycle::BuildLevelObjectiveTrackers(bool isAReplay,
                                                                             bool isAtEndOfContent) {
  std::vector<MissionTrackerPtr> trackers;
  for (IMissionService* provider : _providers) {
    for (const auto& progress : provider->GetAllActiveMissions()) {
      const auto* objective =
          progress ? dynamic_cast<const LevelObjective*>(progress->GetObjective()) : nullptr;
      // Skips missing progress, missions without an objective and objectives that don't progress
      // in levels, since the cast gives null for all of them.
      if (!objective) continue;
      auto tracker = objective->CreateTracker({provider->GetProviderCategoryKey(), progress->UniqueId()},
                                              isAReplay, isAtEndOfContent);
      if (tracker && CheckIfPrerequisitesAreSatisfied(*tracker)) trackers.push_back(std::move(tracker));
    }
  }
  return trackers;
}

bool MissionLifecycle::CheckIfPrerequisitesAreSatisfied(const MissionLevelObjectiveTracker& tracker) {
  // Advancing by 0 asks whether an increment would be accepted, without adding progress or sending
  // an update. It still runs the completion check, so an objective that is already complete can be
  // marked and reported here.
  return AdvanceObjective(tracker.SourceData.MissionUniqueIdentifier, 0);
}

void MissionLifecycle::AttemptToSendAnalyticsProgressUpdates() {
  for (const auto& progress : GetAllActiveMissionsProgress()) {
    AttemptToSendAnalyticsProgressUpdates(*progress, true);
  }
}

void MissionLifecycle::AfterLevel() {
  const std::vector<MissionProgressPtr> missions = GetAllActiveMissionsProgress();
  // Remembers which missions advanced before the events are sent. If A has the flag and B doesn't,
  // A gets it back for the providers, and both are without it at the end. The copied pointers keep
  // the progress objects alive even if a provider drops a mission in AfterLevel.
  std::vector<MissionProgressPtr> advanced = missions;
  std::erase_if(advanced, [](const auto& progress) { return !progress->HasPendingAnalyticsUpdates; });
  AttemptToSendAnalyticsProgressUpdates();
  // Set again, because a provider may use the same flag for its own events in AfterLevel.
  for (const auto& progress : advanced) progress->HasPendingAnalyticsUpdates = true;
  for (IMissionService* provider : _providers) provider->AfterLevel();
  // Reset for all missions, because a provider may have set the flag of some that didn't advance.
  for (const auto& progress : missions) progress->HasPendingAnalyticsUpdates = false;
}

void MissionLifecycle::AttemptToSendAnalyticsProgressUpdates(MissionProgress& progress, bool forceFlush) {
  // With forceFlush false, as after an increment, the progress object may hold the update back;
  // AfterLevel passes true to send what is left.
  if (!progress.CheckIfCanAllowPushingAnalyticsUpdates(forceFlush)) return;
  SendAnalyticsEvent(
      progress, Events::MissionProgressUpdate,
      {{BaseAnalytics::Parameters::PercentComplete, progress.GetCurrentOverRequiredProgress()}});
}

void MissionLifecycle::SendAnalyticsForMissionStart(const MissionProgress& progress) {
  SendAnalyticsEvent(progress, Events::MissionStart);
}

void MissionLifecycle::SendAnalyticsForMissionCompletion(const MissionProgress& progress) {
  SendAnalyticsEvent(progress, Events::MissionCompleted);
}

AnalyticsParameters MissionLifecycle::MakeAnalyticsParametersForMission(
    const MissionProgress& progress) const {
  AnalyticsParameters parameters;
  // Without mission data the event is still sent, but without these common parameters.
  if (!progress.MissionData) return parameters;
  const Mission& mission = *progress.MissionData;
  parameters.Set(Parameters::MissionName, mission.DesignNotes);
  parameters.Set(BaseAnalytics::Parameters::ItemName, mission.UniqueID);
  if (const auto* categorized = dynamic_cast<const CategorizedMission*>(&mission)) {
    parameters.Set(Parameters::MissionTier, categorized->Category);
  }
  parameters.Set(Parameters::MissionType, mission.Objective ? mission.Objective->ClassId : "NULL");
  parameters.Set(Parameters::MissionAttemptId, progress.GeneratedAttemptId);
  return parameters;
}

void MissionLifecycle::SendAnalyticsEvent(const MissionProgress& progress, const std::string& event,
                                          const AnalyticsParameters& extra) const {
  AnalyticsParameters parameters = MakeAnalyticsParametersForMission(progress);
  for (const auto& [key, value] : extra) parameters.Set(key, value);
  // The task runs later, when the progress may have changed or be gone, so it captures copies of
  // the name and parameters and no reference to the mission.
  TaskQueue::AddTask([event, parameters]() mutable { AnalyticsEventService::Send(event, parameters); });
}

void KQMissionLifecycle::AsyncInitialize(std::function<void()> callback) {
  // Listens before the base class initializes the providers and invokes the callback, so events
  // raised from then on are counted. The listener captures this and must not outlive the object.
  _socialEvents = Services::Need<ISocialService>().SocialEventListeners.Listen(
      [this](const SocialEvent& event) { UpdateSocialObjectives(event); });
  MissionLifecycle::AsyncInitialize(std::move(callback));
}

void KQMissionLifecycle::AdvanceObjectivesByCriteria(const std::function<int(const Objective&)>& criterion) {
  for (const auto& progress : GetAllActiveMissionsProgress()) {
    const Objective* objective = progress->GetObjective();
    const int amount = objective ? criterion(*objective) : 0;
    // The criterion returns the amount for an objective, and 0 or less leaves the mission alone.
    if (amount > 0) AdvanceObjective(*progress, amount);
  }
}

void KQMissionLifecycle::CountReward(const RewardGrant& reward, const std::string& source) {
  AdvanceObjectivesByCriteria([&](const Objective& objective) {
    const auto* collects = dynamic_cast<const CollectAnyRewardObjective*>(&objective);
    // A reward with an Amount of 3 advances a matching objective by 3, not by 1. The objective
    // decides by reward ID and source.
    return collects && collects->DoesAllowReward(reward.Id, source) ? reward.Amount : 0;
  });
}

void KQMissionLifecycle::UpdateSocialObjectives(const SocialEvent& event) {
  for (const auto& progress : GetAllActiveMissionsProgress()) {
    const auto* social = dynamic_cast<const ISocialUpdateable*>(progress->GetObjective());
    const int amount = social ? social->ProgressForSocialEvent(event) : 0;
    // Unlike in AdvanceObjectivesByCriteria, a negative amount is passed on too. AdvanceObjective
    // sends no progress update for it.
    if (amount != 0) AdvanceObjective(*progress, amount);
  }
}

void KQMissionLifecycle::DidCompleteMissionForTheFirstTime(MissionProgress& progress) {
  MissionLifecycle::DidCompleteMissionForTheFirstTime(progress);
  // The task gets a copy of the progress as it is at completion, because the provider may replace
  // or clear the mission before the task runs. The service is looked up at that time instead of
  // capturing this.
  TaskQueue::AddTask(
      [progress = progress.Copy()] { Services::Need<KQMissionLifecycle>().MissionCompleted(progress); });
}
