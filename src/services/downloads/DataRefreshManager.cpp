/*
 * Reacts to the game's start, pauses and resumes, and looks for new content and live-ops variables
 * after a long absence. A resume checks the clock and, if the last pause began long enough ago,
 * starts `DoDataRefresh`, which shows a transition unless one is already running. Both services
 * are then asked and share one `Refresh`; `Join` goes on when the second has answered. Content is
 * applied at that point only if the map can be reloaded under this transition and the time isn't
 * up. Otherwise it is left for a later call of `ApplyAnyPendingGameDataDownloads`.
 */
#include "services/downloads/DataRefreshManager.h"

#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/platform/Preferences.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/analytics/AttributesService.h"
#include "framework/analytics/DayRetentionEventsAnalyticsService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/threading/Actions.h"
#include "framework/values/TimeUtils.h"
#include "meta/account/AccountManager.h"
#include "meta/account/DeviceGameSettings.h"
#include "meta/player/PlayerData.h"
#include "meta/progress/ClientSessionData.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "services/content/DLCManager.h"

using Events = KQAnalyticsEventOptions;
using Parameters = BaseAnalytics::Parameters;

namespace {
const Logger logger("DataRefreshManager");
}

/// State of a check for updates, which waits for the live-ops service and the download service.
struct DataRefreshManager::Refresh {
  Action Complete;
  bool AllowApplyOfDownloads = false;
  bool IsLiveOpsReady = false, IsContentReady = false;
};

void DataRefreshManager::ApplicationStart() {
  const bool isNoticed = DidLaunchFromNotification && DidLaunchFromNotification();
  AnalyticsEventService::Send(Events::AppLaunched,
                              {{Parameters::Source, isNoticed ? AppLaunchSourceOptions::Notification
                                                              : AppLaunchSourceOptions::Normal}});
  // Stands in for a pause until the first real one. With 0, `HasThePlayerHasBeenAwayLongerThan`
  // would report a long absence.
  _pauseStartTime = TimeUtils::GetTimeNowInMilliseconds();
  CheckForTimeCheats();
  _applicationDidStart = true;
}

void DataRefreshManager::ApplicationPause(bool isPaused) {
  logger.Info("PAUSE: Enter {0}", isPaused ? "Background" : "Foreground");
  if (!isPaused) {
    AnalyticsEventService::Send(Events::AppResumed);
    return OnResume();
  }
  // Taken before the saving and sending below, so that their duration counts as part of the
  // absence.
  _pauseStartTime = TimeUtils::GetTimeNowInMilliseconds();
  Engine::Current().GetPreferences().Save();
  AttributesService::Update(true);
  AnalyticsEventService::Send(Events::AppPaused);
}

void DataRefreshManager::OnResume() {
  logger.Info("Resume");
  SafeInvoke(RefreshTexts);
  // A resume can come before `ApplicationStart`. It then only refreshes the texts, and the start
  // does the clock check itself.
  if (!_applicationDidStart) return;
  CheckForTimeCheats();
  SafeInvoke(RequestNotificationUpdate);
  Services::Need<DayRetentionEventsAnalyticsService>().SendDayRetentionEventsWhereApplicable();
  if (HasThePlayerHasBeenAwayLongerThan(LongAbsence)) DoDataRefresh(true);
}

void DataRefreshManager::ApplicationWillQuit() {
  Engine::Current().GetPreferences().Save();
  AnalyticsEventService::Send(Events::AppClosed);
  AttributesService::Update(true);
}

void DataRefreshManager::CheckForTimeCheats() {
  DeviceGameSettings& settings = Services::Need<DeviceGameSettings>();
  const int64_t now = TimeUtils::GetTimeNowInMilliseconds();
  const int64_t last = settings.LastClientTimeSeen;
  int64_t& previousSession = Services::Need<ClientSessionData>().PreviousSessionClientTime;
  // Must come before the new time is saved. It keeps the last time seen before this session, and
  // later checks leave it alone because it is no longer 0.
  if (previousSession == 0) previousSession = last;
  settings.SaveLastClientTimeSeen(now);
  // A clock set back by 90 minutes gives -5400000 ms. The integer division makes this -150
  // hundredths of an hour, so -1.5 is sent.
  if (now < last) {
    // Hours with two decimals.
    const double difference = static_cast<double>((now - last) / 36000) / 100;
    AnalyticsEventService::Send(Events::SuspiciousLives, {{Parameters::Value, difference}});
    ++_cheatsToCount;
  }
  const AccountManager& account = Services::Need<AccountManager>();
  if (account.IsInitialized()) {
    // Runs even if this check found nothing, to hand over what was counted before the account was
    // ready. The exchange resets the counter, so no clock change is added twice.
    account.PlayerData->History.Game.NumberOfSuspiciousLives += std::exchange(_cheatsToCount, 0);
  }
}

bool DataRefreshManager::HasThePlayerHasBeenAwayLongerThan(int64_t timeframe) const {
  if (_pauseStartTime <= 0) {
    logger.Warn("Has player been away.. pause time :{0}", _pauseStartTime);
    return true;
  }
  // The limit itself counts as longer: with `LongAbsence`, a pause that began exactly 1800000 ms
  // ago returns true.
  const bool isLonger = TimeUtils::GetTimeNowInMilliseconds() >= _pauseStartTime + timeframe;
  logger.Debug("{0} {1} ?", isLonger ? "YES Player Has Been Away for" : "NO Player Has NOT Been Away for",
               timeframe == 12 * 60 * TimeUtils::MILLISECONDS_IN_A_MIN ? "12 hours" : "30 min");
  return isLonger;
}

