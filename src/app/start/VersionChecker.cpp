/*
 * Compares the version in the save file with the running one and reports a difference as a new
 * installation or an update, then stores the running version. The callback is invoked in either
 * case, so the start can go on.
 */
#include "app/start/VersionChecker.h"

#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/SafeInvoke.h"
#include "framework/storage/IDataStore.h"

void VersionChecker::AsyncInitialize(std::function<void()> callback) {
  using Events = KQAnalyticsEventOptions;
  using Parameters = KQAnalyticsParameterOptions;
  const std::string none = "0.0.0.0";
  const std::string stored = _store.Get(STORAGE_KEY, none);
  const std::string current = DeviceInfo::GetVersion();
  if (stored != current) {
    AnalyticsEventService::Send(
        stored == none ? Events::AppFreshInstall : Events::AppUpdated,
        {{Parameters::OldVersionNumber, stored}, {Parameters::NewVersionNumber, current}});
    _store.Set(STORAGE_KEY, current);
  }
  Preferences& preferences = Engine::Current().GetPreferences();
  // Checked on its own, so a missing or older copy in the preferences is replaced even when the
  // save file is up to date.
  if (preferences.GetText(STORAGE_KEY) != current) {
    preferences.SetText(STORAGE_KEY, current);
    preferences.Save();
  }
  SafeInvoke(callback);
}
