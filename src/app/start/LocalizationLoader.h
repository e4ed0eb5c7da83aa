#pragma once

#include <memory>
#include <string>

class LocalizationManager;

/// Selects the game's language by that of the device. Falls back to English.
class LocalizationLoader {
 public:
  static constexpr const char* DefaultLanguage = "English";
  static constexpr const char* BaseFolder = "Localizations";

  static std::shared_ptr<LocalizationManager> LoadLocalizations();
  /// Switches to the device's current language, which may have changed while the game was in the background.
  static void RefreshLocalizations();
  /// Name of the text table, such as "German".
  static std::string GetLanguage();
  static bool UseFallback();
};