void DataRefreshManager::DoDataRefresh(bool forceTimeout) {
  logger.Info("Do Short Time Frame Data Refresh");
  // Remembered for `end`, because a transition that someone else started must not be hidden here.
  const bool didShowTransition = !BaseSceneTransitionController::IsTransitioning();
  if (didShowTransition) BaseSceneTransitionController::ShowDefaultTransition(true);
  const bool isOnMap = Engine::Current().GetScenes().Find(KQConstants::MapSceneName);
  if (isOnMap) {
    logger.Debug("On the Map Scene, we can reload the universe files as soon as they are ready.");
    // Called even while another transition is running, because a map that is just opening makes the offer
    // only if it is allowed.
    SafeInvoke(AllowOfferToSendLives);
  }
  SafeInvoke(RefreshFriends);
  const auto end = [this, didShowTransition, isOnMap] {
    // Only ends a transition that was started here.
    if (!didShowTransition) return;
    if (!isOnMap || !RefreshMap) {
      if (!isOnMap) logger.Debug("NOT on the Map Scene, map scene will reload when launched.");
      return BaseSceneTransitionController::HideDefaultTransition();
    }
    logger.Debug("Reloading the Map now");
    // The transition stays up until the map has called back, so the player doesn't see it being
    // rebuilt, and the offer is made before the map is uncovered.
    RefreshMap([this] {
      SafeInvoke(OfferToSendLives);
      BaseSceneTransitionController::HideDefaultTransition();
    });
  };
  // If another transition is running, `end` returns without reloading the map, so new content must
  // not be applied beneath it.
  RefreshGameDataDownloads(isOnMap && didShowTransition, end, forceTimeout);
}

void DataRefreshManager::RefreshGameDataDownloads(bool allowApplyOfDownloads, Action completionActual,
                                                  bool forceTimeout) {
  const auto refresh = std::make_shared<Refresh>();
  refresh->AllowApplyOfDownloads = allowApplyOfDownloads;
  // Holds the state weakly, because the state's own `Complete` may hold this function and the two
  // would keep each other alive. Clearing the flag stops a late answer from changing the content
  // while the player is already back in the game. An application that has already begun isn't
  // stopped.
  const auto onTimeout = [late = std::weak_ptr(refresh), completionActual] {
    logger.Debug("OneShotTimer fired");
    if (const auto refresh = late.lock()) refresh->AllowApplyOfDownloads = false;
    completionActual();
  };
  // Set before either service is asked, since an answer may come at once. Without forceTimeout,
  // completion waits for both services, however long they take.
  refresh->Complete =
      forceTimeout ? Actions::TimeoutWrapper(completionActual, RefreshGameDataDownloadsTimeout, onTimeout)
                   : Actions::RunOnce<>(completionActual);
  const auto join = [this, refresh](bool Refresh::*isReady, const char* source) {
    refresh.get()->*isReady = true;
    logger.Info("OTA | {0} Downloads Have Completed.", source);
    Join(refresh);
  };
  const auto onLiveOps = [join] { join(&Refresh::IsLiveOpsReady, "Leanplum"); };
  // Without the hook, this half counts as ready immediately. `Join` then still waits for the
  // content.
  if (UpdateVariables) {
    UpdateVariables(onLiveOps);
  } else {
    onLiveOps();
  }
  _content.Sync([join] { join(&Refresh::IsContentReady, "Gamesparks"); });
}

void DataRefreshManager::Join(const std::shared_ptr<Refresh>& refresh) {
  // Called once for each answer, in either order. The first call ends here and the second
  // continues.
  if (!refresh->IsLiveOpsReady || !refresh->IsContentReady) return;
  if (refresh->AllowApplyOfDownloads) {
    return ApplyAnyPendingGameDataDownloads([refresh](bool) { refresh->Complete(); }, true);
  }
  logger.Info("OTA | Game Data Downloads Have Completed, But Were NOT Yet Applied.");
  refresh->Complete();
}

bool DataRefreshManager::AreDownloadsReady() const {
  const std::string status = _content.GetPromotionStatus();
  return status == DLCManager::DLCStatusPending || status == DLCManager::DLCStatusSynced;
}

void DataRefreshManager::ApplyAnyPendingGameDataDownloads(std::function<void(bool)> callback,
                                                          bool updateDisplays) {
  if (!_content.IsReadyToPromote()) {
    logger.Debug("OTA | No Pending Downloads to Apply.");
    return callback(false);
  }
  _content.PromoteDLC([callback = std::move(callback), updateDisplays](bool didChange) {
    // Data comes first, so that views which update afterwards read the new content. The callback
    // runs last, and also if nothing has changed.
    if (didChange) DataResponders();
    if (didChange && updateDisplays) UpdateDisplay();
    logger.Info("OTA | Game Data Downloads Have Completed and Been Applied.");
    callback(didChange);
  });
}
