#pragma once

#include <functional>
#include <string>

#include "context/ServerEnvironment.h"

/// What the game wants to know of its device and its build.
class DeviceInfo {
 public:
#ifdef NDEBUG
  static constexpr bool IsDeveloperBuild = false;
#else
  static constexpr bool IsDeveloperBuild = true;
#endif
  /// Asked for when the game is started; a release has none.
  static inline bool AreDeveloperToolsOn = false;
  /// Of the services, as developers chose them before the game was started; -1: nothing is overridden.
  static inline int DebugEnvironment = -1, DebugLeanplumEnvironment = -1;
  static constexpr const char* LocalDevelopmentVersion = "0.00.0.0000";
  static constexpr const char* DebugGameServerKey = "DebugForceGameServerEnv";
  static constexpr const char* DebugLeanplumServerKey = "DebugForceLeanplumServerEnv";

  /// Answered by those who know, once they exist.
  static inline std::function<bool()> IsSceneTransitionRunning;
  static inline std::function<bool()> IsBackEndAvailable;

  static bool ShowDebug() {
    return !IsDebugForcedOff() && ShowDebug_IgnoreForceOff();
  }
  static bool ShowDebug_IgnoreForceOff() {
    return IsDeveloperBuild && AreDeveloperToolsOn;
  }
  static bool IsDebugForcedOff();
  static bool IsDebug() {
    return false;
  }
  static bool IsContinuousIntegration() {
    return true;
  }

  static ServerEnvironment GetServerEnvironment() {
    const int chosen = GetDebugEnvironment();
    return chosen < 0 ? GetEnvironmentFromBuild() : static_cast<ServerEnvironment>(chosen);
  }
  /// As the server is told.
  static const char* GetServerEnvironmentName() {
    constexpr const char* names[] = {"Dev", "Qa", "Stage", "Prod", "Experiments"};
    return names[static_cast<size_t>(GetServerEnvironment())];
  }
  static ServerEnvironment GetEnvironmentFromBuild() {
    return ServerEnvironment::Prod;
  }
  static int GetLeanplumEnvironment() {
    const int chosen = GetDebugLeanplumEnvironment();
    return chosen < 0 ? static_cast<int>(ServerEnvironment::Prod) : chosen;
  }
  static int GetDebugEnvironment() {
    return IsDeveloperBuild ? DebugEnvironment : -1;
  }
  static int GetDebugLeanplumEnvironment() {
    return IsDeveloperBuild ? DebugLeanplumEnvironment : -1;
  }
  /// By the branch of a developer's checkout.
  static ServerEnvironment GetEnvironmentFromBranch();
  static const std::string& GetGitBranch();
  static bool IsOnDLCBranch();
  static bool IsDLCMode(const std::string& type) {
    return IsOnDLCBranch();
  }

  /// Empty while only other threads than the main one have asked.
  static std::string GetVersion();
  static std::string GetMajorOfVersion(const std::string& version);
  static std::string GetMinorOfVersion(const std::string& version);
  static bool SupportsOSVersion(int major, int minor, int patch) {
    return false;
  }

  static std::string GetIDFV();
  /// Phones have them; empty here.
  static std::string GetAndroidAAID() {
    return "";
  }
  static std::string GetAndroidId() {
    return "";
  }

  static bool HasInternet() {
    return IsBackEndAvailable && IsBackEndAvailable();
  }
  /// Templates load at once while a transition covers the screen.
  static bool AllowAsyncLoading();
  static bool AllowUnloading();

  static float GetAspectRatioMultiplier();
  static float GetDefaultScale();
  /// Bounds the resolution, for developers.
  static void NeutralizeResolution();
};
