#include "app/start/GameContext.h"

#include <filesystem>

#include "app/scenes/AndroidBackHandler.h"
#include "app/scenes/KQAndroidBackResponder.h"
#include "app/scenes/KQDynamicLoaderStateChecker.h"
#include "app/start/GameInitializer.h"
#include "app/start/JsonConverterLoader.h"
#include "app/start/KQLiveOpsVariableParser.h"
#include "app/start/LocalizationLoader.h"
#include "app/start/VersionChecker.h"
#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "debug/DebugManager.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/analytics/DayRetentionEventsAnalyticsService.h"
#include "framework/analytics/JsonLinesAnalyticsProvider.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Log.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/DebugLoggingUtil.h"
#include "framework/resources/KQEngineTarget.h"
#include "framework/resources/KQProfileLoader.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/ApplicationLifecycle.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/ThreadUtil.h"
#include "liveops/store/OutOfMovesControlsManager.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountManager.h"
#include "meta/account/DeviceGameSettings.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/OnlineOfflineManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/progress/AppRatingManager.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"

namespace {

const Logger logger("ApplicationContext");
using Debugging = KQConstants::Debugging;

class DayRetentionAnalyticsDataStore : public BaseDayRetentionAnalyticsDataStore {
 public:
  explicit DayRetentionAnalyticsDataStore(IDataStore& store) : _store(store) {}

 protected:
  IDataStore& DataStore() override { return _store; }
  std::string AnalyticsDataKey() override { return "ANALYTICS_DATA"; }

 private:
  IDataStore& _store;
};

/// Every provider that the routing names writes to one file on the device: the game has no online ones.
std::vector<std::shared_ptr<IAnalyticsEventProvider>> MakeAnalyticsProviders(
    const AnalyticsEventServiceProfile& routing) {
  const std::string file = Engine::Current().Options().PersistentFolder + "/analytics.jsonl";
  OrderedMap<std::string, std::shared_ptr<IAnalyticsEventProvider>> providers;
  for (const auto& [event, rules] : routing.EventRules) {
    for (const std::string& id : rules.EnabledProviders) {
      if (!providers.Contains(id)) providers.Set(id, std::make_shared<JsonLinesAnalyticsProvider>(id, file));
    }
  }
  return providers.Values();
}

/// There is no coin store: nothing is sold for real money yet.
void TellThatCoinsAreMissing(const std::string&) {
  KQPopupAccessor::OpenProblemOkPopup("NOT_ENOUGH_COINS_TITLE", "NOT_ENOUGH_COINS_MESSAGE", "OKAY_BUTTON",
                                      nullptr);
}

Routine KickOffContext(ApplicationContext* context) {
  co_await Seconds(0.01);
  logger.Debug("App Cxt - Initialize - {}", ApplicationLifecycle::GetElapsed());
  context->Initialize();
  co_await Seconds(0.01);
  logger.Debug("App Cxt - Run - {}", ApplicationLifecycle::GetElapsed());
  context->Run();
}

}  // namespace

GameContext::GameContext() {
  DataRefreshing = &_refreshing;
  PreviousVersion = Engine::Current().GetPreferences().GetText("latestVersion");
  const EngineOptions& options = Engine::Current().Options();
  IsFreshInstall = !std::filesystem::exists(KQDataStore::GetFilePath(options.PersistentFolder));
  IsFreshInstallAccordingToPreferences = IsFreshInstall && PreviousVersion.empty();
  // The first scene's packs read their texts before the services are there.
  TextResources::SetFolder(options.DataFolder, options.ExtraDataFolders);
}

GameContext::~GameContext() {
  // First, since its work uses the services.
  if (AsyncThread) AsyncThread->StopAndWait();
  PersistantBackgroundThreadRunner::Instance.reset();
  ParallelBackgroundThreadRunner::Instance.reset();
}

void GameContext::Initialize() {
  const int64_t start = ApplicationLifecycle::GetElapsed();
  ThreadUtil::Init();
  if (!Debugging::IsUsingPersistantOption(Debugging::DisableBackgroundThread)) {
    if (Debugging::IsUsingPersistantOption(Debugging::EnableParallelLoading)) {
      ParallelBackgroundThreadRunner::Init(5);
      AsyncThread = ParallelBackgroundThreadRunner::Instance;
    } else {
      PersistantBackgroundThreadRunner::Init();
      AsyncThread = PersistantBackgroundThreadRunner::Instance;
    }
  }
  SetUpLogging();
  _variableParser = std::make_shared<KQLiveOpsVariableParser>();
  JsonConverterLoader::Load(*_variableParser);
  Localization = LocalizationLoader::LoadLocalizations();
  ConfigureDataStore();
  ConfigureServices();
  logger.Info("ApplicationContext initialization took {0} s",
              static_cast<double>(ApplicationLifecycle::GetElapsed() - start) / 1000);
}

