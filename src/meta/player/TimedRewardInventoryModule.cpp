/*
 * Tracks until when lives and boosters are unlimited. Stored rewards are in the player's data, and
 * GetActiveTimedReward combines them with the end of a running event; the queries for activity and
 * time left build on it. Expired entries stay stored until RemoveAllExpiredTimedRewards runs, so
 * finding a reward doesn't mean that it is running.
 */
#include "meta/player/TimedRewardInventoryModule.h"

#include <algorithm>

#include "context/KQTimeUtils.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/PlayerData.h"
#include "meta/rewards/RewardIds.h"
#include "meta/rewards/TimedRewardId.h"

namespace {

// A reward that ends exactly now has expired, which agrees with the removal below.
bool IsRunning(const std::optional<TimedReward>& reward) {
  return reward && reward->TimeWhenRewardEnds > TimeUtils::GetTimeNowInMilliseconds();
}

}  // namespace

// Fetches the player data on each call, so no reference to an older inventory is kept.
OrderedMap<std::string, TimedReward>& TimedRewardInventoryModule::Rewards() const {
  return _account.GetPlayerData()->TimedRewardInventory.ActiveTimedRewards;
}

// The later end wins and the times aren't added: a stored end of 5000 and an event end of 8000
// give 8000. The event's reward is returned without being stored.
std::optional<TimedReward> TimedRewardInventoryModule::GetActiveTimedReward(
    const std::string& baseRewardID) const {
  std::optional<TimedReward> reward;
  if (const TimedReward* stored = Rewards().Find(baseRewardID)) reward = *stored;
  // Calling an empty std::function would throw, so the event lookup is optional.
  const auto end = GetEndOfEventReward ? GetEndOfEventReward(baseRewardID) : std::nullopt;
  if (end && (!reward || *end >= reward->TimeWhenRewardEnds)) reward = TimedReward(baseRewardID, *end);
  return reward;
}

std::string TimedRewardInventoryModule::TimeLeftForActiveReward(const std::string& baseRewardID) {
  const auto reward = GetActiveTimedReward(baseRewardID);
  if (!reward) return "";
  // Must come before the subtraction, as this value is a marker and not a time to count down to.
  if (reward->TimeWhenRewardEnds == TimedReward::WithoutEnd) return "∞";
  if (IsRunning(reward))
    return KQTimeUtils::GetShortFormat(reward->TimeWhenRewardEnds - TimeUtils::GetTimeNowInMilliseconds());
  RemoveAllExpiredTimedRewards();
  return "";
}

bool TimedRewardInventoryModule::IsUnlimitedItemActive(const std::string& baseRewardID) const {
  return IsRunning(GetActiveTimedReward(baseRewardID));
}

bool TimedRewardInventoryModule::IsUnlimitedLivesActive() const {
  return IsUnlimitedItemActive(RewardIds::LivesUnrestricted);
}

std::string TimedRewardInventoryModule::TimeLeftInfiniteLives() {
  return TimeLeftForActiveReward(RewardIds::LivesUnrestricted);
}

// The result keeps the order of the available boosters.
std::vector<TimedReward> TimedRewardInventoryModule::GetActiveUnlimitedBoosters() const {
  std::vector<TimedReward> running;
  for (const std::string& id : BoosterOptions::Available()) {
    const auto reward = GetActiveTimedReward(id);
    if (IsRunning(reward)) running.push_back(*reward);
  }
  return running;
}

void TimedRewardInventoryModule::RemoveAllExpiredTimedRewards() {
  auto& rewards = Rewards();
  // Read once, so that all entries are judged at the same moment.
  const int64_t now = TimeUtils::GetTimeNowInMilliseconds();
  for (const std::string& id : rewards.Keys()) {
    if (rewards.Find(id)->TimeWhenRewardEnds <= now) rewards.Remove(id);
  }
}

// Adding 30 minutes to a reward with 10 minutes left makes it end in 40 minutes; an expired one
// ends in 30.
bool TimedRewardInventoryModule::AddNewlyActiveTimeReward(const std::string& timedRewardId) {
  const auto id = TimedRewardId::Parse(timedRewardId);
  // Checked before the map is accessed, because the access below would create an entry for a
  // rejected id.
  if (!id || id->Minutes < 1) return false;
  TimedReward& reward = Rewards()[id->BaseRewardId];
  reward.RewardId = id->BaseRewardId;
  // Expired rewards stay in the inventory for a while and must not shorten the new one.
  reward.TimeWhenRewardEnds =
      std::max(reward.TimeWhenRewardEnds, TimeUtils::GetTimeNowInMilliseconds()) + id->Milliseconds();
  return true;
}

void TimedRewardInventoryModule::Debug_StartInfiniteUseReward(const std::string& boosterId, int minutes) {
  AddNewlyActiveTimeReward(TimedReward::GenerateTimedRewardIdentifier(boosterId, minutes));
}

// Clears stored rewards only; a booster that an event makes unlimited stays active.
void TimedRewardInventoryModule::Debug_ClearUnlimitedBoostersRewards() {
  for (const std::string& id : BoosterOptions::Available()) Rewards().Remove(id);
}

void TimedRewardInventoryModule::Debug_ClearUnlimitedLivesRewards() {
  Rewards().Remove(RewardIds::LivesUnrestricted);
}
