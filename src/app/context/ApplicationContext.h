#pragma once

#include <memory>
#include <string>

#include "app/context/GameInitializer.h"
#include "engine/core/Component.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/analytics/DayRetentionEventsAnalyticsService.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/storage/IDataStore.h"
#include "meta/catalogue/UniverseAccessor.h"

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

/// Holds every service and store of the game; the way to them is `Instance`. Made once, by its loader, and
/// lives as long as the engine. `Initialize` builds the services in an order on which their constructors
/// rely: each finds those before it.
class ApplicationContext {
 public:
  ApplicationContext();
  ~ApplicationContext();
  ApplicationContext(const ApplicationContext&) = delete;

  /// Null before the first scene made it.
  static ApplicationContext* Instance() { return _instance; }
  /// Everything is in place, and the game can be played.
  static bool IsGameReady();

  void Initialize();
  /// Starts the services.
  void Run();
  bool IsInitialized() const { return _isInitialized; }

  /// Of the last run; empty on a fresh device.
  std::string PreviousVersion;

  // In the order of their making.
  /// Null: all work is done on the main thread.
  std::shared_ptr<BackgroundThreadRunner> AsyncThread;
  std::unique_ptr<LocalizationManager> Localization;
  /// Forgets everything with the process: there is no save file yet.
  std::unique_ptr<IDataStore> DataStore;
  std::unique_ptr<LiveOpsVariableService> VariableManager;
  std::unique_ptr<UniverseAccessor> Universe;
  std::unique_ptr<AnalyticsEventService> AnalyticsEvents;
  std::unique_ptr<DayRetentionEventsAnalyticsService> DayRetention;
  std::unique_ptr<::GameInitializer> GameInitializer;

  // Null until somebody does this.
  IPlayerSaving* PlayerSaving = nullptr;
  IDataRefreshing* DataRefreshing = nullptr;
  /// The player took back the consent to keep data in this run: nothing is saved or sent any more.
  bool IsConsentRevoked = false;
  /// Set by the first scene that found the services in place.
  bool HaveStartActionsRun = false;

 private:
  void SetUpLogging();
  void LoadConverters();
  void ConfigureLocalizationManager();
  void ConfigureServices();

  static inline ApplicationContext* _instance = nullptr;
  bool _isInitialized = false;
  std::shared_ptr<LiveOpsVariableParser> _variableParser;
};

/// The entry of the game: every scene that can be the first one carries it. The first loader makes the
/// context and keeps its object, with all that lives below it, across scenes; later ones end themselves.
class ApplicationContextLoader : public Component {
 public:
  static constexpr const char* ClassName = "ApplicationContextLoader";

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override { _context.reset(); }

 private:
  static inline Handle<ApplicationContextLoader> _initializedLoader;
  bool _didStartInitializeContext = false;
  std::unique_ptr<ApplicationContext> _context;
};
