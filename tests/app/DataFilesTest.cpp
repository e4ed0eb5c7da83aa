#include <gmock/gmock.h>

#include <fstream>

#include "debug/DeveloperTools.h"
#include "engine/platform/DeviceInformation.h"
#include "framework/resources/TextResources.h"
#include "validation/ContentValidator.h"

namespace {

EngineOptions Shipped() {
  EngineOptions options;
  options.DataFolder = GAME_SOURCE_FOLDER "/data";
  return options;
}

void ExpectNone(const ContentProblems& problems) {
  for (const std::string& error : problems.Errors) ADD_FAILURE() << error;
  for (const std::string& warning : problems.Warnings) ADD_FAILURE() << warning;
}

}  // namespace

TEST(DataFiles, HaveNoUnknownKeys) {
  ContentValidator validator(Shipped().DataFolder);
  EXPECT_NE(Engine::Current().GetDevice().GetVersion(), "0.0.0") << "the shipped version is not found";
  ExpectNone(validator.CheckContent());
  ExpectNone(validator.CheckShippedFiles(Shipped().DataFolder));
}

TEST(DataFiles, DeveloperFilesHaveNoUnknownKeys) {
  EngineOptions options = Shipped();
  DeveloperTools::AddData(options);
  ContentValidator validator(options, {}, DeveloperTools::Add);
  ExpectNone(validator.CheckShippedFiles(options.ExtraDataFolders.back()));
}

/// A weekend event with typical mistakes of a manually written file.
constexpr const char* Weekend = R"({
  "PromptsById": {"start": {"DefaultPrompt": {"ClassId": "SimpleLiveOpsPrompt",
    "Title": {"Text": {"IsLocalizationKey": true, "DefaultTitle": "EVENT_WEEKEND_TITLE"}},
    "Description": {"Text": {"DefaultTitle": "EVENT_TIME_LEFT"}}}}},
  "Variables": {"Map.Setings": {}},
  "AllowedTriggers": ["level-reply"],
  "Extensions": [
    {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 1, "DurationMinuts": 60}},
    {"DefaultExtension": {"ClassId": "BadgeLiveOpsExtension", "Location": "Top", "BadgeDisplayPromptId": "begin",
      "Image": {"ImageName": "weekend", "IsDownloadedImage": true}}},
    {"DefaultExtension": {"ClassId": "UnlimitedTimeframeLiveOpsExtension", "Item": "booster_pop"}},
    {"DefaultExtension": {"ClassId": "ProductLiveOpsExtension", "OverrideProduct":
      {"UniqueId": "weekend", "CostType": 0, "Rewards": [{"Id": "coins", "Amount": 5}]}}},
    {"DefaultExtension": {"ClassId": "MissionLiveOpsExtension",
      "EventMission": {"ClassId": "Mission", "UniqueID": "EVENT-berry-harvest-5b1e07c4",
        "Objective": {"ClassId": "BreakElementsObjective", "ProgressRequired": 5, "ElementSets": ["element_cell_tile!match_PINK"]}},
      "Tiers": [{"ProgressRequired": 5, "RewardMessagePromptId": "start",
        "Reward": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "coin"}]}}]}}
  ]})";

/// An event with mistakes that only show while it runs.
constexpr const char* Party = R"({
  "AllowSilencing": true,
  "PromptsById": {
    "big_gift": {"DefaultPrompt": {"ClassId": "RewardLiveOpsPrompt"}},
    "blank": {"DefaultPrompt": {"ClassId": "SimpleLiveOpsPrompt"}},
    "film": {"DefaultPrompt": {"ClassId": "SimpleLiveOpsPrompt",
      "Title": {"Text": {"DefaultTitle": "Party!", "Localizations": {"german": "Feier {0}!"}}},
      "Buttons": [{"Action": {"ClassId": "ExternalLinkLiveOpsPromptAction", "Link": "www.party.example"}},
        {"Action": {"ClassId": "V4VCLiveOpsPromptAction"}}]}},
    "offer": {"DefaultPrompt": {"ClassId": "PromoLiveOpsPrompt"}}},
  "Extensions": [
    {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 7, "IsPremiumTimer": false}},
    {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 3, "EndTime": 1924000000}},
    {"DefaultExtension": {"ClassId": "UnlimitedTimeframeLiveOpsExtension", "Item": "coin"}},
    {"DefaultExtension": {"ClassId": "ProductLiveOpsExtension", "IsOneTimePurchase": false,
      "OverrideProduct": {"UniqueId": "party", "CostType": 1, "CostAmount": 10, "Sku": "coins.1"}}},
    {"DefaultExtension": {"ClassId": "MissionLiveOpsExtension",
      "EventMission": {"ClassId": "Mission", "UniqueID": "EVENT-party-1",
        "Objective": {"ClassId": "BreakElementsObjective", "ProgressRequired": 20, "ElementSets": ["strawberry"]}},
      "Tiers": [{"ProgressRequired": 30, "RewardMessagePromptId": "gift",
          "Reward": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "time-limited!booster_tile-pop", "Amount": 1}]}},
        {"ProgressRequired": 10, "RewardMessagePromptId": "blank", "Reward": {"ClassId": "RewardLiveOpsExtension"}}]}}
  ],
  "AllowSilencing": false})";

