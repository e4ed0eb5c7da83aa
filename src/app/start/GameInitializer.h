#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

#include "context/ApplicationContext.h"
#include "context/StartSteps.h"
#include "framework/core/Signal.h"

/// Brings the game from its constructed services to where it can be played: first what the player can't do
/// without, then the rest, for which nobody waits longer than a second. Owned by the application context.
class GameInitializer : public IGameReadiness {
 public:
  enum class InitalizingState { Initializing = 0, Initialized = 1 };
  static constexpr int TimeToPlayTimeoutMilliseconds = 1000;

  /// The steps must outlive it.
  explicit GameInitializer(const StartSteps& steps) : _steps(steps) {}

  void Initialize() { InitFlow(InitalizingState::Initializing); }
  void InitFlow(InitalizingState state);
  bool GameIsReady() const override { return InitState == InitalizingState::Initialized; }
  bool HaveOnlineAttemptsCompleted() const override { return OnlineInitializationAttemptsHaveCompleted; }
  /// Milliseconds.
  static int64_t CalculateNonCriticalTimeout();

  /// Nothing before the start.
  std::optional<InitalizingState> InitState;
  /// Everything has been tried, though perhaps only after the game was ready.
  bool OnlineInitializationAttemptsHaveCompleted = false;

 private:
  void InitializeCriticalServices();
  void InitializeNonCriticalServices();
  void InitCompleted();
  void InitTimedOut();

  /// The next step starts without the answer of one that takes longer.
  void AddSteps(AsyncSeries& series, const std::vector<const char*>& names,
                std::chrono::seconds longestWait) const;

  const StartSteps& _steps;
  Subscription _timeout;
};
