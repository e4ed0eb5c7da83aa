/*
 * Runs one mission slot per category, from the unlocking of the system through claiming or
 * skipping to the cooldown and the next mission. A task in every frame creates the slots once the
 * conditions are met and refills empty ones. Claiming and skipping both end a mission through
 * ClearCurrentMission, which records it and sets the timer that Regenerate later checks. These
 * steps share their state through the slots in SaveData.
 */
#include "guidance/missions/CategorizedMissionService.h"

#include "framework/core/Services.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/GlobalRandomManager.h"
#include "framework/values/ListUtils.h"
#include "framework/values/TimeUtils.h"
#include "guidance/missions/MissionAnalytics.h"
#include "guidance/missions/MissionLifecycle.h"

using Events = MissionAnalytics::Events;

void CategorizedMissionService::Initialize() {
  // The task uses `this`, so it mustn't run after the service is gone.
  _everyFrame = TaskQueue::AddEveryFrameTask([this] {
    CheckIfCanRegenerateMissions();
    TryToUnlockSystem();
  });
}

std::vector<MissionProgressPtr> CategorizedMissionService::GetAllActiveMissions() {
  std::vector<MissionProgressPtr> active;
  for (const std::string& category : Categories) {
    const CategorizedMissionSlot* slot = ProgressSlotForCategory(category);
    if (slot && slot->CurrentMission) active.push_back(slot->CurrentMission);
  }
  return active;
}

bool CategorizedMissionService::AreAllMissionsWaitingToRegenerate() const {
  const auto slots = SaveData.ProgressesByCategory.Values();
  // none_of is true for an empty list, so without slots the result rests on IsSystemAvailable
  // alone.
  return IsSystemAvailable() &&
         std::none_of(slots.begin(), slots.end(), [](const auto& slot) { return slot->CurrentMission; });
}

void CategorizedMissionService::TryToUnlockSystem() {
  const auto& condition = _settings->SystemUnlockPrereq;
  // The prerequisite comes last, so it isn't evaluated in each frame once the system is unlocked.
  if (!SystemIsEnabled() || SystemIsAlreadyUnlocked() || (condition && !condition->Evaluate())) return;
  for (const std::string& category : Categories) {
    auto slot = std::make_shared<CategorizedMissionSlot>();
    slot->Category = category;
    // The slot must be stored first, because StartNewMission looks it up by category and uses it
    // without a null check. If no mission is found, the slot stays empty for Regenerate to fill.
    SaveData.ProgressesByCategory.Set(category, slot);
    StartNewMission(category);
  }
}

// Choice of missions.

bool CategorizedMissionService::StartNewMission(const std::string& category) {
  CategorizedMissionSlot& slot = *ProgressSlotForCategory(category);
  auto mission = RandomMission(category);
  // Doesn't clear an empty list: this runs every frame while no mission is available, so
  // NumberOfListRefreshes would keep growing.
  if (!mission && !slot.RecentlySeenMissionIds.empty()) {
    // With no candidate left, missions seen earlier may come again. NoRepeatMissionIds stays, so
    // missions that run once don't return.
    slot.RecentlySeenMissionIds.clear();
    ++slot.NumberOfListRefreshes;
    mission = RandomMission(category);
  }
  if (!mission) return false;
  slot.CurrentMission = Services::Need<MissionLifecycle>().BuildMissionProgress(mission, true);
  return true;
}

std::shared_ptr<const Mission> CategorizedMissionService::RandomMission(const std::string& category) const {
  const CategorizedMissionSlot& slot = *ProgressSlotForCategory(category);
  const WeightedMissions* offered = _availability->WeightedMissionsByType.Find(category);
  if (!offered) return nullptr;
  std::vector<std::pair<std::shared_ptr<const Mission>, float>> candidates;
  float total = 0;
  for (const auto& [id, weight] : offered->WeightsByUniqueId) {
    auto mission = _missions->MissionDataByUniqueID.Get(id);
    // Excluded missions don't count towards the total either, so the chances of the others grow in
    // proportion.
    if (weight <= 0 || !mission || _missions->IsMissionDeprecated(mission.get()) || !mission->CanUnlock() ||
        ListUtils::Contains(slot.NoRepeatMissionIds, id) ||
        ListUtils::Contains(slot.RecentlySeenMissionIds, id)) {
      continue;
    }
    total += weight;
    candidates.emplace_back(std::move(mission), weight);
  }
  if (candidates.empty()) return nullptr;
  auto chance = static_cast<float>(GlobalRandomManager::RandDouble(0, total));
  for (const auto& [mission, weight] : candidates) {
    // With weights 1 and 3, a draw of 2.5 passes the first, leaves 1.5 and picks the second, which
    // so has a chance of 3 in 4.
    if (chance <= weight) return mission;
    chance -= weight;
  }
  // Rounding in the subtractions can leave a rest just above the last weight.
  return candidates.back().first;
}

void CategorizedMissionService::CheckIfCanRegenerateMissions() {
  if (!IsSystemAvailable()) return;
  for (const std::string& category : SaveData.ProgressesByCategory.Keys()) {
    Regenerate(category, *ProgressSlotForCategory(category));
  }
}

