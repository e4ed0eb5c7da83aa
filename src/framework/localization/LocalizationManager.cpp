/*
 * Keeps the tables of the loaded languages and answers lookups from them. Localize loads the
 * current language when it is first needed, while FindText, GetTranslation and LocalizeOr search
 * just what is already loaded. LoadLanguage notes failures in _missingLanguages, and a language
 * listed there isn't tried again until ClearMissingLanguages is called. A change of language loads
 * the new table and then informs the listeners.
 */
#include "framework/localization/LocalizationManager.h"

#include <algorithm>

#include "framework/core/Log.h"

namespace {
const Logger logger("LocalizationManager");
}

LocalizationManager::LocalizationManager(std::string currentLanguageKey,
                                         std::shared_ptr<ILanguageLoader> loader)
    : _currentLanguageKey(std::move(currentLanguageKey)), _loader(std::move(loader)) {
  if (_currentLanguageKey.empty())
    throw std::invalid_argument("Current Language string cannot be null or empty.");
  if (!_loader) throw std::invalid_argument("ILanguageLoader cannot be null.");
  // Set last, so a constructor that throws doesn't leave a pointer to an unfinished manager.
  Instance = this;
}

LocalizationManager::~LocalizationManager() {
  // A newer manager may have taken over the pointer, and the end of an older one must not clear
  // it.
  if (Instance == this) Instance = nullptr;
}

std::string LocalizationManager::Localize(const std::string& key, const TextArguments& args) {
  const bool isLoaded = EnsureCurrentLanguageIsLoaded();
  if (auto text = FindText(key, args)) return *std::move(text);
  // The marker tells the cause. For the key "ok", "T$$_ok_$$" means that the current language is
  // loaded but no text was found, and "L$$_ok_$$" that the language itself couldn't be loaded.
  return (isLoaded ? "T$$_" : "L$$_") + key + "_$$";
}

std::optional<std::string> LocalizationManager::FindText(const std::string& key,
                                                         const TextArguments& args) const {
  std::optional<std::string> text = GetTranslation(_currentLanguageKey, key, args);
  // Nothing is loaded here; SetFallbackLanguageTo has already tried to load the fallback language.
  if (!text && !_fallbackLanguageKey.empty()) text = GetTranslation(_fallbackLanguageKey, key, args);
  return text;
}

std::string LocalizationManager::LocalizeOr(const std::string& otherwise, const std::string& key,
                                            const TextArguments& args) {
  if (!Instance) return otherwise;
  // The fallback language isn't asked: the caller's own text takes precedence over one in another
  // language.
  return Instance->GetTranslation(Instance->_currentLanguageKey, key, args).value_or(otherwise);
}

std::optional<std::string> LocalizationManager::GetTranslation(const std::string& language,
                                                               const std::string& key,
                                                               const TextArguments& args) const {
  const Language* loaded = _loadedLanguages.Find(language);
  std::optional<std::string> text = loaded ? loaded->GetTranslation(key, args) : std::nullopt;
  // An empty text counts as missing, so that the search continues with the fallback language.
  if (text && text->empty()) text.reset();
  return text;
}

bool LocalizationManager::EnsureLanguageIsLoaded(const std::string& languageKey, bool showError) {
  if (_loadedLanguages.Contains(languageKey)) return true;
  // Known failures return before the log message. Localize comes here for every text and would
  // otherwise repeat the error each time.
  if (std::find(_missingLanguages.begin(), _missingLanguages.end(), languageKey) != _missingLanguages.end()) {
    return false;
  }
  const bool isLoaded = LoadLanguage(languageKey);
  if (!isLoaded && showError) logger.Error("LOCALIZATION MANAGER Could Not Load: {}", languageKey);
  return isLoaded;
}

bool LocalizationManager::LoadLanguage(const std::string& languageKey) {
  if (std::find(_missingLanguages.begin(), _missingLanguages.end(), languageKey) != _missingLanguages.end()) {
    return false;
  }
  std::optional<TranslationTable> table;
  try {
    table = _loader->LoadTranslationTable(languageKey);
  } catch (const std::exception& error) {
    logger.Warn("the texts in {} can't be read: {}", languageKey, error.what());
  }
  // Also the case after an exception: an unreadable table is treated like an absent one.
  if (!table) {
    _missingLanguages.push_back(languageKey);
    return false;
  }
  // A direct call of LoadLanguage doesn't check for a loaded table, so it reads the language again
  // and replaces its texts.
  _loadedLanguages.Set(languageKey, Language(languageKey, std::move(*table)));
  return true;
}

void LocalizationManager::ChangeCurrentLanguageTo(const std::string& languageKey) {
  if (languageKey.empty()) throw std::invalid_argument("Language Key string cannot be null or empty.");
  if (languageKey == _currentLanguageKey && _loadedLanguages.Contains(languageKey)) return;
  _currentLanguageKey = languageKey;
  // Must precede the callbacks, so that listeners which ask for texts find the new table.
  EnsureCurrentLanguageIsLoaded();
  LanguageChangedCallbacks();
}

bool LocalizationManager::SwitchToLanguageIfAvailable(const std::string& languageKey) {
  // Checked before anything changes: on failure the current language stays and no listener is
  // called.
  if (!EnsureLanguageIsLoaded(languageKey, false)) return false;
  ChangeCurrentLanguageTo(languageKey);
  return true;
}

void LocalizationManager::SetFallbackLanguageTo(const std::string& languageKey) {
  _fallbackLanguageKey = languageKey;
  if (!languageKey.empty()) EnsureLanguageIsLoaded(languageKey, true);
}
