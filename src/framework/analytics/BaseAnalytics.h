#pragma once

#include <string>
#include <vector>

/// Keys of the framework's events and parameters. The routing profile maps them to the names that providers
/// receive.
struct BaseAnalytics {
  struct Events {
    static constexpr const char* AppLaunched = "app-launched";
    static constexpr const char* AppLoaded = "app-loaded";
    static constexpr const char* AppUpdated = "app-updated";
    static constexpr const char* AppClosed = "app-closed";
    static constexpr const char* SceneLoaded = "scene-loaded";
    static std::vector<std::string> Export() {
      return {AppLaunched, AppLoaded, AppUpdated, AppClosed, SceneLoaded};
    }
  };
  struct Parameters {
    /// Its value also becomes the numeric value of the event.
    static constexpr const char* Value = "{value}";
    /// Its value replaces "{0}" in the event's name.
    static constexpr const char* Variable0 = "{0}";
    static constexpr const char* ItemName = "item-name";
    static constexpr const char* ItemGroup = "item-group";
    static constexpr const char* Quantity = "quantity";
    static constexpr const char* EntryPoint = "entry-point";
    static constexpr const char* Source = "source";
    static constexpr const char* PercentComplete = "level_percent-complete";
    static constexpr const char* Data = "data";
    static constexpr const char* ErrorCode = "error-code";
    static std::vector<std::string> Export() {
      return {Value,      Variable0, ItemName,        ItemGroup, Quantity,
              EntryPoint, Source,    PercentComplete, Data,      ErrorCode};
    }
  };
};
