#pragma once

#include <memory>
#include <string>

#include "framework/core/Services.h"

class BackgroundThreadRunner;

/// Who keeps the player's progress on the device.
class IPlayerSaving {
 public:
  virtual ~IPlayerSaving() = default;
  virtual bool IsInitialized() const = 0;
  /// Everything is on the disk when this returns.
  virtual void SaveNow() = 0;
};

/// Who refreshes what may be out of date when the game starts and comes back.
class IDataRefreshing {
 public:
  virtual ~IDataRefreshing() = default;
  virtual void ApplicationStart() = 0;
  virtual void OnResume() = 0;
  virtual void CheckForTimeCheats() = 0;
  virtual void ApplicationPause(bool isPaused) = 0;
  virtual void ApplicationWillQuit() = 0;
};

/// Who knows when the services have been started.
class IGameReadiness {
 public:
  virtual ~IGameReadiness() = default;
  virtual bool GameIsReady() const = 0;
  /// Perhaps only after the game was ready.
  virtual bool HaveOnlineAttemptsCompleted() const = 0;
};

/// Owns the services of the running game, and knows what they all may ask about this run. The game's own
/// context makes them (`app/start/GameContext`); a test sets just those that it needs.
class ApplicationContext : public Services {
 public:
  ApplicationContext() { _instance = this; }
  ~ApplicationContext() override {
    EndServices();
    _instance = nullptr;
  }

  /// Null before the first scene made it.
  static ApplicationContext* Instance() { return _instance; }
  /// Everything is in place, and the game can be played.
  static bool IsGameReady() {
    auto* readiness = Get<IGameReadiness>();
    return readiness && readiness->GameIsReady();
  }

  /// Makes the services.
  virtual void Initialize() {}
  /// All are there.
  virtual bool IsInitialized() const { return Get<IGameReadiness>(); }
  /// Starts them.
  virtual void Run() {}

  /// Of the last run; empty on a fresh device.
  std::string PreviousVersion;
  /// There was no save file when the game started.
  bool IsFreshInstall = false;
  /// Nor did the device remember the game.
  bool IsFreshInstallAccordingToPlayerPrefs = false;
  /// Null: all work is done on the main thread.
  std::shared_ptr<BackgroundThreadRunner> AsyncThread;
  /// The player took back the consent to keep data in this run: nothing is saved or sent any more.
  bool IsConsentRevoked = false;
  /// Set by the first scene that found the services in place.
  bool HaveStartActionsRun = false;

 private:
  static inline ApplicationContext* _instance = nullptr;
};
