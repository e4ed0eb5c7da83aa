#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "meta/player/IPlayerAccount.h"
#include "meta/rewards/TimedReward.h"

/// Lives and boosters that are unlimited for a certain time, using the device's clock.
class TimedRewardInventoryModule {
 public:
  explicit TimedRewardInventoryModule(IPlayerAccount& account) : _account(account) {}

  /// Returns the time until which a running event makes the item unlimited, `TimedReward::WithoutEnd`, or
  /// nothing. Installed by the event module.
  std::function<std::optional<int64_t>(const std::string& baseRewardID)> GetEndOfEventReward;

  /// The returned reward may have expired.
  std::optional<TimedReward> GetActiveTimedReward(const std::string& baseRewardID) const;
  /// For example "1:05", or "∞" without an end; empty if it isn't active. Removes all expired rewards if this
  /// one has expired.
  std::string TimeLeftForActiveReward(const std::string& baseRewardID);
  bool IsUnlimitedItemActive(const std::string& baseRewardID) const;
  bool IsUnlimitedLivesActive() const;
  std::string TimeLeftInfiniteLives();
  /// Returns only active ones.
  std::vector<TimedReward> GetActiveUnlimitedBoosters() const;
  bool AreAnyUnlimitedBoostersActive() const { return !GetActiveUnlimitedBoosters().empty(); }

  void RemoveAllExpiredTimedRewards();
  /// Starts or extends a reward such as "time-limited!lives_unrestricted!30". Returns false if the id is
  /// invalid.
  bool AddNewlyActiveTimeReward(const std::string& timedRewardId);

  void Debug_StartInfiniteUseReward(const std::string& boosterId, int minutes);
  void Debug_ClearUnlimitedBoostersRewards();
  void Debug_ClearUnlimitedLivesRewards();

 private:
  OrderedMap<std::string, TimedReward>& Rewards() const;

  IPlayerAccount& _account;
};
