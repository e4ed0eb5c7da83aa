/*
 * Builds the main debug page from blocks of rows: identities, links to other pages, test actions
 * and switches. AddOptions sets the order of the blocks, and the work itself happens when a row is
 * tapped, in the free functions below or in short lambdas. Rows that show a state read it again
 * after the tap, so they need no reload. Simple flags are changed in place, while the persistent
 * switches come from the base class and are saved. The page needs a PersistantDebugOverlay in the
 * scene, because the log switch and the cinematic use it.
 */
#include "debug/panels/GeneralDebuggingOptionsPanel.h"

#include <csignal>

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "debug/DeveloperTools.h"
#include "debug/menu/DebugPopup.h"
#include "debug/menu/DebugScenes.h"
#include "debug/menu/PersistantDebugOverlay.h"
#include "debug/panels/LevelDebugPanels.h"
#include "debug/panels/PlayerDebugPanels.h"
#include "debug/panels/SelectorPanels.h"
#include "debug/panels/TutorialsDebugPanel.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/Resources.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/resources/DebugLoggingUtil.h"
#include "framework/resources/KQProfileLoader.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/TimeUtils.h"
#include "level/view/content/ContentAccessor.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/RewardIds.h"
#include "presentation/controls/LocalImage.h"
#include "presentation/popups/GeneralPopups.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/LevelPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "sdk/backend/BackEnd.h"
#include "sdk/crash/CrashReporter.h"
#include "services/adapters/CrashlyticsService.h"
#include "services/ads/RewardedRewardedVideoAdDisplayer.h"
#include "services/consent/GDPRManager.h"
#include "services/downloads/DataRefreshManager.h"
#include "services/online/GSTypedRequestExt.h"
#include "services/online/GameSparksService.h"
#include "services/online/LogEventRequests.h"
#include "ui/map/MapSceneController.h"
#include "ui/map/SagaMapWorldView.h"

using Debugging = KQConstants::Debugging;

