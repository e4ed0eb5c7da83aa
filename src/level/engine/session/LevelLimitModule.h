#pragma once

#include <memory>

#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelModule.h"

/// A limit for a play, such as a number of moves.
class LevelLimitModule : public LevelModule {
 public:
  virtual bool IsLimitMet() const = 0;
};

/// Limits the number of moves in a play.
class MoveLimitationModule : public LevelLimitModule {
 public:
  bool IsLimitMet() const override { return CurrentMovesLeft <= 0; }
  void LoadMoves(int moves) { StartingMoves = CurrentMovesLeft = moves; }
  void SubtractOneMove() { --CurrentMovesLeft; }
  void AddMoves(int amount, bool shouldIncreaseStartingMoves) {
    if (shouldIncreaseStartingMoves) StartingMoves += amount;
    CurrentMovesLeft += amount;
    if (StartingMoves < CurrentMovesLeft) StartingMoves = CurrentMovesLeft;
  }

  int StartingMoves = 0;
  int CurrentMovesLeft = 0;
};

/// Limits the duration of a play, in seconds. Must be updated every second, because the limit is met only at
/// the exact value.
class TimeLimitationModule : public LevelLimitModule {
 public:
  bool IsLimitMet() const override { return TimeSpentInSeconds == TimeLimitInSeconds; }
  void LoadTime(int timeInSeconds) { TimeLimitInSeconds = timeInSeconds; }
  void SetTimeSpentInSeconds(int seconds) { TimeSpentInSeconds = seconds; }

  int TimeLimitInSeconds = 0;
  int TimeSpentInSeconds = 0;
};

/// Access to the session's limit. Unlimited without a module.
class LevelLimitCommunicator : public LevelCommunicator {
 public:
  KIND(LevelLimitCommunicator, LevelCommunicator)
  bool HasLimit() const override { return _module != nullptr; }
  bool IsLimitMet() const override { return _module && _module->IsLimitMet(); }
  void AddModule(std::shared_ptr<LevelLimitModule> module) { _module = std::move(module); }
  std::shared_ptr<LevelLimitModule> GetModule() const { return _module; }

 private:
  std::shared_ptr<LevelLimitModule> _module;
};

class MoveLimitCommunicator : public LevelLimitCommunicator {
 public:
  KIND(MoveLimitCommunicator, LevelLimitCommunicator)
  MoveLimitationModule* GetMoveModule() const {
    return dynamic_cast<MoveLimitationModule*>(GetModule().get());
  }
  /// Removes a move, unless `ShouldSkipNextMove` is set. Returns whether a move was removed.
  bool AttemptMoveRemoval();
  int GetMoves() const { return GetMoveModule()->CurrentMovesLeft; }
  int GetInitialNumberOfMoves() const { return GetMoveModule()->StartingMoves; }
  void AddMoves(int amount, bool shouldIncreaseStartingMoves) {
    GetMoveModule()->AddMoves(amount, shouldIncreaseStartingMoves);
  }

  bool ShouldSkipNextMove = false;
};

class TimeLimitCommunicator : public LevelLimitCommunicator {
 public:
  KIND(TimeLimitCommunicator, LevelLimitCommunicator)
  void SetTimeSpentInSeconds(int seconds);
};
