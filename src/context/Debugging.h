/*
 * Holds two kinds of debug option. The plain variables live in memory and are read and changed
 * directly. The stored switches are named by string keys, which are passed to
 * SetIsUsingPersistantOption and IsUsingPersistantOption; a key must also be in
 * Debug_PersistantOptions for its stored value to be loaded at the next start.
 */
#pragma once

#include <string>
#include <vector>

#include "context/KQConstants.h"

/// Debug options. In release builds, all switches stored in the device preferences read as off, except
/// ForceDebugOff.
class KQConstants::Debugging {
 public:
  enum class Debug_PlayOptions { Player = 0, AutoWatch = 1, AutoQuick = 2, End = 3 };
  // This and the next three variables bypass the functions below: each process begins with the
  // values given here, and reading them involves no check for a developer build.
  static inline bool Debug_ForceDisplayHardLevelIndicators = true;
  static inline bool Debug_BigWordsShowWithOneMatch = false;
  static inline bool Debug_ForceLowerResolution = false;
  static inline Debug_PlayOptions Debug_PlayOption = Debug_PlayOptions::Player;

  // Keys of device preferences; 1 means on.
  static constexpr const char* ForceDebugOff = "IsForceDebugOff";
  // The device stores the text of the key, not the name of the constant; here that is IsDev.
  // Changing the text loses the setting saved under the old one.
  static constexpr const char* LeanplumDevOption = "IsDev";
  static constexpr const char* DisableNonCriticals = "IsDisableNonCriticals";
  static constexpr const char* DisableSyncOption = "IsDisableSync";
  static constexpr const char* WillPrintOutAudioKeysInConsole = "WillPrintOutAudioKeysInConsole";
  static constexpr const char* DisableEngineVFX = "DisableEngineVFX";
  static constexpr const char* DisableAudio = "DisableAudioLoading";
  // Read by LocalizationLoader::UseFallback. When it is on, a language other than English gets no
  // fallback.
  static constexpr const char* DisableFallbackLanguage = "DisableFallbackLanguage";
  // When this is on, DeviceInfo::AllowAsyncLoading returns false even outside scene transitions.
  static constexpr const char* DisableAsyncLoading = "DisableAsyncLoading";
  // Makes DeviceInfo::AllowUnloading return false.
  static constexpr const char* DisableUnloading = "DisableUnloading";
  static constexpr const char* EnableFileLogging = "EnableFileLogging";
  static constexpr const char* EnableSlowConnection = "EnableSlowConnection";
  static constexpr const char* EnableGamesparksDebug = "EnableGamesparksDebug";
  static constexpr const char* ForceGamesparksEventsToFail = "ForceGamesparksEventsToFail";
  static constexpr const char* EnableParallelLoading = "EnableParallelLoading";
  static constexpr const char* DisableGamesparks = "DisableGamesparks";
  static constexpr const char* DisableLeanplum = "DisableLeanplum";
  static constexpr const char* DisableDLCManager = "DisableDLCManager";
  static constexpr const char* DisableInstantReplays = "DisableInstantReplays";
  static constexpr const char* DisableClientLogsToGS = "DisableClientLogsToGS";
  static constexpr const char* DisableHelpshift = "DisableHelpshift";
  static constexpr const char* DisableVantor = "DisableVantor";
  static constexpr const char* DisableFacebook = "DisableFacebook";
  static constexpr const char* DisableFriends = "DisableFriends";
  static constexpr const char* DisableStore = "DisableStore";
  static constexpr const char* DisableAchievements = "DisableAchievements";
  static constexpr const char* DisableOnlineOffline = "DisableOnlineOffline";
  static constexpr const char* EnableStorePerformanceFix = "EnableStorePerformanceFix";
  static constexpr const char* DisableBackgroundThread = "DisableBackgroundThread";
  /// Switches listed by the debug tools, in this order.
  static const std::vector<std::string>& Debug_PersistantOptions();

  static bool CanUsePersistantOption();
  static bool IsUsingPersistantOption(const std::string& key);
  /// Returns the stored value, even in release builds.
  static bool Debug_DirectIsUsingPersistantOption(const std::string& key);
  /// Main thread only.
  static void SetIsUsingPersistantOption(const std::string& key, bool isUsing);
};