namespace {

const Logger logger("GeneralDebuggingOptionsPanel");

PlayerData& Player() {
  return Services::Need<PlayerManager>().PlayerData();
}

void StepLogLevel() {
  // Counts the levels on the assumption that Off is the last one. If Off is 6, there are 7 levels,
  // and a step from Off gives (6 + 1) % 7 = 0, which is the first level again.
  constexpr int levels = static_cast<int>(LogLevel::Off) + 1;
  const int next = (static_cast<int>(DebugLoggingUtil::GetLogLevel()) + 1) % levels;
  DebugLoggingUtil::SetLogLevel(static_cast<LogLevel>(next));
  // The new level applies at once through the call above; this also records it on the device under
  // the key of DeveloperTools.
  Engine::Current().GetPreferences().SetInt(DeveloperTools::LogLevelKey, next);
}

std::string LogLevelTitle() {
  // Indexed by the numeric value of the level, so the names must keep the order of LogLevel. A new
  // level without a name here would read past the end of the array.
  constexpr const char* names[] = {"Trace", "Debug", "Info", "Warn", "Error", "Fatal", "Off"};
  return fmt::format("Log Level: {0}", names[static_cast<size_t>(DebugLoggingUtil::GetLogLevel())]);
}

void SwitchReportedVersion() {
  constexpr const char* key = GameSparksService::OverrideVersionKey;
  Preferences& device = Engine::Current().GetPreferences();
  // The presence of the key is the switch: a tap removes an existing override, and the next tap
  // sets one again. The row then asks GameSparksService for the version to show.
  if (device.Has(key)) {
    device.Delete(key);
  } else {
    device.SetText(key, "1.0");
  }
}

void ShowVideoAdInfo() {
  Services::Need<KQRewardablesManager>().VideoAds.AreVideoAdsAllowed(false);
  const Content<VideoAdRewardsProfile> rules;
  const VideoAdsRelatedPlayerData& data = Player().VideoAdsData;
  const int64_t started = data.TimeVideoAdRegenerationStarted;
  // Whole minutes since the regeneration started, rounded down: 150000 ms give 2. A start of 0
  // gives 0 minutes, where the subtraction would otherwise count from the zero of the clock.
  const int64_t minutes = started > 0 ? (TimeUtils::GetTimeNowInMilliseconds() - started) / 60000 : 0;
  LevelPopups::OpenLevelErrorPopup(
      "Live Ops Video Ad Reward Info",
      fmt::format(
          "Settings:\n\n{0}\n{1}\nMax Allowed: {2}\nMin between regen: {3}\n\nPlayer Data:\n\n"
          "Player Current Quantity: {4}\nPlayer Min into Regen: {5}",
          rules->GlobalAllowVideoAds ? "Global Enabled" : "Global Disabled",
          rules->OutOfLivesPopupAllowsVideoAds ? "Out Of Lives Popup Enabled" : "Out Of Lives Popup Disabled",
          rules->MaxVideosAvailable, rules->VideoRechargeTimeMin, data.QuantityOfVideoAdsAllowed, minutes));
}

// Nothing is thrown here. An error is logged together with the stack of the calling thread, so the
// game goes on.
void ReportTestException() {
  Services::Need<CrashlyticsService>().Log(LogLevel::Error, "Test exception", CrashReporter::Stack());
}

void ReportTestExceptionOnThread() {
  const auto thread = std::make_shared<BackgroundThreadRunner>("Test Thread");
  // The listener shares ownership of the runner, which keeps it alive after this function returns.
  // It is stopped when the application quits.
  ApplicationLifecycle::ApplicationQuitListeners.ListenForever([thread] { thread->Stop(); });
  // The stack is taken inside the queued function, so this report shows the background thread and
  // not the main one.
  thread->Enqueue(ReportTestException);
}

void TurnOnMapViews() {
  const auto* map = Engine::Current().FindComponent<MapSceneController>();
  // Without a map scene, or with a world view of another type, the pointer is null and the tap has
  // no effect.
  auto* world = map ? dynamic_cast<SagaMapWorldView*>(map->SagaMap->GetWorldView()) : nullptr;
  if (world) world->Debug_TurnOnAllOptionalViews();
}

void ReloadMapLater() {
  // Static, so that the subscription outlives this function; a local one would be destroyed as
  // soon as the action had been scheduled. Another tap replaces the stored subscription.
  static Subscription waiting;
  waiting = TaskQueue::AddDelayedAction(
      [] {
        // Looked up when the delay is over and not at the tap, because the scene may have changed
        // in between.
        auto* map = Engine::Current().FindComponent<MapSceneController>();
        if (!map) return;
        logger.Warn("DEBUG: Start with Instant Map Reload");
        map->RefreshMapSceneAndShowPopups([] { logger.Warn("DEBUG: Done with Instant Map Reload"); });
      },
      2);
}

/// Removes the content packs of levels, to test the game without them.
void RemoveLevelContent() {
  ContentAccessor* contents = ContentAccessor::Instance();
  if (!contents) return;
  // Only packs whose prefix is exactly "level/" leave the list; a pack with a longer prefix such
  // as "level/a/" stays.
  std::erase_if(contents->AvailableContent, [](const auto& pack) { return pack->PathPrefix == "level/"; });
}

// Exercises two ways of reporting: two errors go to the logger, then a client log event is sent as
// a request.
void FakeErrors() {
  logger.Error("Fake Error 1");
  logger.Error("Fake Error 2  at testing stack trace");
  GSTypedRequestExt::SafeSend(LogEventRequest_ClientLogEvent());
}

void TestLiveOpsMessage(const ObjectTemplate& look) {
  // The message is created under the popup accessor's object, so that accessor must exist when the
  // row is tapped.
  EngineObject& message = HelperEngine::MakeFromPrefab(look, &KQPopupAccessor::Instance()->Object(), true);
  if (auto* image = message.GetComponentInChildren<LocalImage>())
    image->Set(Engine::Current().Options().PersistentFolder + "/DLC/Tests/TestImage.png", false);
  // A button is required in the prefab, while the image above is optional. The reference captured
  // here is to the engine object and not to a local, so it remains usable after the return, and
  // the click removes the message.
  message.GetComponentInChildren<Button>()->Clicked.ListenForever([&message] { message.Destroy(); });
}

/// Simulates a lost connection.
void Disconnect() {
  // The fault stays in the store until the "Reconnect GS" row clears the faults.
  Services::Need<OnlineStore>().AddFault({});
}

}  // namespace

