#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "meta/player/IPlayerAccount.h"

class TimedRewardInventoryModule;

/// The player's lives. A lost level usually costs one; they are restored over time up to a maximum, using the
/// game's clock. Only unrestricted additions can exceed the maximum. The player manager calls
/// `CalculateTimeRemaining` every second.
class LivesModule {
 public:
  static constexpr int GenerationMax = 5;
  /// Maximum number of stored changes. Older ones are irrelevant, because lives are fully restored within
  /// hours, and extra lives have records of their own: see `GoodsCount`.
  static constexpr std::ptrdiff_t MaxHistory = 200;
  /// Time for restoring one life.
  static constexpr int64_t LivesTimerMaxTimeInMiliSeconds = 1800000;

  LivesModule(IPlayerAccount& account, TimedRewardInventoryModule& timedRewards)
      : _account(account), _timedRewards(timedRewards) {}

  int GetLives() const;
  /// Always true while lives are unlimited.
  bool HasLives(int times) const;
  bool HasMaxLives() const { return GetLives() >= GenerationMax; }
  std::string TotalLivesForDisplay() const;

  /// Adds lives that were restored since the last call. Returns the milliseconds until the next one, or 0 if
  /// the lives were already full.
  int64_t CalculateTimeRemaining();
  int64_t CalculateTimeLeftMilliseconds() { return CalculateTimeRemaining(); }
  float CalculateTimeLeftSeconds() { return static_cast<float>(CalculateTimeRemaining()) / 1000; }
  int SecondsLeftToFullHearts();

  // source is reported to analytics and stored in the history.
  // restricted: adds lives only up to the maximum, and returns false if it is already reached.
  // gift: id of the gift that contains the lives. They are added once.
  bool AddLives(int amount, bool restricted, const std::string& source,
                const std::optional<std::string>& gift = std::nullopt);
  bool AddSingleRestrictedLife(const std::string& source) { return AddLives(1, true, source); }
  bool AddRegeneratedLives(int amount, const std::string& source) { return AddLives(amount, true, source); }
  bool AddUnrestrictedLives(int amount, const std::string& source) { return AddLives(amount, false, source); }

  /// Takes a life for a lost level, except while lives are unlimited.
  void LoseLife();
  void LoseLives(int count, const std::string& source);

  bool TimerIsRunning() const;
  /// Starts or stops the timer. It runs while there are fewer lives than the maximum.
  void CheckTimer();
  void StartTimer();
  void StopTimer();

 private:
  void AddHistoryEntry(const std::string& source, int amount,
                       const std::optional<std::string>& gift = std::nullopt);

  IPlayerAccount& _account;
  TimedRewardInventoryModule& _timedRewards;
};
