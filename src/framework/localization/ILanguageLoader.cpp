#include "framework/localization/ILanguageLoader.h"

#include <filesystem>

#include "framework/core/Json.h"
#include "framework/resources/KQProfileLoader.h"
#include "framework/resources/TextResources.h"

SingleFileJsonLanguageLoader::SingleFileJsonLanguageLoader(std::string basePathForAllLanguages,
                                                           std::string resourcesPath)
    : BaseResourcesPath(std::move(resourcesPath)), _baseFolder(std::move(basePathForAllLanguages)) {
  if (_baseFolder.empty())
    throw std::invalid_argument("basePathForAllLanguages string cannot be null or empty.");
}

std::optional<TranslationTable> SingleFileJsonLanguageLoader::LoadTranslationTable(
    const std::string& languageKey) {
  if (languageKey.empty()) throw std::invalid_argument("LanguageFolderName string cannot be null or empty.");
  const auto text = KQProfileLoader::Shared()->Load(languageKey, _baseFolder + "/" + languageKey + "/");
  if (!text) return std::nullopt;
  const AnyValue value = ParseJson(*text);
  TranslationTable table;
  JsonReader(value).Visit(table);
  return table;
}

std::string SingleFileJsonLanguageLoader::SerializeTranslationTable(const TranslationTable& input,
                                                                    bool printFriendly) {
  return WriteJson(input, {.IsIndented = printFriendly});
}

OrderedMap<std::string, std::string> SingleFileJsonLanguageLoader::SerializeTranslationTableForLanguages(
    const OrderedMap<std::string, TranslationTable>& input, bool printFriendly) {
  OrderedMap<std::string, std::string> texts;
  for (const auto& [language, table] : input)
    texts.Set(language, SerializeTranslationTable(table, printFriendly));
  return texts;
}

bool SingleFileJsonLanguageLoader::SaveTranslationTable(const std::string& languageKey,
                                                        const TranslationTable& data,
                                                        bool printFriendly) const {
  const std::string folder = BaseResourcesPath + "/" + _baseFolder + "/" + languageKey;
  std::filesystem::create_directories(folder);
  TextResources::WriteFile(folder + "/" + languageKey + ".json",
                           SerializeTranslationTable(data, printFriendly));
  return true;
}
