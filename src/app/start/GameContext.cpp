/*
 * Builds the game's services and starts them. The loader component creates the context and, on its
 * first frame, starts a routine that initializes and then runs it. Initialization sets up the
 * background thread, logging, texts and the data store, and then lets the modules create their
 * services and collect named steps for the start. Hooks assigned here let services open popups
 * without knowing the user interface. Running hands over to the initializer, which works through
 * the collected steps in its own order. On destruction the thread stops before the services end.
 */
#include "app/start/GameContext.h"

#include <filesystem>

#include "app/content/ContentFiles.h"
#include "app/level/LevelSceneController.h"
#include "app/scenes/AndroidBackHandler.h"
#include "app/scenes/KQAndroidBackResponder.h"
#include "app/scenes/KQDynamicLoaderStateChecker.h"
#include "app/scenes/SplashSceneController.h"
#include "app/start/GameInitializer.h"
#include "app/start/JsonConverterLoader.h"
#include "app/start/KQLiveOpsVariableParser.h"
#include "app/start/LocalizationLoader.h"
#include "app/start/VersionChecker.h"
#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/network/HttpClient.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/DebugLoggingUtil.h"
#include "framework/resources/KQEngineTarget.h"
#include "framework/resources/KQProfileLoader.h"
#include "framework/resources/TextResources.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/ThreadUtil.h"
#include "guidance/missions/MissionServices.h"
#include "guidance/story/StoryMissionService.h"
#include "guidance/story/StoryServices.h"
#include "guidance/tutorials/TutorialServices.h"
#include "liveops/events/EventServices.h"
#include "liveops/store/StoreManager.h"
#include "liveops/store/StoreServices.h"
#include "meta/MetaServices.h"
#include "meta/account/DeviceGameSettings.h"
#include "meta/account/KQDataStore.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/PlayerRewardModule.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/GeneralPopups.h"
#include "presentation/popups/PrivacyPopups.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/RewardPopups.h"
#include "presentation/popups/SocialPopups.h"
#include "presentation/popups/SupportPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "presentation/views/FacebookImageDownloadManager.h"
#include "sdk/social/SocialNetwork.h"
#include "sdk/support/SupportClient.h"
#include "services/adapters/AdapterServices.h"
#include "services/adapters/ZRKHelpshift.h"
#include "services/ads/AdsManager.h"
#include "services/ads/AdsServices.h"
#include "services/analytics/AnalyticsServices.h"
#include "services/consent/ConsentServices.h"
#include "services/consent/GDPRManager.h"
#include "services/content/DLCManager.h"
#include "services/downloads/DataRefreshManager.h"
#include "services/downloads/DownloadServices.h"
#include "services/online/AuthenticationService.h"
#include "services/online/OnlineServices.h"
#include "services/social/FacebookService.h"
#include "services/social/GooglePlayService.h"
#include "services/social/LocalNotifications.h"
#include "services/social/SocialServices.h"
#include "ui/popups/general/ForceUpdatePopup.h"
#include "ui/popups/rating/SendToCSPopup.h"
#include "ui/store/StoreUIController.h"

