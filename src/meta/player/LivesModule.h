#pragma once

#include <cstdint>
#include <string>

#include "meta/player/IPlayerAccount.h"

class TimedRewardInventoryModule;

/// The player's lives: a lost level takes one, and they come back with time up to a maximum, by the game's
/// clock. More than the maximum can only be given. The player manager calls `CalculateTimeRemaining` every
/// second.
class LivesModule {
 public:
  static constexpr int GenerationMax = 5;
  /// Changes that wait for the server. Older ones don't matter: lives are full again within hours.
  static constexpr std::ptrdiff_t MostHistory = 200;
  /// In which one life comes back.
  static constexpr int64_t LivesTimerMaxTimeInMiliSeconds = 1800000;

  LivesModule(IPlayerAccount& account, TimedRewardInventoryModule& timedRewards)
      : _account(account), _timedRewards(timedRewards) {}

  int GetLives() const;
  /// So many; always while lives are unlimited.
  bool HasLives(int times) const;
  bool HasMaxLives() const { return GetLives() >= GenerationMax; }
  std::string TotalLivesForDisplay() const;

  /// Gives the lives that came back since the last call, and returns the milliseconds until the next one; 0
  /// when there is none to wait for.
  int64_t CalculateTimeRemaining();
  int64_t CalculateTimeLeftMilliseconds() { return CalculateTimeRemaining(); }
  float CalculateTimeLeftSeconds() { return static_cast<float>(CalculateTimeRemaining()) / 1000; }
  int SecondsLeftToFullHearts();

  // The source stands in analytics and in the history. False when nothing was added.
  /// Restricted: up to the maximum.
  bool AddLives(int amount, bool restricted, const std::string& source);
  bool AddSingleRestrictedLife(const std::string& source) { return AddLives(1, true, source); }
  bool AddRegeneratedLives(int amount, const std::string& source) { return AddLives(amount, true, source); }
  bool AddUnrestrictedLives(int amount, const std::string& source) { return AddLives(amount, false, source); }

  /// For a lost level; nothing while lives are unlimited.
  void LoseLife();
  void LoseLives(int count, const std::string& source);

  bool TimerIsRunning() const;
  /// It runs while the lives are below the maximum.
  void CheckTimer();
  void StartTimer();
  void StopTimer();

 private:
  void AddHistoryEntry(const std::string& source, int amount);

  IPlayerAccount& _account;
  TimedRewardInventoryModule& _timedRewards;
};
