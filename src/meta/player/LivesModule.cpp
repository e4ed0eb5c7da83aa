/*
 * Changes the player's number of lives and restores missing ones over time. No timer runs in the
 * background: the document stores when the current period started, and `CalculateTimeRemaining`
 * adds the lives that are due when it is called. Additions and losses also go into the history,
 * after the number has changed, because the entry stores the new number.
 */
#include "meta/player/LivesModule.h"

#include <algorithm>

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/values/Clock.h"
#include "framework/values/NormalNumberFormatter.h"
#include "meta/player/PlayerData.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/rewards/RewardIds.h"

int LivesModule::GetLives() const {
  return _account.GetPlayerData()->Lives;
}

// A negative number is refused unless lives are unlimited.
bool LivesModule::HasLives(int times) const {
  return _timedRewards.IsUnlimitedLivesActive() || (times >= 0 && GetLives() >= times);
}

std::string LivesModule::TotalLivesForDisplay() const {
  return SpaceNumberFormatter::DisplayInt(GetLives(), "n0");
}

bool LivesModule::TimerIsRunning() const {
  return _account.GetPlayerData()->TimeRegenerationStarted != 0;
}

// Leaves a running timer alone, since a restart would lose the time already waited.
void LivesModule::CheckTimer() {
  if (HasMaxLives()) {
    StopTimer();
  } else if (!TimerIsRunning()) {
    StartTimer();
  }
}

void LivesModule::StartTimer() {
  _account.GetPlayerData()->TimeRegenerationStarted = Clock::GetTime();
}

void LivesModule::StopTimer() {
  _account.GetPlayerData()->TimeRegenerationStarted = 0;
}

int64_t LivesModule::CalculateTimeRemaining() {
  CheckTimer();
  if (HasMaxLives()) return 0;
  // Can't be 0 here, because `CheckTimer` has started the timer. A start of 0 would restore all
  // lives at once.
  int64_t& start = _account.GetPlayerData()->TimeRegenerationStarted;
  const int64_t now = Clock::GetTime();
  // The clock was set back.
  if (now < start) start = now;
  // Moves the start by whole periods, so that the rest counts toward the next life. With 2 lives
  // and 4000000 ms since the start, adds 2 lives and leaves 400000 ms, so 1400000 ms remain.
  while (now - start > LivesTimerMaxTimeInMiliSeconds && !HasMaxLives()) {
    AddRegeneratedLives(1, "regenerated");
    start += LivesTimerMaxTimeInMiliSeconds;
  }
  return std::max<int64_t>(LivesTimerMaxTimeInMiliSeconds - (now - start), 0);
}

int LivesModule::SecondsLeftToFullHearts() {
  if (HasMaxLives()) return 0;
  const int64_t remaining = CalculateTimeRemaining();
  // The last missing life may have been restored just now.
  if (HasMaxLives()) return 0;
  // The remaining time covers the next life, and each further one takes a full period. With 3
  // lives and 600000 ms remaining, this gives 2400 seconds.
  return static_cast<int>((remaining + (GenerationMax - 1 - GetLives()) * LivesTimerMaxTimeInMiliSeconds) /
                          1000);
}

bool LivesModule::AddLives(int amount, bool restricted, const std::string& source,
                           const std::optional<std::string>& gift) {
  GoodsRecords& gifts = _account.GetPlayerData()->AcceptedGifts;
  // Reports success, although nothing is added, because the gift has already been accepted.
  if (gift && gifts.Contains(*gift)) return true;
  if (amount < 0 || (restricted && (amount < 1 || HasMaxLives()))) return false;
  int& lives = _account.GetPlayerData()->Lives;
  const int before = lives;
  lives = restricted ? std::min(GenerationMax, before + amount) : before + amount;
  // Stores the actual change: 3 restricted lives on top of 4 count as 1.
  AddHistoryEntry(source, lives - before, gift);
  // Recorded even with an amount of 0, since the record is what prevents the gift from being
  // accepted twice.
  if (gift) {
    // Restricted lives are never extra lives.
    gifts.AddPayment(*gift, {{RewardIds::LivesUnrestricted, restricted ? 0 : amount}});
  }
  AnalyticsEventService::Send(
      KQAnalyticsEventOptions::CollectLives,
      {{BaseAnalytics::Parameters::Source, source}, {BaseAnalytics::Parameters::Quantity, lives - before}});
  return true;
}

void LivesModule::LoseLife() {
  if (!_timedRewards.IsUnlimitedLivesActive()) LoseLives(1, "lose");
}

void LivesModule::LoseLives(int count, const std::string& source) {
  // Otherwise an outdated timer would restore lives immediately.
  CheckTimer();
  int& lives = _account.GetPlayerData()->Lives;
  if (lives <= 0) return;
  // Lives never drop below zero, and the history gets only what was really taken.
  count = std::min(count, lives);
  lives -= count;
  AddHistoryEntry(source, -count);
  // Starts the timer if the lives have just dropped below the maximum.
  CheckTimer();
}

void LivesModule::AddHistoryEntry(const std::string& source, int amount,
                                  const std::optional<std::string>& gift) {
  std::vector<LivesDelta>& history = _account.GetPlayerData()->LivesHistory;
  // Two changes in the same millisecond 1000 get the times 1000 and 1001.
  int64_t time = Clock::GetTime();
  // Timestamps must be unique, since they identify changes.
  while (std::ranges::any_of(history, [&](const LivesDelta& change) { return change.Timestamp == time; }))
    ++time;
  history.emplace_back(time, GetLives(), amount, source, gift);
  // Removes the oldest entries from the front: with 201, the first one goes.
  if (std::ssize(history) > MaxHistory) history.erase(history.begin(), history.end() - MaxHistory);
}
