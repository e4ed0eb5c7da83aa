#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Signal.h"
#include "framework/localization/ILanguageLoader.h"

/// Finds texts by key in the current language, or else in the fallback language. Main thread only.
class LocalizationManager {
 public:
  /// The most recently created instance.
  static inline LocalizationManager* Instance = nullptr;
  static inline Signal<> LanguageChangedCallbacks;

  LocalizationManager(std::string currentLanguageKey, std::shared_ptr<ILanguageLoader> loader);
  ~LocalizationManager();
  LocalizationManager(const LocalizationManager&) = delete;
  LocalizationManager& operator=(const LocalizationManager&) = delete;

  /// Returns a marker with the key if the text is missing, so that the mistake is visible.
  std::string Localize(const std::string& key, const TextArguments& args = {});
  /// Returns the text in the current language, otherwise in the fallback language.
  std::optional<std::string> FindText(const std::string& key, const TextArguments& args = {}) const;
  /// Returns `otherwise` if the current language has no translation, or if there is no manager.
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

  /// Changes the current language even if it can't be loaded.
  void ChangeCurrentLanguageTo(const std::string& languageKey);
  bool SwitchToLanguageIfAvailable(const std::string& languageKey);
  /// An empty key disables the fallback.
  void SetFallbackLanguageTo(const std::string& languageKey);
  /// Allows another attempt for languages that couldn't be loaded.
  void ClearMissingLanguages() { _missingLanguages.clear(); }
  const std::string& GetCurrentLanguage() const { return _currentLanguageKey; }

 private:
  OrderedMap<std::string, Language> _loadedLanguages;
  std::vector<std::string> _missingLanguages;
  std::string _fallbackLanguageKey;
  std::string _currentLanguageKey;
  std::shared_ptr<ILanguageLoader> _loader;
};