namespace {

const Logger logger("ApplicationContext");
using Debugging = KQConstants::Debugging;

/// Waits for the splash screen to be ready, and for the end of a scene change, which would close the popup.
void RunOncePopupsCanOpen(std::function<void()> action) {
  // Looks up the splash scene anew on each test, because the scene may change during the wait.
  // Where no splash scene exists, only the transition matters.
  const auto isReady = [] {
    if (BaseSceneTransitionController::IsTransitioning()) return false;
    const auto* splash = Engine::Current().FindComponent<SplashSceneController>();
    return !splash || splash->IsGameReady();
  };
  ThreadUtil::WaitFor(isReady, std::move(action));
}

void ShowForcedUpdate() {
  RunOncePopupsCanOpen([] {
    const Handle<ForceUpdatePopup> popup(GeneralPopups::OpenForcedUpdateAvailablePopup());
    // The service may accept this version again.
    const auto isOver = [popup] {
      // A popup that is gone ends the wait too, so the handle is tested again before closing.
      return !popup || !Services::Need<AuthenticationService>().IsUpdateRequired;
    };
    ThreadUtil::WaitFor(isOver, [popup] {
      if (popup) popup->Close();
    });
  });
}

/// Opens a popup that deletes the player's data on this device.
void ShowAccountDeleted(const std::string& claimCode) {
  // The code is captured by copy, since the action may run long after the caller's string is gone.
  RunOncePopupsCanOpen([claimCode] {
    Services::Need<PlayerManager>().PlayerData().GDPR.ActiveClaimCode = claimCode;
    // If the popup can't be opened, the local revocation runs directly instead of depending on the
    // popup.
    if (!PrivacyPopups::OpenGDPRDeleteGoodbyePopup()) GDPRManager::RevokeLocal();
  });
}

/// Connected players who have followed a friend's line to another server find their friends once they log in
/// there.
void OfferLogInOnNewServer() {
  if (!Services::Need<SocialNetwork>().HasPasswords()) return;
  RunOncePopupsCanOpen([] {
    // If the server is away, the next start asks.
    if (!DeviceInfo::HasInternet() || !Services::Need<SocialNetwork>().ShouldOfferLogIn()) return;
    SocialPopups::DoConnectToFacebookPopupFlow(FacebookConnectEntryPointOptions::Splash, nullptr);
  });
}

// Initialization blocks the thread it runs on, so the short waits before and between the two calls
// give the engine a chance to go on with its frames. The context is a plain pointer here; the
// loader that starts this routine owns it.
Routine KickOffContext(ApplicationContext* context) {
  co_await Seconds(0.01);
  logger.Debug("App Cxt - Initialize - {}", ApplicationLifecycle::GetElapsed());
  context->Initialize();
  co_await Seconds(0.01);
  logger.Debug("App Cxt - Run - {}", ApplicationLifecycle::GetElapsed());
  context->Run();
}

}  // namespace

// Takes its readings before Initialize creates the data store, so a store file found here comes
// from an earlier run.
GameContext::GameContext() {
  PreviousVersion = Engine::Current().GetPreferences().GetText("latestVersion");
  const EngineOptions& options = Engine::Current().Options();
  IsFreshInstall = !std::filesystem::exists(KQDataStore::GetFilePath(options.PersistentFolder));
  // Stricter than the flag above: a missing store file together with a remembered version gives
  // true there and false here.
  IsFreshInstallAccordingToPlayerPrefs = IsFreshInstall && PreviousVersion.empty();
  // The packs of the first scene read texts before the services are created.
  TextResources::SetFolder(options.DataFolder, options.ExtraDataFolders);
}

GameContext::~GameContext() {
  // The thread's work uses the services, so the thread is stopped first.
  if (AsyncThread) AsyncThread->StopAndWait();
  // The runners are released after the services, some of which were given the thread when they
  // were created.
  EndServices();
  PersistantBackgroundThreadRunner::Instance.reset();
  ParallelBackgroundThreadRunner::Instance.reset();
}

// The order matters: the thread comes first because services take it when they are made, and the
// data store comes before the services because they ask for it. The parser is created before the
// converters are loaded, which need it, and is later shared with the variable defaults.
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
  Set(LocalizationLoader::LoadLocalizations());
  ConfigureDataStore();
  ConfigureServices();
  logger.Info("ApplicationContext initialization took {0} s",
              static_cast<double>(ApplicationLifecycle::GetElapsed() - start) / 1000);
}

void GameContext::Run() {
  _initializer->Initialize();
  OfferLogInOnNewServer();
}

// The static variable's initializer runs on the first call in the process, so a second context
// skips the installation. The file timing hook is assigned each time and reads its option whenever
// it's asked.
void GameContext::SetUpLogging() {
  // Installed once, because the log targets outlive the context.
  static const bool isInstalled = (KQEngineTarget::Install(), true);
  static_cast<void>(isInstalled);
  DebugLoggingUtil::IsFileTimingEnabled = [] {
    return Debugging::IsUsingPersistantOption(Debugging::EnableFileLogging);
  };
}

