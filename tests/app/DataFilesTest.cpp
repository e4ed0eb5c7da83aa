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
  Add("Localizations/English/English.json", R"({"NEW_TEXT": "New"})");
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
  const std::string event = "LiveOps/Actions/weekend.json: ";
  for (const std::string& expected : {
           event + "unknown key \"DurationMinuts\" at /Extensions/0/DefaultExtension",
           event +
               "the event is over at once: it lacks its DurationMinutes at /Extensions/0/DefaultExtension",
           event + "the text \"EVENT_WEEKEND_TITLE\" is missing in German at "
                   "/PromptsById/start/DefaultPrompt/Title/Text",
           event + "the key \"EVENT_TIME_LEFT\" is shown instead of its text",
           event + "unknown key \"Map.Setings\" in Variables",
           event + "unknown trigger \"level-reply\"",
           event + "unknown Location \"Top\" of a badge",
           event + "the badge names the prompt \"begin\", which isn't there",
           event + "there is no downloaded picture \"weekend\"",
           event + "unknown reward \"booster_pop\"",
           event + "unknown reward \"coins\"",
           event + "the reward \"coin\" lacks its Amount",
           event + "the product \"weekend\" costs coins, but lacks its CostAmount",
           event + "unknown element \"element_cell_tile!match_PINK\"",
           event + "the mission needs a MissionProgressLiveOpsPrompt",
           event + "the mission's UniqueID \"EVENT-berry-harvest-5b1e07c4\" is also in "
                   "LiveOps/Actions/berry-harvest.json",
           std::string("LiveOps/Actions/gift.json: unknown ClassId \"RewardPrompt\""),
           std::string("LiveOps/Actions/gift.json: the event can't start"),
           std::string("LiveOps/Actions/gift.png: the picture can't be shown"),
           std::string("LiveOps/Actions/beach_gift.json: the file's name is the event's id"),
           std::string("Universes/Levels/Level_02.json: the game can't read it"),
           std::string("Localizations/English/English.json: "),
           std::string("templates/map/world-1.json: games don't download"),
           std::string("Defaults_Store-Soft-ExtraMoves.json: a number is expected at /Products/0/CostAmount"),
           std::string("Universes/Levels/Level_01.json: a whole number is expected at /Moves"),
           std::string("there is no Universes/Levels/Level_missing.json"),
       }) {
    EXPECT_NE(errors.find(expected), errors.npos) << expected << "\nis missing in\n" << errors;
  }
  EXPECT_THAT(found.Warnings, testing::ElementsAre(testing::HasSubstr("ends when its product is bought")));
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
