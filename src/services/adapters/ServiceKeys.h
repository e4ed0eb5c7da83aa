/*
 * Maps a server environment to its display name and to its set of live-ops keys. The environments
 * share three sets of keys, while the other settings are the same for all environments. Everything
 * is constant data, so nothing has to be loaded or initialized first.
 */
#pragma once

#include <string>

#include "context/ServerEnvironment.h"
#include "framework/core/Fields.h"

/// Names of the environments in files and services.
template <>
struct EnumNames<ServerEnvironment> {
  // The order must follow the enum's numeric values, because NameOf uses the value as an index. A
  // new environment needs its name at the matching position; otherwise the lookup returns a wrong
  // name or passes the end of the array.
  static constexpr const char* Names[] = {"Dev", "Qa", "Stage", "Prod", "Experiments"};
};
inline const char* NameOf(ServerEnvironment environment) {
  return EnumNames<ServerEnvironment>::Names[static_cast<int>(environment)];
}

/// Deployment settings: keys and addresses of external services.
struct ServiceKeys {
  struct LiveOps {
    const char* AppId;
    const char* DevelopmentKey;
    const char* ProductionKey;
  };
  static constexpr LiveOps LiveOpsFor(ServerEnvironment environment) {
    switch (environment) {
      case ServerEnvironment::Qa:
      case ServerEnvironment::Experiments:
        return {"app_tests00000000000000000000000000000000000000",
                "dev_tests00000000000000000000000000000000000000",
                "prod_tests00000000000000000000000000000000000000"};
      case ServerEnvironment::Stage:
      case ServerEnvironment::Prod:
        return {"app_release000000000000000000000000000000000000",
                "dev_release000000000000000000000000000000000000",
                "prod_release000000000000000000000000000000000000"};
      // An environment without a case above gets the development set, so a newly added one doesn't
      // use the release app until it is listed.
      default:
        return {"app_development00000000000000000000000000000000",
                "dev_development00000000000000000000000000000000",
                "prod_development00000000000000000000000000000000"};
    }
  }
  static constexpr const char* Analytics = "SCOOPTRAIL0000000000";
  static constexpr const char* SupportKey = "00000000000000000000000000000000";
  static constexpr const char* SupportDomain = "support.example.com";
  static constexpr const char* SupportAppId = "scooptrail_platform_00000000000000000-000000000000000";
  /// Collector for log lines in JSON format.
  static constexpr const char* LogCollector =
      "https://logs.example.com/inputs/00000000-0000-0000-0000-000000000000/tag/http/";
  static constexpr const char* Attribution = "ko-scoop-trail-android-000000000";
};