void GeneralDebuggingOptionsPanel::Describe(Fields& fields) {
  // Required, because the message test dereferences the prefab without a check.
  fields("LiveOpsMessagePrefab", LiveOpsMessagePrefab, FieldRule::Required);
}

void GeneralDebuggingOptionsPanel::AddOptions() {
  AddIdentities();
  ActionOption(Separator);
  AddPanels();
  ActionOption(Separator);
  AddMapOptions();
  AddVideoOptions();
  AddSceneOptions();
  AddFailures();
  AddContentTests();
  AddBackEndOptions();
  ActionOption(Separator);
  AddSwitches();
  ActionOption(Separator);
  // Both the overlay and its Log are dereferenced while the page loads, so they must exist by
  // then. The rows keep a reference to the log object, which therefore has to outlive them.
  EngineObject& log = *Engine::Current().FindComponent<PersistantDebugOverlay>()->Log;
  // The state is read from the object itself, so the title stays right after a reload even if
  // something else has hidden the log.
  DebugToggle(
      "Log On Screen", "NOT [Log On Screen]", [&log] { return log.IsActive(); },
      [&log] { log.SetActive(!log.IsActive()); });
  // These pages are requested by name, unlike the pages that PanelOption selects by type.
  ActionOption("Deliveries", [this] { Navigator->GoToPanel("deliveries"); });
  ActionOption("Review Menu", [this] { Navigator->GoToPanel("review"); });
}

void GeneralDebuggingOptionsPanel::AddIdentities() {
  ActionOption("GS Id: " + Player().gameSparksId.value_or(""));
  ActionOption("QB Id: " + Player().QuillbayId.value_or(""));
  SelfTitledOption(LogLevelTitle, StepLogLevel);
  SelfTitledOption([] { return "Version Reported: " + GameSparksService::GetVersionString(); },
                   SwitchReportedVersion);
  AddServerOptions();
  // The row is left out while no country code is known.
  if (!GDPRManager::LastCountryCode.empty()) ActionOption("GDPR: " + GDPRManager::LastCountryCode);
}

void GeneralDebuggingOptionsPanel::AddPanels() {
  AddUniverseSelector();
  PanelOption<LevelDebugPanel>("Level Play Options", "Level Play Options");
  PanelOption<LevelUnlockDebugPanel>("Unlock Levels", "Unlock Levels");
  PanelOption<PlayerCredittingDebugMenu>("Player Rewarding Options", "Player Rewarding Options");
  PanelOption<PlayerClearDebugPanel>("Player Clearing Options", "Player Clearing Options");
  AddResetOfAccount();
  PanelOption<ReplaySelectorPanel>("Instant Replays", "Instant Replays");
  PanelOption<TutorialsDebugPanel>("Tutorials", "Tutorials");
}

void GeneralDebuggingOptionsPanel::AddFlag(const std::string& on, const std::string& off, bool& flag) {
  // Both functions keep the address of the flag, so the flag must outlive the rows. The callers
  // here pass static members of Debugging, which last as long as the program.
  DebugToggle(
      on, off, [isOn = &flag] { return *isOn; }, [isOn = &flag] { *isOn = !*isOn; });
}

void GeneralDebuggingOptionsPanel::AddMapOptions() {
  AddFlag("Override: Showing Hard Levels", "Using Variable for Hard Level",
          Debugging::Debug_ForceDisplayHardLevelIndicators);
  ActionOption("Turn On Optional Map Node Views", TurnOnMapViews);
}

