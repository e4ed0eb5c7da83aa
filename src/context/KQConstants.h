#pragma once

#include <memory>
#include <string>
#include <vector>

class KQSessionProfile;

/// The environments of the game's back end.
enum class ServerEnvironment { Dev = 0, Qa = 1, Stage = 2, Prod = 3, Experiments = 4 };

/// The fixed values of the game. Those marked as deployment settings are given with a release and empty in a
/// build that talks to no service.
struct KQConstants {
  static constexpr int TargetFrameRate = 60;
  static constexpr const char* SplashSceneName = "SplashScene";
  static constexpr const char* MapSceneName = "2DMapScene";
  static constexpr const char* LevelSceneName = "LevelScene";
  /// Stands for every scene in packs of templates.
  static constexpr const char* GlobalSceneKey = "_global_";
  static constexpr const char* MAIN_UNIVERSE_KEY = "main";
  static constexpr const char* STAGING_UNIVERSE_KEY = "u-8225";
  static constexpr const char* STAGING_WORLD_NAME = "Staging";
  static constexpr const char* SHOP_PATH_KEY = "shop";
  static constexpr float MapMusicDelayTime = 3;
  static constexpr const char* CoinCostPrefix = "x";
  static constexpr const char* DefaultVersion = "0.0.0.0";
  // Deployment settings.
  static constexpr const char* AppBundleId = "games.scooptrail";
  static constexpr const char* AppAppleId = "";
  static constexpr const char* AppURL = "market://details?id=games.scooptrail";

  /// The level that is kept for playing it once more; null when there is none. Shared with the session that
  /// still ends, so nobody changes it.
  static inline std::shared_ptr<const KQSessionProfile> CurrentReplayLevelSessionProfile;
  static void ClearReplayLevelSessionProfile() { CurrentReplayLevelSessionProfile = nullptr; }

  static std::vector<std::string> AllAllowedLevelModes() {
    return {"profile_level_fulfill-orders", "profile_level_collection", "profile_level_unpacking",
            "profile_level_gather",         "profile_level_harvest",    "profile_level_boss"};
  }

  /// How the back end is reached in each environment.
  struct GameSparksConstants {
    struct Env {
      ::ServerEnvironment ServerEnvironment;
      // Deployment settings.
      std::string ApiKey;
      std::string ApiSecret;
      bool PreviewBuild;
      std::string FeedShareUrl;
    };
    /// In the order of `ServerEnvironment`.
    static const std::vector<Env>& Envs();
  };

  struct DlcConstants {
    static constexpr int DlcVersion = 3000;
    static constexpr int MinimumSupportedVersion = 3000;
    static constexpr const char* DeviceDlcFolder = "dlc";
    static constexpr const char* DeviceTempFolder = "temp";
    static constexpr const char* DeviceManifestFile = "manifest.json";
    static constexpr const char* SecureIndicatorFile = "secure";
    /// A deployment setting: the password of the content archives.
    static constexpr const char* ArchiveCode = "";
  };

  // Deployment settings.
  struct FacebookConstants {
    static constexpr const char* AppInviteUrl = "";
    static constexpr const char* AppInviteImageUrl = "";
  };
  struct StoreConstants {
    static constexpr const char* ProductIdentifierPrefix = "";
    static constexpr const char* PublicKey = "";
  };

  /// What developers switch on their devices. Where debug features are off, as in every release, all switches
  /// read as off but for `ForceDebugOff`.
  class Debugging {
   public:
    enum class Debug_PlayOptions { Player = 0, AutoWatch = 1, AutoQuick = 2, End = 3 };
    static inline bool Debug_ForceDisplayHardLevelIndicators = true;
    static inline bool Debug_BigWordsShowWithOneMatch = false;
    static inline bool Debug_ForceLowerResolution = false;
    static inline Debug_PlayOptions Debug_PlayOption = Debug_PlayOptions::Player;

    // Keys of device preferences: 1 is on.
    static constexpr const char* ForceDebugOff = "IsForceDebugOff";
    static constexpr const char* LeanplumDevOption = "IsDev";
    static constexpr const char* DisableNonCriticals = "IsDisableNonCriticals";
    static constexpr const char* DisableSyncOption = "IsDisableSync";
    static constexpr const char* WillPrintOutAudioKeysInConsole = "WillPrintOutAudioKeysInConsole";
    static constexpr const char* DisableEngineVFX = "DisableEngineVFX";
    static constexpr const char* DisableAudio = "DisableAudioLoading";
    static constexpr const char* DisableFallbackLanguage = "DisableFallbackLanguage";
    static constexpr const char* DisableAsyncLoading = "DisableAsyncLoading";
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
    /// The switches that the debug tools list, in this order.
    static const std::vector<std::string>& Debug_PersistantOptions();

    static bool CanUsePersistantOption();
    static bool IsUsingPersistantOption(const std::string& key);
    /// What is stored, also where debug features are off.
    static bool Debug_DirectIsUsingPersistantOption(const std::string& key);
    /// Main thread.
    static void SetIsUsingPersistantOption(const std::string& key, bool isUsing);
  };
};
