#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

#include "context/ApplicationContext.h"
#include "context/StartSteps.h"
#include "framework/core/Signal.h"

/// Starts the services: first the critical steps, then the others, for which the player waits one second at
/// most. Owned by the application context.
class GameInitializer : public IGameReadiness {
 public:
  enum class InitalizingState { Initializing = 0, Initialized = 1 };
  static constexpr int TimeToPlayTimeoutMilliseconds = 1000;

  /// steps must outlive this object.
  explicit GameInitializer(const StartSteps& steps) : _steps(steps) {}

  void Initialize() { InitFlow(InitalizingState::Initializing); }
  void InitFlow(InitalizingState state);
  bool GameIsReady() const override { return InitState == InitalizingState::Initialized; }
  bool HaveOnlineAttemptsCompleted() const override { return OnlineInitializationAttemptsHaveCompleted; }
  /// Milliseconds.
  static int64_t CalculateNonCriticalTimeout();

  /// Empty before the start.
  std::optional<InitalizingState> InitState;
  /// All steps have been tried. This may happen after the game is ready.
  bool OnlineInitializationAttemptsHaveCompleted = false;

 private:
  void InitializeCriticalServices();
  void InitializeNonCriticalServices();
  void InitCompleted();
  void InitTimedOut();

  /// On timeout the series moves on to the next step.
  void AddSteps(AsyncSeries& series, const std::vector<const char*>& names,
                std::chrono::seconds timeout) const;

  const StartSteps& _steps;
  Subscription _timeout;
};
