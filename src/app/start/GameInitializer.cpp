#include "app/start/GameInitializer.h"

#include <algorithm>

#include "app/start/VersionChecker.h"
#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "framework/analytics/DayRetentionEventsAnalyticsService.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Log.h"
#include "framework/storage/ApplicationLifecycle.h"
#include "framework/threading/AsyncSeries.h"
#include "framework/threading/TaskQueue.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountManager.h"
#include "meta/account/OnlineOfflineManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "presentation/scenes/BaseSceneContentLoader.h"

namespace {
const Logger logger("GameInitializer");
}

void GameInitializer::InitFlow(InitalizingState state) {
  logger.Debug("{0} Started", state == InitalizingState::Initializing ? "Initializing" : "Initialized");
  InitState = state;
  InitializeCriticalServices();
}

void GameInitializer::InitializeCriticalServices() {
  // Each service that is added to the context gets its place here.
  AsyncSeries("Initialize Critical Services")
      .Add("AccountManager.Initialize",
           [this](AsyncSeries::Callback done) { _context.AccountManager->Initialize(std::move(done)); })
      .Add("PlaythroughManager.Initialize", [this] { _context.PlaythroughManager->Initialize(); })
      .Add("LiveOpsVariableService", _context.VariableManager.get())
      .Add("RewardablesManager", _context.RewardablesManager.get())
      .Add("StoreManager", _context.StoreManager.get())
      .Add("UniverseAccessor", _context.UniverseAccessor.get())
      .Add("PlayerManager", _context.PlayerManager.get())
      .Add("DayRetentionEventsAnalyticsService", _context.DayRetentionEventsAnalyticsService.get())
      .Add("VersionChecker", _context.VersionChecker.get())
      .Add("PlayerManager.NotifyListenersSomethingAboutThePlayerChanged",
           [this] { _context.PlayerManager->NotifyListenersSomethingAboutThePlayerChanged(); })
      .Run([this] { InitializeNonCriticalServices(); });
}

int64_t GameInitializer::CalculateNonCriticalTimeout() {
  return std::max<int64_t>(1, TimeToPlayTimeoutMilliseconds - ApplicationLifecycle::GetElapsed());
}

void GameInitializer::InitializeNonCriticalServices() {
  const float seconds = static_cast<float>(CalculateNonCriticalTimeout()) / 1000;
  _timeout = TaskQueue::AddDelayedAction([this] { InitTimedOut(); }, seconds);
  if (KQConstants::Debugging::IsUsingPersistantOption(KQConstants::Debugging::DisableNonCriticals)) return;
  AsyncSeries("Initialize Non-Critical Services")
      .Add("BaseSceneContentLoader.DoOnLoadOfScene",
           [](AsyncSeries::Callback done) { BaseSceneContentLoader::DoOnLoadOfScene(std::move(done)); })
      .Add("OnlineOfflineManager.Initialize", [this] { _context.OnlineOfflineManager->Initialize(); })
      .Run([this] { InitCompleted(); });
}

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
