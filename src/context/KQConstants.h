#pragma once

#include <string>
#include <vector>

#include "context/ServerEnvironment.h"

/// Constants of the game. Check the members marked as deployment settings before a release.
struct KQConstants {
  static constexpr int TargetFrameRate = 60;
  static constexpr const char* SplashSceneName = "SplashScene";
  static constexpr const char* MapSceneName = "2DMapScene";
  static constexpr const char* LevelSceneName = "LevelScene";
  /// Scene name in template packs that stands for all scenes.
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
  /// Web page with the game and its updates: `GAME_PAGE` of the build. Empty if there is none.
  static const char* const AppURL;

  static std::vector<std::string> AllAllowedLevelModes() {
    return {"profile_level_fulfill-orders", "profile_level_collection", "profile_level_unpacking",
            "profile_level_gather",         "profile_level_harvest",    "profile_level_boss"};
  }

  /// Back-end settings for each environment.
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
    /// Deployment setting: password of the content archives.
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

  /// Debug switches: see `context/Debugging.h`.
  class Debugging;
};
