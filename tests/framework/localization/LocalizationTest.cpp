/*
 * Checks how texts are looked up, filled with arguments and exchanged with translators as
 * tab-separated sheets. LocalizationManager asks its loader for the table of a language, looks
 * there first and then in the fallback language, and returns the marked key if neither has the
 * text. Tables serves tables from memory, while the last test loads the shipped ones and compares
 * the two languages.
 */
#include <gtest/gtest.h>

#include "framework/localization/JsonExcelParser.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/localization/LocalizedText.h"
#include "framework/resources/TextResources.h"

namespace {

class Tables : public ILanguageLoader {
 public:
  JsonExcelParser::Tables Languages;
  std::string Broken;
  const std::string& BaseFolderNameForAllLanguages() const override { return _folder; }
  std::optional<TranslationTable> LoadTranslationTable(const std::string& key) override {
    // Acts like a damaged file. The manager has to catch this and treat the language as missing.
    if (key == Broken) throw std::runtime_error("a comma too many");
    const TranslationTable* table = Languages.Find(key);
    return table ? std::optional(*table) : std::nullopt;
  }

 private:
  std::string _folder = "texts";
};

}  // namespace

TEST(Localization, FallsBackAndMarksWhatIsMissing) {
  auto tables = std::make_shared<Tables>();
  tables->Languages = {{"English", {{"hello", "Hello {0}"}, {"bye", "Bye"}, {"empty", ""}}},
                       {"German", {{"hello", "Hallo {0}"}}}};
  LocalizationManager manager("English", tables);
  EXPECT_EQ(manager.Localize("hello", {"Ann"}), "Hello Ann");
  EXPECT_EQ(manager.Localize("hello"), "Hello {0}");
  // T marks a key whose text is empty, while L further down marks a key that isn't found.
  EXPECT_EQ(manager.Localize("empty"), "T$$_empty_$$");
  manager.SetFallbackLanguageTo("English");

  int changes = 0;
  const Subscription listening = LocalizationManager::LanguageChangedCallbacks.Listen([&] { ++changes; });
  EXPECT_TRUE(manager.SwitchToLanguageIfAvailable("German"));
  // German is already the current language, so the listeners aren't called again.
  manager.ChangeCurrentLanguageTo("German");
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(manager.Localize("hello", {"Ann"}), "Hallo Ann");
  EXPECT_EQ(manager.Localize("bye"), "Bye");
  EXPECT_FALSE(manager.SwitchToLanguageIfAvailable("Klingon"));
  // Unlike SwitchToLanguageIfAvailable, this also takes on a language without a table. The
  // listeners are called, and the texts come from the fallback.
  manager.ChangeCurrentLanguageTo("Klingon");
  EXPECT_EQ(changes, 2);
  EXPECT_EQ(manager.Localize("bye"), "Bye");
  EXPECT_EQ(manager.Localize("nothing"), "L$$_nothing_$$");

  LocalizedText text("bye", true);
  EXPECT_EQ(text.GetText(), "Bye");
  text.IsLocalizationKey = false;
  // The text's own translations are chosen by the current language, which is still Klingon
  // although it has no table.
  text.Localizations["Klingon"] = "Qapla'";
  EXPECT_EQ(text.GetText(), "Qapla'");
}

TEST(Localization, ABrokenTableCountsAsMissing) {
  auto tables = std::make_shared<Tables>();
  tables->Languages = {{"English", {{"bye", "Bye"}}}};
  tables->Broken = "German";
  LocalizationManager manager("English", tables);
  EXPECT_FALSE(manager.SwitchToLanguageIfAvailable("German"));
  EXPECT_EQ(manager.Localize("bye"), "Bye");
  // No fallback language was set in this test, so the key comes back marked.
  manager.ChangeCurrentLanguageTo("German");
  EXPECT_EQ(manager.Localize("bye"), "L$$_bye_$$");
}

