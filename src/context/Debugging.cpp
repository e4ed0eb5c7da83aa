/*
 * Keeps the debug switches in one cache in front of the device preferences. Setting a switch
 * writes to the preferences and then to the cache, while queries read the cache, which is filled
 * on first use. The normal query checks for a developer build before it looks at the cache; the
 * direct one skips that check.
 */
#include "context/Debugging.h"

#include <mutex>

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/core/OrderedMap.h"

using Debugging = KQConstants::Debugging;

const std::vector<std::string>& Debugging::Debug_PersistantOptions() {
  // Only the keys in this list are loaded from the preferences. A new switch that is left out here
  // could be set, but its stored value would not be read at the next start.
  static const std::vector<std::string> options = {ForceDebugOff,
                                                   LeanplumDevOption,
                                                   DisableNonCriticals,
                                                   DisableSyncOption,
                                                   WillPrintOutAudioKeysInConsole,
                                                   DisableEngineVFX,
                                                   DisableAudio,
                                                   DisableFallbackLanguage,
                                                   DisableAsyncLoading,
                                                   DisableUnloading,
                                                   EnableFileLogging,
                                                   EnableSlowConnection,
                                                   EnableGamesparksDebug,
                                                   ForceGamesparksEventsToFail,
                                                   EnableParallelLoading,
                                                   DisableGamesparks,
                                                   DisableLeanplum,
                                                   DisableDLCManager,
                                                   DisableInstantReplays,
                                                   DisableClientLogsToGS,
                                                   DisableHelpshift,
                                                   DisableVantor,
                                                   DisableFacebook,
                                                   DisableFriends,
                                                   DisableStore,
                                                   DisableAchievements,
                                                   DisableOnlineOffline,
                                                   EnableStorePerformanceFix,
                                                   DisableBackgroundThread};
  return options;
}

namespace {

/// Thread-safe cache of the stored switches.
class Switches {
 public:
  bool Get(const std::string& key) {
    std::lock_guard lock(_lock);
    Load();
    return _values.Get(key) == 1;
  }
  void Set(const std::string& key, int value) {
    std::lock_guard lock(_lock);
    // Loading comes first because Load takes a filled map as already loaded. If this value went in
    // before, the stored values of the other switches would never be read.
    Load();
    _values.Set(key, value);
  }

 private:
  void Load() {
    // Before the engine exists nothing is cached, so a later call tries again. Callers must hold
    // _lock, which this method does not take itself.
    if (!_values.empty() || !Engine::Exists()) return;
    for (const std::string& key : Debugging::Debug_PersistantOptions()) {
      _values.Set(key, Engine::Current().GetPreferences().GetInt(key));
    }
  }
  std::mutex _lock;
  OrderedMap<std::string, int> _values;
} switches;

}  // namespace

bool Debugging::CanUsePersistantOption() {
  return DeviceInfo::IsDeveloperBuild;
}

bool Debugging::IsUsingPersistantOption(const std::string& key) {
  // For example, a stored 1 for DisableAudio counts in a developer build and reads as off in a
  // release, while a stored 1 for ForceDebugOff counts in both.
  return (key == ForceDebugOff || CanUsePersistantOption()) && Debug_DirectIsUsingPersistantOption(key);
}

bool Debugging::Debug_DirectIsUsingPersistantOption(const std::string& key) {
  return switches.Get(key);
}

void Debugging::SetIsUsingPersistantOption(const std::string& key, bool isUsing) {
  // A release build stores 0 whatever is asked, so there a switch can be turned off but not on.
  const int value = isUsing && CanUsePersistantOption() ? 1 : 0;
  Engine::Current().GetPreferences().SetInt(key, value);
  switches.Set(key, value);
}
