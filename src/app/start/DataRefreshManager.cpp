/*
 * Reacts to the start, pause, resume and end of the application by sending analytics events, and
 * saves the preferences before the game may go away. Start and resume both lead to the clock
 * check, which compares the device's time with the last one stored. Backward jumps found while the
 * account isn't ready are held in a counter until a later check.
 */
#include "app/start/DataRefreshManager.h"

#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/analytics/AttributesService.h"
#include "framework/analytics/DayRetentionEventsAnalyticsService.h"
#include "framework/values/TimeUtils.h"
#include "meta/account/AccountManager.h"
#include "meta/account/DeviceGameSettings.h"
#include "meta/player/PlayerData.h"
#include "meta/progress/ClientSessionData.h"

using Events = KQAnalyticsEventOptions;
using Parameters = BaseAnalytics::Parameters;

void DataRefreshManager::ApplicationStart() {
  AnalyticsEventService::Send(Events::AppLaunched, {{Parameters::Source, AppLaunchSourceOptions::Normal}});
  CheckForTimeCheats();
}

void DataRefreshManager::ApplicationPause(bool isPaused) {
  if (!isPaused) {
    AnalyticsEventService::Send(Events::AppResumed);
    return OnResume();
  }
  Engine::Current().GetPreferences().Save();
  AttributesService::Update(true);
  AnalyticsEventService::Send(Events::AppPaused);
}

void DataRefreshManager::OnResume() {
  CheckForTimeCheats();
  _context.DayRetentionEventsAnalyticsService->SendDayRetentionEventsWhereApplicable();
}

void DataRefreshManager::ApplicationWillQuit() {
  Engine::Current().GetPreferences().Save();
  AnalyticsEventService::Send(Events::AppClosed);
  AttributesService::Update(true);
}

void DataRefreshManager::CheckForTimeCheats() {
  const int64_t now = TimeUtils::GetTimeNowInMilliseconds();
  // Read before the new time is saved below, or a backward jump could no longer be noticed.
  const int64_t last = _context.DeviceGameSettings->LastClientTimeSeen;
  int64_t& previousSession = ClientSessionData::PreviousSessionClientTime;
  // Zero counts as not set, so once filled the value survives later checks.
  if (previousSession == 0) previousSession = last;
  _context.DeviceGameSettings->SaveLastClientTimeSeen(now);
  if (now < last) {
    // In hours, with two decimals.
    const double difference = static_cast<double>((now - last) / 36000) / 100;
    // A clock set back by 90 minutes gives -5400000 / 36000 = -150, and so the value -1.5.
    AnalyticsEventService::Send(Events::SuspiciousLives, {{Parameters::Value, difference}});
    ++_cheatsToCount;
  }
  const AccountManager& account = *_context.AccountManager;
  // The exchange empties the counter as it's added, so no jump is counted twice.
  if (account.IsInitialized()) {
    account.PlayerData->History.Game.NumberOfSuspiciousLives += std::exchange(_cheatsToCount, 0);
  }
}