void GeneralDebuggingOptionsPanel::AddVideoOptions() {
  ActionOption("Watch A Video (Life)", [] {
    // The same grant is announced to the ad displayer and paid out in the callback. The callback
    // holds its own copy, since this local is gone once the row's action returns.
    const RewardGrant life(RewardIds::LivesUnrestricted, 1);
    RewardedRewardedVideoAdDisplayer::ViewVideo(
        "debug", {life}, nullptr, [life] { Services::Need<RewardablesManager>().Reward(life, "debug"); });
  });
  ActionOption("Watch A Video (Intersitial)", [] {
    Services::Need<AdsManager>().DisplayInterstitialWithLoadingWheel("debug", "debug", [](bool) {});
  });
  ActionOption("Display Video Ad Rewards Info", ShowVideoAdInfo);
  ActionOption("Watch Cinematic", [] {
    // The film belongs to the overlay and not to this menu, so the menu can be closed before it
    // starts.
    DebugPopup::CloseAll();
    Engine::Current().FindComponent<PersistantDebugOverlay>()->ShowCinematic();
  });
}

void GeneralDebuggingOptionsPanel::AddSceneOptions() {
  ActionOption("Force Save", [] {
    // The save is requested before the change to the map scene.
    Services::Need<AccountManager>().Save(true);
    BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  });
  ActionOption("Facebook", [] { DebugSceneExit::OpenOver("Facebook"); });
  ActionOption("FeedShare Test", [] { DebugSceneExit::Open("FeedShareTest"); });
}

void GeneralDebuggingOptionsPanel::AddFailures() {
  ActionOption("Throw Exception", ReportTestException);
  ActionOption("Throw Exception (Separate Thread)", ReportTestExceptionOnThread);
  // Unlike the two rows above, which only report, this raises a real signal, whose default action
  // ends the process.
  ActionOption("Crash The Game", [] { std::raise(SIGSEGV); });
}

void GeneralDebuggingOptionsPanel::AddContentTests() {
  ActionOption("Notifications", [] { DebugSceneExit::OpenOver("NotificationsDebug"); });
  // Runs the same refresh as the OTA row of AddContentOptions, but with true as its argument.
  ActionOption("Simulate 30-minute Return", [] { Services::Need<DataRefreshManager>().DoDataRefresh(true); });
  ActionOption("Instant Map Reload", ReloadMapLater);
  AddContentOptions("Delete OTA Files");
  AddContentViewers();
  ActionOption("Unload Unused Assets", [] { Engine::Current().GetResources().FreeUnused(); });
  // These titles name what a tap will do and not the current state: "back to Normal" is shown
  // while the flag is on.
  AddFlag("Change BigWords back to Normal", "Change BigWords to show at 1 Match",
          Debugging::Debug_BigWordsShowWithOneMatch);
  ActionOption("Remove Level Content (Must Use on Splash)", RemoveLevelContent);
  ActionOption("Fake Error", FakeErrors);
  // The row holds a shared pointer to the prefab, so the template stays alive as long as the row
  // does.
  ActionOption("LiveOps Message Test", [look = LiveOpsMessagePrefab] { TestLiveOpsMessage(*look); });
}

void GeneralDebuggingOptionsPanel::AddBackEndOptions() {
  ActionOption("Reset GameSparks", [] { Services::Need<BackEnd>().LogOut(); });
  ActionOption("Open Update Available", [] { GeneralPopups::OpenForcedUpdateAvailablePopup(); });
  ActionOption("Open Video", [] { DebugSceneExit::Open("TEST_VideoScene"); });
  ActionOption("Disconnect GS", Disconnect);
  ActionOption("Reconnect GS", [] { Services::Need<OnlineStore>().ClearFaults(); });
  ActionOption("Shutdown GS", [] {
    // Logs out before the fault is added, so that the log-out itself does not run into the
    // simulated loss of connection.
    Services::Need<BackEnd>().LogOut();
    Disconnect();
  });
}

void GeneralDebuggingOptionsPanel::AddSwitches() {
  AddFlag("Force Resolution", "Normal Resolution", Debugging::Debug_ForceLowerResolution);
  ActionOption("Clear FB", [] { Player().facebookId = ""; });
  SelfTitledOption([] { return fmt::format("OTA {0}", KQProfileLoader::IsEnabled ? "Enabled" : "Disabled"); },
                   [] { KQProfileLoader::IsEnabled = !KQProfileLoader::IsEnabled; });
  // In contrast to the flags above, these switches are written to the preferences.
  AddPersistantSwitches();
}