class Bundle : public testing::Test {
 protected:
  Bundle() { std::filesystem::remove_all(_folder); }
  ~Bundle() override { std::filesystem::remove_all(_folder); }
  void Add(const std::string& path, const std::string& text) {
    std::filesystem::create_directories((_folder / path).parent_path());
    std::ofstream(_folder / path) << text;
  }
  /// Adds a shipped file to the bundle, with one text replaced.
  void Change(const std::string& path, const std::string& from, const std::string& to) {
    std::string text = TextResources::ReadFile(Shipped().DataFolder + "/" + path).value_or("");
    ASSERT_NE(text.find(from), text.npos) << path;
    Add(path, text.replace(text.find(from), from.size(), to));
  }
  ContentProblems Check() { return ContentValidator(Shipped().DataFolder, _folder).CheckContent(); }

  const std::filesystem::path _folder = std::filesystem::temp_directory_path() / "bundle";
};

TEST_F(Bundle, IsToldEachMistakeWithFilePlaceAndReason) {
  Add("LiveOps/Actions/weekend.json", Weekend);
  Add("LiveOps/Actions/party.json", Party);
  Add("LiveOps/Actions/silent.json", "{}");
  Add("LiveOps/Actions/june/picnic.json", "{}");
  Change("LiveOps/Actions/happy-hour.json", R"("Type": 1)", R"("Type": 3, "EndTime": 1577836800000)");
  Add("Localizations/german/german.json", "{}");
  Add("Localizations/English/English.json", R"({"NEW_TEXT": "New {0", "WORLD_FRIEND_LEVEL": "Level {1}"})");
  Add("templates/map/world-1.json", "{}");
  Add("Universes/Levels/Level_02.json", "");
  Add("LiveOps/Actions/gift.json",
      R"({"PromptsById": {"take": {"DefaultPrompt": {"ClassId": "RewardPrompt"}}}})");
  Add("LiveOps/Actions/gift.png", "a picture");
  Add("LiveOps/Actions/beach_gift.json", "{}");
  Change("LiveOps/Defaults/Defaults_Store-Soft-ExtraMoves.json", R"("CostAmount": 50)",
         R"("CostAmount": "50")");
  Change("Universes/Levels/Level_01.json", R"("Moves": 16)", R"("Moves": "21")");
  Change("Universes/World_sunny-pier.json", R"("UniqueIdentifer": "03")", R"("UniqueIdentifer": "missing")");
  const ContentProblems found = Check();
  std::string errors;
  for (const std::string& error : found.Errors) errors += error + "\n";
  const std::string event = "LiveOps/Actions/weekend.json: ", party = "LiveOps/Actions/party.json: ";
  for (const std::string& expected : {
           event + "unknown key \"DurationMinuts\" at /Extensions/0/DefaultExtension",
           event +
               "the event is over at once: it lacks its DurationMinutes at /Extensions/0/DefaultExtension",
           event + "the text \"EVENT_WEEKEND_TITLE\" is missing in German at "
                   "/PromptsById/start/DefaultPrompt/Title/Text",
           event + "the key \"EVENT_TIME_LEFT\" is shown instead of its text",
           event + "unknown key \"Map.Setings\" in Variables",
           event + "unknown trigger \"level-reply\"",
           event + "unknown Location \"Top\" (valid: TopLeft, SubTopLeft, BottomLeft, BottomRight) at "
                   "/Extensions/1/DefaultExtension",
           event + "the badge names the prompt \"begin\", which isn't there",
           event + "there is no downloaded picture \"weekend\"",
           event + "unknown unlimited item \"booster_pop\" (valid: booster_plus-moves, ",
           event + "unknown reward \"coins\" (valid: mystery_bronze, ",
           event + "the reward \"coin\" lacks its Amount",
           event + "the product \"weekend\" costs coins, but lacks its CostAmount",
           event + "unknown element \"element_cell_tile!match_PINK\" (valid: element_cell_tile!match_RED, ",
           event + "the mission needs a MissionProgressLiveOpsPrompt",
           event + "the mission's UniqueID \"EVENT-berry-harvest-5b1e07c4\" is also in "
                   "LiveOps/Actions/berry-harvest.json",
           party + "the key is there twice at /AllowSilencing",
           party +
               "messages can't name a prompt whose id is empty or has an underscore at /PromptsById/big_gift",
           party + "the prompt needs a Title, a Description or an Image at /PromptsById/blank",
           party +
               "the prompt needs a RewardLiveOpsExtension with Rewards for its button at /PromptsById/film",
           party +
               "the prompt needs a ProductLiveOpsExtension whose product has Rewards at /PromptsById/offer",
           party + "unknown language \"german\" (valid: English, German) at "
                   "/PromptsById/film/DefaultPrompt/Title/Text",
           party + "the placeholder in \"Feier {0}!\" isn't replaced here",
           party + "the Link \"www.party.example\" isn't opened",
           party + "unknown Type 7 of a timer",
           party + "a second TimedLiveOpsExtension is ignored at /Extensions/1",
           party + "the EndTime 1924000000 is in seconds",
           party + "missions, badges, unlimited items and Variables need a TimedLiveOpsExtension",
           party + "unknown unlimited item \"coin\"",
           party + "the product \"party\" costs money, but its Sku \"coins.1\" is unknown (valid: ",
           party + "the mission's UniqueID \"EVENT-party-1\" needs the form EVENT-party-<eight",
           party + "unknown element \"strawberry\" (valid: ",
           party + "the tier for 10 comes after the tier for 30",
           party + "the tier for 30 is never reached: the mission ends at 20",
           party + "the tier for 10 has no Rewards",
           party +
               "a tier names the prompt \"gift\", which isn't there (valid: big_gift, blank, film, offer)",
           party + "the reward \"time-limited!booster_tile-pop\" needs the form",
           std::string("LiveOps/Actions/silent.json: the event has no message"),
           std::string(
               "LiveOps/Actions/june/picnic.json: the game only looks for LiveOps/Actions/picnic.json"),
           std::string("Localizations/german/german.json: the game only looks for"),
           std::string("LiveOps/Actions/gift.json: unknown ClassId \"RewardPrompt\""),
           std::string("LiveOps/Actions/gift.json: the event can't start"),
           std::string("LiveOps/Actions/gift.png: the picture can't be shown"),
           std::string("LiveOps/Actions/beach_gift.json: the file's name is the event's id"),
           std::string("Universes/Levels/Level_02.json: the game can't read it"),
           std::string("English.json: a placeholder of the text \"NEW_TEXT\" is invalid"),
           std::string("English.json: the text \"WORLD_FRIEND_LEVEL\" has a placeholder that"),
           std::string("of the game's texts are missing, such as"),
           std::string("templates/map/world-1.json: games don't download"),
           std::string("Defaults_Store-Soft-ExtraMoves.json: a number is expected at /Products/0/CostAmount"),
           std::string("Universes/Levels/Level_01.json: a whole number is expected at /Moves"),
           std::string("there is no Universes/Levels/Level_missing.json"),
       }) {
    EXPECT_NE(errors.find(expected), errors.npos) << expected << "\nis missing in\n" << errors;
  }
  EXPECT_THAT(found.Warnings,
              testing::UnorderedElementsAre(testing::HasSubstr("happy-hour.json: replaces the shipped event"),
                                            testing::HasSubstr("happy-hour.json: the EndTime is in the past"),
                                            testing::HasSubstr("\"Party!\" is shown in English and German"),
                                            testing::HasSubstr("ends when its product is bought")));
}

TEST_F(Bundle, MayAddALevelOnlyWhereTheRoadHasAPlace) {
  for (const char* prefix : {"Level_", "MiniLevel_"}) {
    const std::string folder = "Universes/Levels/";
    Change(folder + prefix + "01.json", R"("UniqueIdentifier": "01")", R"("UniqueIdentifier": "new")");
    std::filesystem::rename(_folder / (folder + prefix + "01.json"),
                            _folder / (folder + prefix + "new.json"));
  }
  Change("Universes/World_sunny-pier.json", R"("UniqueIdentifer": "10"})",
         R"("UniqueIdentifer": "10"}, {"ClassId": "node_level", "UniqueIdentifer": "new"})");
  EXPECT_THAT(Check().Errors, testing::Contains(testing::HasSubstr("places for 11")));
}
