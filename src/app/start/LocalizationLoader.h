#pragma once

#include <memory>
#include <string>

class LocalizationManager;

/// Chooses the language of the game's texts by the device's; English where there is no other.
class LocalizationLoader {
 public:
  static constexpr const char* DefaultLanguage = "English";
  static constexpr const char* BaseFolder = "Localizations";

  static std::shared_ptr<LocalizationManager> LoadLocalizations();
  /// Follows the device, whose language may have been changed while the player was away.
  static void RefreshLocalizations();
  /// As the tables are named, such as "German".
  static std::string GetLanguage();
  static bool UseFallback();
};
