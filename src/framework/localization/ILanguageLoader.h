#pragma once

#include "framework/localization/Language.h"

/// Loads text tables.
class ILanguageLoader {
 public:
  virtual ~ILanguageLoader() = default;
  virtual const std::string& BaseFolderNameForAllLanguages() const = 0;
  /// Returns nothing if there is no such language. Throws if its table is invalid.
  virtual std::optional<TranslationTable> LoadTranslationTable(const std::string& languageKey) = 0;
};

/// Loads one JSON table per language. Downloaded texts replace the shipped ones key by key.
class SingleFileJsonLanguageLoader : public ILanguageLoader {
 public:
  /// Root folder into which `SaveTranslationTable` writes.
  std::string BaseResourcesPath;

  explicit SingleFileJsonLanguageLoader(std::string basePathForAllLanguages, std::string resourcesPath = {});
  const std::string& BaseFolderNameForAllLanguages() const override { return _baseFolder; }
  std::optional<TranslationTable> LoadTranslationTable(const std::string& languageKey) override;

  // Not used in this project.
  static std::string SerializeTranslationTable(const TranslationTable& input, bool printFriendly);
  static OrderedMap<std::string, std::string> SerializeTranslationTableForLanguages(
      const OrderedMap<std::string, TranslationTable>& input, bool printFriendly);
  bool SaveTranslationTable(const std::string& languageKey, const TranslationTable& data,
                            bool printFriendly) const;

 private:
  std::string _baseFolder;
};
