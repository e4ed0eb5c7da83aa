/*
 * Builds the text table of one language from up to two JSON files, a built-in one and a downloaded
 * one. Both come from the shared KQProfileLoader under the same key and folder; the built-in table
 * is read first and the downloaded texts are laid over it. If the download can't be parsed, the
 * built-in table is still returned. The methods after LoadTranslationTable go the other way and
 * turn tables into JSON text or a file.
 */
#include "framework/localization/ILanguageLoader.h"

#include <filesystem>

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/resources/KQProfileLoader.h"
#include "framework/resources/TextResources.h"

namespace {

const Logger logger("LocalizationManager");

TranslationTable ReadTable(const std::string& text) {
  const AnyValue value = ParseJson(text);
  TranslationTable table;
  JsonReader(value).Visit(table);
  return table;
}

/// Adds and replaces texts. Ignores empty ones.
void Merge(const TranslationTable& newer, TranslationTable& table) {
  for (const auto& [key, text] : newer) {
    // An empty downloaded text must not blank out a shipped one: with "Yes" shipped and ""
    // downloaded for a key, the table keeps "Yes".
    if (!text.empty()) table.Set(key, text);
  }
}

}  // namespace

SingleFileJsonLanguageLoader::SingleFileJsonLanguageLoader(std::string basePathForAllLanguages,
                                                           std::string resourcesPath)
    : BaseResourcesPath(std::move(resourcesPath)), _baseFolder(std::move(basePathForAllLanguages)) {
  if (_baseFolder.empty())
    throw std::invalid_argument("basePathForAllLanguages string cannot be null or empty.");
}

std::optional<TranslationTable> SingleFileJsonLanguageLoader::LoadTranslationTable(
    const std::string& languageKey) {
  if (languageKey.empty()) throw std::invalid_argument("LanguageFolderName string cannot be null or empty.");
  // Base "Texts" and key "en" give "Texts/en/". The slash at the end lets the log message below
  // append the file name directly.
  const std::string folder = _baseFolder + "/" + languageKey + "/";
  const auto& loader = KQProfileLoader::Shared();
  const auto shipped = loader->GetInBuildFile(languageKey, folder);
  const auto downloaded = loader->LoadDlc(languageKey, folder);
  if (!shipped && !downloaded) return std::nullopt;
  // Read outside the try block, so a JsonError in the shipped table goes straight to the caller.
  TranslationTable table = shipped ? ReadTable(*shipped) : TranslationTable();
  if (!downloaded) return table;
  try {
    // ReadTable finishes before Merge begins, so a parse error leaves the shipped texts in the
    // table unchanged.
    Merge(ReadTable(*downloaded), table);
  } catch (const JsonError& error) {
    logger.Error("{0}{1}.json, as downloaded: {2}", folder, languageKey, error.what());
    // Without a shipped table there is nothing to fall back on, and returning the empty table
    // would make the language look loaded.
    if (!shipped) throw;
  }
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
