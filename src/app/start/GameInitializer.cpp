/*
 * Runs the registered start steps in two series. The critical series loads the player and other
 * data the game needs; when it ends, the second series goes on with scene content and online
 * services, while a timer runs beside it. Whichever finishes first, the series or the timer, marks
 * the game as initialized, so a slow network can't hold up the player for good. The order comes
 * from the two name lists and not from the order of registration.
 */
#include "app/start/GameInitializer.h"

#include <algorithm>

#include "context/Debugging.h"
#include "framework/core/Log.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/AsyncSeries.h"
#include "framework/threading/TaskQueue.h"
#include "presentation/scenes/BaseSceneContentLoader.h"

namespace {

const Logger logger("GameInitializer");

// Order of the start. Modules register their steps under these names.
constexpr const char* LoadPlayerStep = "AccountManager::Initialize";
const std::vector<const char*> CriticalSteps = {
    "GameSparksService::Setup",
    LoadPlayerStep,
    "PlaythroughManager::Initialize",
    "DLCManager::InitializeCritical",
    "VariableManager",
    "LiveOpsManager",
    "RewardablesManager",
    "StoreManager",
    "TutorialManager",
    "UniverseAccessor",
    "PlayerManager",
    "MissionLifecycle",
    "CrashlyticsService",
    "LeanplumGameService",
    "FlurryAnalyticsService",
    "DayRetentionEventsAnalyticsService",
    "VersionChecker",
    "LocalNotificationsManager::InitializeService",
    "PlayerManager::NotifyListenersSomethingAboutThePlayerChanged",
};

const std::vector<const char*> NonCriticalSteps = {
    "GameSparksService",
    "FacebookService",
    "AuthenticationService",
    "PlayerInitializer",
    "StoreIapProcessor",
    "DLCManager::InitializeNonCritical",
    "InboxService",
    "AchievementService",
    "OnlineOfflineManager::Initialize",
    "ZRKHelpshift::Initialize",
    "AdsManager",
};

/// These steps use local data, but the device may be slow and busy.
constexpr std::chrono::seconds CriticalStepTimeout(60);
/// A step may send several requests in sequence, each with a timeout of 30 seconds.
constexpr std::chrono::seconds NonCriticalStepTimeout(120);

/// Title of a step: "Type.Operation". The default operation is "AsyncInitialize".
std::string TitleOfStep(std::string name) {
  // VariableManager becomes VariableManager.AsyncInitialize, and DLCManager::InitializeCritical
  // becomes DLCManager.InitializeCritical.
  const size_t separator = name.find("::");
  return separator == std::string::npos ? name + ".AsyncInitialize" : name.replace(separator, 2, ".");
}

}  // namespace

void GameInitializer::InitFlow(InitalizingState state) {
  logger.Debug("{0} Started", state == InitalizingState::Initializing ? "Initializing" : "Initialized");
  InitState = state;
  InitializeCriticalServices();
}

void GameInitializer::AddSteps(AsyncSeries& series, const std::vector<const char*>& names,
                               std::chrono::seconds timeout) const {
  // The test against LoadPlayerStep below compares pointers, not text. It works because the list
  // of critical steps holds that very constant, so the name mustn't be written there as a second
  // literal.
  for (const char* name : names) {
    // Loading the player has no timeout, since the game can't continue without the player's data.
    series.SetTimeout(name == LoadPlayerStep ? std::nullopt : std::optional(timeout));
    // A listed step that no module registered is left out silently.
    if (const AsyncSeries::Step* step = _steps.All().Find(name)) series.Add(TitleOfStep(name), *step);
  }
}

void GameInitializer::InitializeCriticalServices() {
  // A registered name in neither list is logged but not run, and the start goes on.
  for (const std::string& name : _steps.All().Keys()) {
    const auto isName = [&name](const char* known) { return name == known; };
    if (std::ranges::none_of(CriticalSteps, isName) && std::ranges::none_of(NonCriticalSteps, isName))
      logger.Error("The step {0} has no place in the start", name);
  }
  AsyncSeries series("Initialize Critical Services");
  AddSteps(series, CriticalSteps, CriticalStepTimeout);
  series.Run([this] { InitializeNonCriticalServices(); });
}

int64_t GameInitializer::CalculateNonCriticalTimeout() {
  // The time already used since the application started is taken off the budget. If nothing is
  // left, the result is 1 millisecond, so the timer still gets a positive delay of 0.001 seconds.
  return std::max<int64_t>(1, TimeToPlayTimeoutMilliseconds - ApplicationLifecycle::GetElapsed());
}

void GameInitializer::InitializeNonCriticalServices() {
  const float seconds = static_cast<float>(CalculateNonCriticalTimeout()) / 1000;
  _timeout = TaskQueue::AddDelayedAction([this] { InitTimedOut(); }, seconds);
  // The timer was started before this return, so with the option set it still ends the
  // initializing state.
  if (KQConstants::Debugging::IsUsingPersistantOption(KQConstants::Debugging::DisableNonCriticals)) return;
  AsyncSeries series("Initialize Non-Critical Services");
  series.Add("BaseSceneContentLoader.DoOnLoadOfScene",
             [](AsyncSeries::Callback done) { BaseSceneContentLoader::DoOnLoadOfScene(std::move(done)); });
  AddSteps(series, NonCriticalSteps, NonCriticalStepTimeout);
  series.Run([this] { InitCompleted(); });
}

// May run after the timeout has set the same state. The timeout leaves the flag for the online
// attempts alone, since they may still be going on then.
void GameInitializer::InitCompleted() {
  logger.Debug("Initilization Completed");
  InitState = InitalizingState::Initialized;
  OnlineInitializationAttemptsHaveCompleted = true;
}

void GameInitializer::InitTimedOut() {
  if (GameIsReady()) return;
  logger.Warn("Initilization Timed Out");
  InitState = InitalizingState::Initialized;
}