// Registers one store object under two types, so that code can ask for the concrete store or the
// interface and reach the same data.
void GameContext::ConfigureDataStore() {
  const auto store = std::make_shared<KQDataStore>(Engine::Current().Options().PersistentFolder);
  Set(store);
  Set<IDataStore>(store);
  const auto settings = std::make_shared<DeviceGameSettings>(*store);
  Set(settings);
  // The hooks own a share of the settings and read them at each call, so a changed setting takes
  // effect without assigning them again. They're set before the two calls below, which bring the
  // audio in line with the settings.
  AudioManager::IsMusicOn = [settings] { return settings->LoadPlayerMusicSetting(); };
  AudioManager::AreSoundEffectsOn = [settings] { return settings->LoadPlayerSFXSetting(); };
  AudioManager::EnsureMusicAlignsWithSetting();
  AudioManager::EnsureSoundFxAlignWithSetting();
}

// Each Make function has to run before the Need calls that rely on it, because those look up the
// services it registers.
void GameContext::ConfigureOnlineServices() {
  const std::string& folder = Engine::Current().Options().OnlineFolder;
  MakeOnlineServices(*this, _steps, folder, AsyncThread);
  Need<AuthenticationService>().OpenForcedUpdateAvailablePopup = ShowForcedUpdate;
  Need<AuthenticationService>().OnPlayerDeleted = ShowAccountDeleted;
  Need<AuthenticationService>().ShowNoInternetPopup = [] { ProblemPopups::ShowNoInternetPopup(); };
  Need<AuthenticationService>().ShowRefusedPopup = [] {
    ProblemPopups::ShowGeneralErrorPopup("PROGRESS_NOT_STORED");
  };
  Need<AuthenticationService>().IsLevelOpen = [] {
    return Engine::Current().FindComponent<LevelSceneController>() != nullptr;
  };
  // Unlike the two error popups above, this one waits for the splash scene and for the end of a
  // scene change.
  Need<AuthenticationService>().ShowLoggedOutPopup = [] {
    RunOncePopupsCanOpen(SocialPopups::ShowLoggedOut);
  };
  MakeSocialServices(*this, _steps);
  Need<SocialNetwork>().RequestSocialLogin = SocialPopups::RequestSocialLogin;
  Need<FacebookService>().ShowOldInvitation = [] {
    RunOncePopupsCanOpen([] { ProblemPopups::ShowGeneralErrorPopup("JOIN_UNKNOWN_CIRCLE"); });
  };
  Need<GooglePlayService>().ShowLeaderboard = FriendsPopups::OpenLeaderboard;
  Need<GooglePlayService>().ShowAchievements = FriendsPopups::OpenAchievements;
  auto& http = Set(std::make_shared<HttpClient>(folder));
  auto& pictures = Set(std::make_shared<FacebookImageDownloadManager>(http, Need<SocialNetwork>().Host()));
  // The event tells of both directions, but only the return of the store matters to the pictures.
  // The captured reference relies on the context keeping the manager registered.
  Need<OnlineStore>().AvailabilityChanged.ListenForever([&pictures](bool isAvailable) {
    if (isAvailable) pictures.ServerReturned();
  });
}

void GameContext::ConnectRooms() {
  Need<DLCManager>().FindUnusable = ContentFiles::FindUnusable;
  DataRefreshManager& refreshing = Need<DataRefreshManager>();
  refreshing.RefreshFriends = [] { Need<PlayerFriendsManager>().RefreshFriendsData(nullptr); };
  refreshing.RefreshTexts = LocalizationLoader::RefreshLocalizations;
  // Each run may make the offer, also the next game in a test program.
  FriendsPopups::SetShouldOfferSendingLives(true);
  refreshing.AllowOfferToSendLives = [] { FriendsPopups::SetShouldOfferSendingLives(true); };
  refreshing.OfferToSendLives = FriendsPopups::TryPeriodicSendLivesPopup;
  Need<KQRewardablesManager>().GetModule<PlayerRewardModule>()->UpdateDisplays =
      DataRefreshManager::UpdateDisplay;
  LocalNotifications& reminders = Need<LocalNotifications>();
  refreshing.DidLaunchFromNotification = [&reminders] { return reminders.DidLaunchFromNotification(); };
  Need<ZRKHelpshift>().LastAdNetworks = [] { return Services::Need<AdsManager>().GetVantorNetworks(); };
  Need<ZRKHelpshift>().AdLibraryVersion = [] { return Services::Need<AdsManager>().GetVantorVersion(); };
  // Returns 0 if there's no active chain mission or its progress has reached 1. At a progress of
  // 0.75, the result is the mission's finish time.
  reminders.GetDeliveryEnd = [] {
    const ChainMissionProgress* delivery = Need<StoryMissionService>().GetActiveChainMission();
    // A completed delivery can't run out of time, even if its last reward hasn't been claimed.
    return delivery && delivery->GetStoredProgress() < 1 ? delivery->FinishUnixTime : 0;
  };
}

