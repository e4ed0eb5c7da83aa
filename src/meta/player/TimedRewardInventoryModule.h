#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "meta/player/IPlayerAccount.h"
#include "meta/rewards/TimedReward.h"

/// What the player may use without limit for a while: lives and boosters. Runs by the device's clock.
class TimedRewardInventoryModule {
 public:
  explicit TimedRewardInventoryModule(IPlayerAccount& account) : _account(account) {}

  /// When a running event stops giving the item without limit; nothing when none does. Events are free to
  /// put themselves here.
  std::function<std::optional<int64_t>(const std::string& baseRewardID)> GetEndOfEventReward;

  /// May have ended.
  std::optional<TimedReward> GetActiveTimedReward(const std::string& baseRewardID) const;
  /// As "1:05"; empty when it doesn't run. Clears ended ones away.
  std::string TimeLeftForActiveReward(const std::string& baseRewardID);
  bool IsUnlimitedItemActive(const std::string& baseRewardID) const;
  bool IsUnlimitedLivesActive() const;
  std::string TimeLeftInfiniteLives();
  /// Those that run.
  std::vector<TimedReward> GetActiveUnlimitedBoosters() const;
  bool AreAnyUnlimitedBoostersActive() const { return !GetActiveUnlimitedBoosters().empty(); }

  void RemoveAllExpiredTimedRewards();
  /// Starts a reward such as "time-limited!lives_unrestricted!30", or lets it run on for longer. False for
  /// any other id.
  bool AddNewlyActiveTimeReward(const std::string& timedRewardId);

  void Debug_StartInfiniteUseReward(const std::string& boosterId, int minutes);
  void Debug_ClearUnlimitedBoostersRewards();
  void Debug_ClearUnlimitedLivesRewards();

 private:
  OrderedMap<std::string, TimedReward>& Rewards() const;

  IPlayerAccount& _account;
};