void GameContext::Run() {
  _initializer->Initialize();
}

void GameContext::SetUpLogging() {
  // The targets outlive a context.
  static const bool isInstalled = (KQEngineTarget::Install(), true);
  static_cast<void>(isInstalled);
  DebugLoggingUtil::SetLogLevel(LogLevel::Error);
}

void GameContext::ConfigureDataStore() {
  auto store = std::make_shared<KQDataStore>(Engine::Current().Options().PersistentFolder);
  DataStore = store;
  DeviceGameSettings = std::make_shared<::DeviceGameSettings>(*store);
  AudioManager::IsMusicOn = [settings = DeviceGameSettings] { return settings->LoadPlayerMusicSetting(); };
  AudioManager::AreSoundEffectsOn = [settings = DeviceGameSettings] {
    return settings->LoadPlayerSFXSetting();
  };
  AudioManager::EnsureMusicAlignsWithSetting();
  AudioManager::EnsureSoundFxAlignWithSetting();
  AccountManager = std::make_shared<::AccountManager>(*store, AsyncThread, DeviceInfo::GetIDFV);
  AccountManager->MakeNewPlayer = [this](const std::string& id) { return PlayerManager->NewPlayer(id); };
  AccountManager->PlayerSwitched.ListenForever(
      [this] { PlayerManager->NotifyListenersSomethingAboutThePlayerChanged(); });
  PlayerSaving = AccountManager.get();
  OnlineOfflineManager = std::make_shared<::OnlineOfflineManager>(*AccountManager);
}

void GameContext::ConfigureServices() {
  VariableManager = std::make_shared<LiveOpsVariableService>(
      *DataStore, std::make_shared<LiveOpsVariableDefaultsManager>(_variableParser, KQProfileLoader::Shared(),
                                                                   AsyncThread));
  UniverseAccessor = std::make_shared<::UniverseAccessor>(AsyncThread);
  PlayerManager = std::make_shared<::PlayerManager>(*AccountManager);
  PlaythroughManager = std::make_shared<::PlaythroughManager>(*AccountManager);
  RewardableItemSettings = std::make_shared<::RewardableItemSettings>();
  RewardablesManager = std::make_shared<KQRewardablesManager>(*PlayerManager);
  RewardablesManager->GetModule<MysteryBoxModule>()->ShowBox = KQPopupAccessor::OpenMysteryBoxOpenPopup;
  StoreManager = std::make_shared<::StoreManager>(*PlayerManager, *RewardablesManager);
  StoreManager->OpenCoinStore = TellThatCoinsAreMissing;
  AppRatingManager = std::make_shared<::AppRatingManager>(*PlayerManager);
  OutOfMovesManager = std::make_shared<OutOfMovesControlsManager>();
  if constexpr (DeviceInfo::IsDeveloperBuild) Debugger = std::make_shared<DebugManager>();

  const auto routing = KQProfileLoader::Shared()->Load("AnalyticsEventService", "LiveOps/");
  auto profile = routing ? ProfileParser::ImportProfile<AnalyticsEventServiceProfile>(*routing) : nullptr;
  if (!profile) {
    logger.Error("the routing of analytics events is missing");
    profile = std::make_shared<AnalyticsEventServiceProfile>();
  }
  AnalyticsEventService =
      std::make_shared<::AnalyticsEventService>(*profile, MakeAnalyticsProviders(*profile));
  DayRetentionEventsAnalyticsService = std::make_shared<::DayRetentionEventsAnalyticsService>(
      std::make_shared<DayRetentionAnalyticsDataStore>(*DataStore));
  VersionChecker = std::make_shared<::VersionChecker>(*DataStore);
  _initializer = std::make_shared<::GameInitializer>(*this);
  GameInitializer = _initializer;
  AndroidBackHandler::Handler = KQAndroidBackResponder::RespondToBackButton;
  AudioManager::AreStatesActive = KQDynamicLoaderStateChecker::IsStateActive;
}

void ApplicationContextLoader::OnCreate() {
  if (_initializedLoader) return Object().Destroy();
  _initializedLoader = this;
  if (!Object().Parent()) Object().KeepAcrossScenes();
  _context = std::make_unique<GameContext>();
}

void ApplicationContextLoader::OnFrame() {
  if (_didStartInitializeContext || !_context) return;
  _didStartInitializeContext = true;
  StartRoutine(KickOffContext(_context.get()));
}
