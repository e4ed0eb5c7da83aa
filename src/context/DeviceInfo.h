#pragma once

#include <functional>
#include <string>

#include "context/ServerEnvironment.h"

/// Information about the device and the build.
class DeviceInfo {
 public:
#ifdef NDEBUG
  static constexpr bool IsDeveloperBuild = false;
#else
  static constexpr bool IsDeveloperBuild = true;
#endif
  /// Set by --tools or by the key for the debug menu; never in a release.
  static inline bool AreDeveloperToolsOn = false;
  /// Server environments that developers picked before the start; -1: no override.
  static inline int DebugEnvironment = -1, DebugLeanplumEnvironment = -1;
  static constexpr const char* LocalDevelopmentVersion = "0.00.0.0000";
  static constexpr const char* DebugGameServerKey = "DebugForceGameServerEnv";
  static constexpr const char* DebugLeanplumServerKey = "DebugForceLeanplumServerEnv";

  /// Hooks that higher layers install; empty until then.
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
  /// The name that is sent to the server.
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
  /// Derived from the branch of a developer's checkout.
  static ServerEnvironment GetEnvironmentFromBranch();
  static const std::string& GetGitBranch();
  static bool IsOnDLCBranch();
  static bool IsDLCMode(const std::string& type) {
    return IsOnDLCBranch();
  }

  /// Empty until the main thread has called this once.
  static std::string GetVersion();
  static std::string GetMajorOfVersion(const std::string& version);
  static std::string GetMinorOfVersion(const std::string& version);
  static bool SupportsOSVersion(int major, int minor, int patch) {
    return false;
  }

  static std::string GetIDFV();
  /// Only available on phones; empty here.
  static std::string GetAndroidAAID() {
    return "";
  }
  static std::string GetAndroidId() {
    return "";
  }

  static bool HasInternet() {
    return IsBackEndAvailable && IsBackEndAvailable();
  }
  /// Returns false during scene transitions, or if switched off for debugging. Content is then loaded
  /// synchronously.
  static bool AllowAsyncLoading();
  static bool AllowUnloading();

  static float GetAspectRatioMultiplier();
  static float GetDefaultScale();
  /// Limits the resolution, for debugging.
  static void NeutralizeResolution();
};
