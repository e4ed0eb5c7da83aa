#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Signal.h"
#include "framework/localization/ILanguageLoader.h"

/// Finds the player's texts by key in the current language, else in the fallback one. Owned by the
/// application context; main thread only.
class LocalizationManager {
 public:
  /// The one made last.
  static inline LocalizationManager* Instance = nullptr;
  static inline Signal<> LanguageChangedCallbacks;

  LocalizationManager(std::string currentLanguageKey, std::shared_ptr<ILanguageLoader> loader);
  ~LocalizationManager();
  LocalizationManager(const LocalizationManager&) = delete;
  LocalizationManager& operator=(const LocalizationManager&) = delete;

  /// A missing text shows as a marker with its key, so that it is seen.
  std::string Localize(const std::string& key, const TextArguments& args = {});
  /// Returns `otherwise` if there is no translation, or no manager yet.
  static std::string LocalizeOr(const std::string& otherwise, const std::string& key,
                                const TextArguments& args);
  std::optional<std::string> GetTranslation(const std::string& language, const std::string& key,
                                            const TextArguments& args = {}) const;

  bool EnsureLanguageIsLoaded(const std::string& languageKey, bool showError);
  bool EnsureCurrentLanguageIsLoaded() { return EnsureLanguageIsLoaded(_currentLanguageKey, true); }
  bool LoadLanguage(const std::string& languageKey);
  bool DoesSupportLanguage(const std::string& languageKey) {
    return EnsureLanguageIsLoaded(languageKey, false);
  }

  /// The language becomes the current one even when it can't be loaded.
  void ChangeCurrentLanguageTo(const std::string& languageKey);
  bool SwitchToLanguageIfAvailable(const std::string& languageKey);
  /// Empty for none.
  void SetFallbackLanguageTo(const std::string& languageKey);
  /// Lets languages be tried again that could not be loaded.
  void ClearMissingLanguages() { _missingLanguages.clear(); }
  const std::string& GetCurrentLanguage() const { return _currentLanguageKey; }

 private:
  OrderedMap<std::string, Language> _loadedLanguages;
  std::vector<std::string> _missingLanguages;
  std::string _fallbackLanguageKey;
  std::string _currentLanguageKey;
  std::shared_ptr<ILanguageLoader> _loader;
};