// Leaves a running mission alone unless it is deprecated; then a replacement starts without a
// cooldown. An empty slot without ended attempts is filled at once, any other waits for its timer.
void CategorizedMissionService::Regenerate(const std::string& category, CategorizedMissionSlot& slot) {
  const char* reason = "regenerate";
  if (slot.CurrentMission) {
    if (!_missions->IsMissionDeprecated(slot.CurrentMission->MissionData.get())) return;
    // If no replacement is found, this entry makes later calls follow the timer rules for the
    // empty slot.
    slot.CompletedAttemptIds.push_back(slot.CurrentMission->GeneratedAttemptId);
    slot.CurrentMission = nullptr;
    reason = "deprecation";
  } else if (!slot.CompletedAttemptIds.empty()) {
    // A timer set without internet doesn't count. It is set again on each call until there is a
    // connection, so the cooldown runs from then.
    if (!slot.DidStartTimer) return StartTimerOnSlot(slot, nullptr);
    if (slot.TimeLeft() > 0) return;
  }
  // Without a mission to offer, no event is sent, and the next frame tries again.
  if (!StartNewMission(category)) return;
  AnalyticsEventService::Send(Events::MissionTimerEnd, {{MissionAnalytics::Parameters::MissionTier, category},
                                                        {BaseAnalytics::Parameters::EntryPoint, reason}});
}

// Completing, claiming and skipping missions.

bool CategorizedMissionService::IsCurrentMissionComplete(const std::string& category) {
  const CategorizedMissionSlot* slot = ProgressSlotForCategory(category);
  return slot && slot->CurrentMission &&
         Services::Need<MissionLifecycle>().CheckIfMissionIsDone(*slot->CurrentMission);
}

int CategorizedMissionService::CheckHowManyCurrentMissionsAreCompleted() {
  const auto categories = SaveData.ProgressesByCategory.Keys();
  return static_cast<int>(
      std::count_if(categories.begin(), categories.end(),
                    [this](const std::string& category) { return IsCurrentMissionComplete(category); }));
}

int CategorizedMissionService::NumberOfClaimedMissions() const {
  size_t count = 0;
  // Skipped and deprecated missions are included, as their attempts go into the same list.
  for (const auto& [category, slot] : SaveData.ProgressesByCategory)
    count += slot->CompletedAttemptIds.size();
  return static_cast<int>(count);
}

bool CategorizedMissionService::AttemptToClaimMission(const std::string& category) {
  if (!IsCurrentMissionComplete(category)) return false;
  // The reward comes before clearing, because RewardKeyForCurrentMission returns an empty key for
  // an empty slot. Once cleared, the slot fails the check above, so a second call gives no second
  // reward.
  RewardMission(category);
  ClearCurrentMission(*ProgressSlotForCategory(category));
  return true;
}

void CategorizedMissionService::SkipMission(const std::string& category) {
  CategorizedMissionSlot* slot = ProgressSlotForCategory(category);
  if (!slot || !slot->CurrentMission) return;
  // Needs the current mission, so it must precede the clearing.
  Services::Need<MissionLifecycle>().SendAnalyticsEvent(*slot->CurrentMission, Events::MissionSkip);
  ClearCurrentMission(*slot);
  // Replaces the cooldown that ClearCurrentMission has just set with one that ends now. The timer
  // counts as started even without internet; otherwise Regenerate would begin a full cooldown if
  // no new mission is found here.
  slot->DidStartTimer = true;
  slot->CooldownFinishUnixTime = TimeUtils::GetTimeNowInMilliseconds();
  StartNewMission(category);
}

void CategorizedMissionService::ClearCurrentMission(CategorizedMissionSlot& slot) {
  // Empties the slot but keeps the progress alive for the lines below. Its id then goes either to
  // the lasting list for missions that run once or to the list that StartNewMission can clear.
  const MissionProgressPtr ended = std::exchange(slot.CurrentMission, nullptr);
  (ended->OnceOnly() ? slot.NoRepeatMissionIds : slot.RecentlySeenMissionIds).push_back(ended->UniqueId());
  slot.CompletedAttemptIds.push_back(ended->GeneratedAttemptId);
  StartTimerOnSlot(slot, ended->MissionData.get());
}

void CategorizedMissionService::StartTimerOnSlot(CategorizedMissionSlot& slot, const Mission* ended) {
  slot.CooldownFinishUnixTime = TimeUtils::GetTimeNowInMilliseconds() + GetCooldownMs(ended);
  // Regenerate takes false as a request to set the timer again.
  slot.DidStartTimer = HasInternet();
  AnalyticsParameters parameters;
  if (ended) parameters.Set(MissionAnalytics::Parameters::MissionTier, slot.Category);
  AnalyticsEventService::Send(Events::MissionTimerStart, parameters);
}

int64_t CategorizedMissionService::GetCooldownMs(const Mission* ended) const {
  // The cast gives null for null and for other mission classes, so both use the general cooldown,
  // as does an own cooldown of 0.
  const auto* mission = dynamic_cast<const CategorizedMission*>(ended);
  const bool hasOwn = mission && mission->CooldownTimeSeconds > 0;
  // Widened before multiplying, because more than 2,147,483 seconds, about 24 days, would overflow
  // 32 bits as milliseconds.
  return int64_t{hasOwn ? mission->CooldownTimeSeconds : _settings->MissionCooldownSeconds} * 1000;
}

std::string CategorizedMissionService::RewardKeyForCurrentMission(const std::string& category) const {
  const CategorizedMissionSlot* slot = ProgressSlotForCategory(category);
  if (!slot || !slot->CurrentMission) return "";
  const auto* mission = dynamic_cast<const CategorizedMission*>(slot->CurrentMission->MissionData.get());
  // The mission's own reward id wins over the one set for its category.
  return mission && !mission->RewardOverrideID.empty() ? mission->RewardOverrideID
                                                       : _settings->RewardIDsByCategory.Get(category);
}