// Calls the modules in the order of their needs. Variables come first, hooks between modules come
// once their services exist, and the initializer is created after the steps have been collected.
void GameContext::ConfigureServices() {
  IDataStore& store = Need<IDataStore>();
  KQProfileLoader::IsDLCMode = DeviceInfo::IsDLCMode;
  ProfileLoader::AllowsAsyncLoading = DeviceInfo::AllowAsyncLoading;
  auto& variables = Set(std::make_shared<LiveOpsVariableService>(
      store, std::make_shared<LiveOpsVariableDefaultsManager>(_variableParser, KQProfileLoader::Shared(),
                                                              AsyncThread)));
  // The name has to appear in one of the initializer's two lists. A step with an unknown name is
  // reported there and doesn't run.
  _steps.Add("VariableManager", variables);
  MakeMetaServices(*this, _steps);
  Need<KQRewardablesManager>().GetModule<MysteryBoxModule>()->ShowBox = RewardPopups::OpenMysteryBoxOpenPopup;
  const auto report = [](int part) {
    logger.Debug("App Cxt - Serv{} - {}", part, ApplicationLifecycle::GetElapsed());
  };
  ConfigureOnlineServices();
  report(1);
  MakeStoreServices(*this, _steps);
  Set<IStoreUIController>(std::make_shared<StoreUIController>());
  report(2);
  MakeAdsServices(*this, _steps);
  MakeMissionServices(*this, _steps);
  MakeStoryServices(*this, _steps);
  MakeTutorialServices(*this, _steps);
  MakeEventServices(*this, _steps);
  report(3);
  MakeAdapterServices(*this, _steps);
  MakeAnalyticsServices(*this, _steps);
  report(4);
  MakeDownloadServices(*this, _steps);
  ConnectRooms();
  MakeConsentServices();
  Need<ZRKHelpshift>().Client().ShowFaqScreen = [] { SupportPopups::OpenHelpPopup(); };
  Need<ZRKHelpshift>().Client().ShowConversationScreen = [] { SupportPopups::OpenConversationPopup(); };
  SendToCSPopup::OpenFeedbackConversation = [] { Need<ZRKHelpshift>().OpenFeedbackConversation(); };

  _steps.Add("VersionChecker", Set(std::make_shared<VersionChecker>(store)));
  const auto initializer = std::make_shared<GameInitializer>(_steps);
  // Run needs the concrete class, but the object is registered under its interface, so a plain
  // pointer is kept beside it. The registration holds the ownership, and the pointer is null until
  // this line has run.
  _initializer = initializer.get();
  Set<IGameReadiness>(initializer);
  AndroidBackHandler::Handler = KQAndroidBackResponder::RespondToBackButton;
  AudioManager::AreStatesActive = KQDynamicLoaderStateChecker::IsStateActive;
}

// The first loader takes the static handle and creates the context. A later one leaves before
// that, so it has no context and can't replace the running one.
void ApplicationContextLoader::OnCreate() {
  if (_initializedLoader) return Object().Destroy();
  _initializedLoader = this;
  if (!Object().Parent()) Object().KeepAcrossScenes();
  _context = std::make_unique<GameContext>();
}

// The flag is set before the routine starts, so later frames don't start a second one. The null
// test covers a duplicate loader that still gets a frame before it's destroyed.
void ApplicationContextLoader::OnFrame() {
  if (_didStartInitializeContext || !_context) return;
  _didStartInitializeContext = true;
  StartRoutine(KickOffContext(_context.get()));
}
