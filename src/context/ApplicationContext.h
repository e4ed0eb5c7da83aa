#pragma once

#include <memory>
#include <string>

#include "framework/core/Services.h"

class BackgroundThreadRunner;

/// Saves the player's progress on the device.
class IPlayerSaving {
 public:
  virtual ~IPlayerSaving() = default;
  virtual bool IsInitialized() const = 0;
  /// Writes the progress to the disk before returning.
  virtual void SaveNow() = 0;
};

/// Refreshes data that may be outdated when the game starts or resumes.
class IDataRefreshing {
 public:
  virtual ~IDataRefreshing() = default;
  virtual void ApplicationStart() = 0;
  virtual void OnResume() = 0;
  virtual void CheckForTimeCheats() = 0;
  virtual void ApplicationPause(bool isPaused) = 0;
  virtual void ApplicationWillQuit() = 0;
};

/// Reports how far the start of the game has progressed.
class IGameReadiness {
 public:
  virtual ~IGameReadiness() = default;
  virtual bool GameIsReady() const = 0;
  /// May become true after the game is ready.
  virtual bool HaveOnlineAttemptsCompleted() const = 0;
};

/// Owns the services of the running game, and general information about this run. The game's subclass creates
/// the services (`app/start/GameContext`); tests only set those that they need.
class ApplicationContext : public Services {
 public:
  ApplicationContext() { _instance = this; }
  ~ApplicationContext() override {
    EndServices();
    _instance = nullptr;
  }

  /// Null before the context is created and after it is destroyed.
  static ApplicationContext* Instance() { return _instance; }
  /// Returns whether the game can be played. Online services may still be starting.
  static bool IsGameReady() {
    auto* readiness = Get<IGameReadiness>();
    return readiness && readiness->GameIsReady();
  }

  /// Creates the services.
  virtual void Initialize() {}
  /// All services exist.
  virtual bool IsInitialized() const { return Get<IGameReadiness>(); }
  /// Starts the services.
  virtual void Run() {}

  /// Version of the previous run. Empty on a new device.
  std::string PreviousVersion;
  /// There was no save file at the start.
  bool IsFreshInstall = false;
  /// Neither a save file nor a previous version in the preferences was found at startup.
  bool IsFreshInstallAccordingToPlayerPrefs = false;
  /// Runs background work, such as parsing. If null, this work runs on the main thread.
  std::shared_ptr<BackgroundThreadRunner> AsyncThread;
  /// The player has withdrawn the consent to store data. The player's data is no longer saved in this run.
  bool IsConsentRevoked = false;
  /// `IDataRefreshing::ApplicationStart` has been called.
  bool HaveStartActionsRun = false;

 private:
  static inline ApplicationContext* _instance = nullptr;
};
