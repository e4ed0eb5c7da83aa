#pragma once

#include "framework/localization/Language.h"

/// Where text tables come from.
class ILanguageLoader {
 public:
  virtual ~ILanguageLoader() = default;
  virtual const std::string& BaseFolderNameForAllLanguages() const = 0;
  /// Nothing when there is no such language; throws when its table is broken.
  virtual std::optional<TranslationTable> LoadTranslationTable(const std::string& languageKey) = 0;
};

/// One JSON table a language. Downloaded texts replace the shipped ones key by key.
class SingleFileJsonLanguageLoader : public ILanguageLoader {
 public:
  /// Where `SaveTranslationTable` writes: the folder that holds the shipped texts.
  std::string BaseResourcesPath;

  explicit SingleFileJsonLanguageLoader(std::string basePathForAllLanguages, std::string resourcesPath = {});
  const std::string& BaseFolderNameForAllLanguages() const override { return _baseFolder; }
  std::optional<TranslationTable> LoadTranslationTable(const std::string& languageKey) override;

  // For the translators' tools.
  static std::string SerializeTranslationTable(const TranslationTable& input, bool printFriendly);
  static OrderedMap<std::string, std::string> SerializeTranslationTableForLanguages(
      const OrderedMap<std::string, TranslationTable>& input, bool printFriendly);
  bool SaveTranslationTable(const std::string& languageKey, const TranslationTable& data,
                            bool printFriendly) const;

 private:
  std::string _baseFolder;
};