TEST(Localization, ChoosesPluralForms) {
  struct Case {
    const char* Text;
    AnyValue Argument;
    const char* Expected;
  };
  // With two forms, 1 takes the first and other numbers, 0 included, take the second; with three,
  // the first is for 0. The sign ~ becomes the argument. An argument that is no number doesn't
  // choose a form, so the bar stays in the text. Doubled braces become single ones, and a
  // placeholder without an argument or a closing brace is left as it is.
  const Case cases[] = {
      {"You have {0:one life|~ lives}", 1, "You have one life"},
      {"You have {0:one life|~ lives}", 3, "You have 3 lives"},
      {"You have {0:one life|~ lives}", 0, "You have 0 lives"},
      {"{0:one|many}", 1.0, "one"},
      {"{0:no coins|one coin|~ coins}", 0, "no coins"},
      {"{0:no coins|one coin|~ coins}", 2.5, "2.5 coins"},
      {"{0:~ items|x}", "abc", "abc items|x"},
      {"{0:n0}", 12345, "12345"},
      {"{{0}} {1} {0", 7, "{0} {1} {0"},
  };
  for (const Case& one : cases) {
    const Language language("English", {{"key", one.Text}});
    EXPECT_EQ(language.GetTranslation("key", {one.Argument}), one.Expected);
  }
}

TEST(Localization, TranslatorSheetsKeepEveryText) {
  const JsonExcelParser::Tables tables = {{"English", {{"a", "one\ntwo"}, {"b", "B"}}},
                                          {"German", {{"b", "Bä"}}}};
  const std::string sheet = JsonExcelParser::Serialize(tables);
  // The line break inside a text is written as a backslash and an n, since a real one would end
  // the row. The missing German text leaves an empty cell.
  EXPECT_EQ(sheet, "key\tEnglish\tGerman\na\tone\\ntwo\t\nb\tB\tBä");
  EXPECT_EQ(JsonExcelParser::Serialize(*JsonExcelParser::Parse(sheet)), sheet);
  // A header without a language gives no tables, while a key that occurs twice throws.
  EXPECT_FALSE(JsonExcelParser::Parse("key"));
  EXPECT_THROW(JsonExcelParser::Parse("key\tEnglish\na\t1\na\t2"), std::invalid_argument);
}

TEST(Localization, ShippedTablesLoad) {
  TextResources::SetFolder(GAME_SOURCE_FOLDER "/data");
  SingleFileJsonLanguageLoader loader("Localizations");
  const auto english = loader.LoadTranslationTable("English");
  const auto german = loader.LoadTranslationTable("German");
  ASSERT_TRUE(english && german);
  for (const auto& [key, text] : *german) EXPECT_TRUE(english->Contains(key)) << key;
  for (const auto& [key, text] : *english) {
    ASSERT_TRUE(german->Contains(key)) << key;
    const std::string translated = german->Get(key);
    // Single words may be the same in both languages, as OK is, so a text counts as untranslated
    // only if it has a space. QUILLBAY is exempt.
    const bool isPhrase = text.find(' ') != text.npos && key != "QUILLBAY";
    EXPECT_FALSE(isPhrase && translated == text) << key << " isn't translated";
    // The closing brace is left out so that {0} and a plural such as {0:one|many} both match. An
    // argument has to occur in both languages or in neither.
    for (const char* argument : {"{0", "{1", "{2"})
      EXPECT_EQ(translated.find(argument) == text.npos, text.find(argument) == text.npos) << key;
  }
  EXPECT_FALSE(loader.LoadTranslationTable("Klingon"));

  // The shipped translation has separate forms for singular and plural.
  LocalizationManager manager("German", std::make_shared<SingleFileJsonLanguageLoader>("Localizations"));
  manager.SetFallbackLanguageTo("English");
  EXPECT_EQ(manager.Localize("MOVES", {1}), "Zug");
  EXPECT_EQ(manager.Localize("MOVES", {7}), "Züge");
  EXPECT_EQ(manager.Localize("OKAY_BUTTON"), "OK");
}
