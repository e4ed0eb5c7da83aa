#pragma once

#include <memory>
#include <string>

class AccountManager;
class AnalyticsEventService;
class AppRatingManager;
class AttributesService;
class BackgroundThreadRunner;
class DayRetentionEventsAnalyticsService;
class DebugManager;
class DeviceGameSettings;
class IDataStore;
class KQRewardablesManager;
class LiveOpsVariableService;
class LocalizationManager;
class OnlineOfflineManager;
class OutOfMovesControlsManager;
class PlayerInitializer;
class PlayerManager;
class PlaythroughManager;
class RewardableItemSettings;
class StoreManager;
class UniverseAccessor;
class VersionChecker;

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

/// Where every room finds the game's services and stores; the way to them is `Instance`. It only names them:
/// a room includes the headers of those it uses. The game's own context makes them (`app/start/GameContext`),
/// on which a test can do without and set just those that it needs.
class ApplicationContext {
 public:
  ApplicationContext() { _instance = this; }
  virtual ~ApplicationContext() { _instance = nullptr; }
  ApplicationContext(const ApplicationContext&) = delete;

  /// Null before the first scene made it.
  static ApplicationContext* Instance() { return _instance; }
  /// Everything is in place, and the game can be played.
  static bool IsGameReady() {
    return _instance && _instance->GameInitializer && _instance->GameInitializer->GameIsReady();
  }

  /// Makes the services.
  virtual void Initialize() {}
  /// All are there: the last one is.
  bool IsInitialized() const { return GameInitializer != nullptr; }
  /// Starts them.
  virtual void Run() {}

  /// Of the last run; empty on a fresh device.
  std::string PreviousVersion;
  /// There was no save file when the game started.
  bool IsFreshInstall = false;
  /// Nor did the device remember the game.
  bool IsFreshInstallAccordingToPreferences = false;

  // In the order of their making; the constructor of each finds those before it.
  /// Null: all work is done on the main thread.
  std::shared_ptr<BackgroundThreadRunner> AsyncThread;
  std::shared_ptr<LocalizationManager> Localization;
  std::shared_ptr<IDataStore> DataStore;
  std::shared_ptr<::DeviceGameSettings> DeviceGameSettings;
  std::shared_ptr<::AccountManager> AccountManager;
  std::shared_ptr<LiveOpsVariableService> VariableManager;
  std::shared_ptr<::UniverseAccessor> UniverseAccessor;
  std::shared_ptr<::PlayerManager> PlayerManager;
  std::shared_ptr<::PlayerInitializer> PlayerInitializer;
  std::shared_ptr<::RewardableItemSettings> RewardableItemSettings;
  std::shared_ptr<KQRewardablesManager> RewardablesManager;
  std::shared_ptr<::StoreManager> StoreManager;
  std::shared_ptr<::OnlineOfflineManager> OnlineOfflineManager;
  std::shared_ptr<::AnalyticsEventService> AnalyticsEventService;
  std::shared_ptr<::AttributesService> AttributesService;
  std::shared_ptr<::DayRetentionEventsAnalyticsService> DayRetentionEventsAnalyticsService;
  std::shared_ptr<::VersionChecker> VersionChecker;
  std::shared_ptr<IGameReadiness> GameInitializer;
  std::shared_ptr<::PlaythroughManager> PlaythroughManager;
  std::shared_ptr<::AppRatingManager> AppRatingManager;
  std::shared_ptr<OutOfMovesControlsManager> OutOfMovesManager;
  /// In developers' builds only.
  std::shared_ptr<DebugManager> Debugger;

  // Null until somebody does this.
  IPlayerSaving* PlayerSaving = nullptr;
  IDataRefreshing* DataRefreshing = nullptr;
  /// The player took back the consent to keep data in this run: nothing is saved or sent any more.
  bool IsConsentRevoked = false;
  /// Set by the first scene that found the services in place.
  bool HaveStartActionsRun = false;

 private:
  static inline ApplicationContext* _instance = nullptr;
};
