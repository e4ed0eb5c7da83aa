/*
 * Puts faulty content into a bundle and compares what ContentValidator says about it with the
 * expected messages. A bundle is a folder that is checked together with the shipped data: Add
 * writes a file into it, Change edits a copy of a shipped file, and Check validates the result.
 * One test uses handwritten events, another applies two tables of small slips, and the rest cover
 * stray files, start messages and added levels. All edits of a test share one bundle, so later
 * ones build on earlier ones, and validation has to come last.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "TestFolder.h"
#include "framework/resources/TextResources.h"
#include "validation/ContentValidator.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;
using testing::UnorderedElementsAre;

namespace {

// The content that bundles are checked against, and the source of the files that Change copies.
// Tests only read here and write to their own folder. GAME_SOURCE_FOLDER has to be a string
// literal, because it is joined with the one after it.
const std::filesystem::path ShippedData = GAME_SOURCE_FOLDER "/data";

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
      "Buttons": [{"Title": {"DefaultTitle": "1"},
          "Action": {"ClassId": "ExternalLinkLiveOpsPromptAction", "Link": "www.party.example"}},
        {"Title": {"DefaultTitle": "2"}, "Action": {"ClassId": "V4VCLiveOpsPromptAction"}}]}},
    "offer": {"DefaultPrompt": {"ClassId": "PromoLiveOpsPrompt"}},
    "trap": {"DefaultPrompt": {"ClassId": "NonCloseableLiveOpsPrompt",
      "Title": {"Text": {"IsLocalizationKey": true, "DefaultTitle": "EVENT_OVER_TITLE"}}}},
    "cinema": {"DefaultPrompt": {"ClassId": "NonCloseableLiveOpsPrompt",
      "Title": {"Text": {"IsLocalizationKey": true, "DefaultTitle": "EVENT_OVER_TITLE"}},
      "Buttons": [{"Title": {"DefaultTitle": "3"}, "Action": {"ClassId": "InterstitialAdLiveOpsPromptAction"}}]}}},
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

/// A mission that can't be completed.
constexpr const char* Voyage = R"({
  "PromptsById": {"gift": {"DefaultPrompt": {"ClassId": "RewardLiveOpsPrompt"}}},
  "Extensions": [
    {"DefaultExtension": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "coin", "Amount": 5}]}},
    {"DefaultExtension": {"ClassId": "MissionLiveOpsExtension",
      "EventMission": {"ClassId": "Mission", "UniqueID": "EVENT-voyage-5b1e07c4",
        "DisplayText": {"Localizations": {"English": "Sail!", "German": "Segle!"}},
        "UnlockRequirements": [{"ClassId": "LevelCompletedPrereq", "LevelId": "main_1_3_1"}],
        "OptionalRewards": {"RewardList": [{"Id": "coin", "Amount": 5}]},
        "Objective": {"ClassId": "CompleteWorldObjective", "WorldId": 1, "ProgressPrereqs": [
          {"ClassId": "FBConnectedPrereq", "Negative": true},
          {"ClassId": "LevelModePrereq", "LevelMode": "harvest"},
          {"ClassId": "IsInLevelPrereq", "LevelIdMin": "main_1_2_1", "LevelIdMax": "main_9_99_1"},
          {"ClassId": "IsInLevelPrereq", "LevelIdMin": "main_1_8_1", "LevelIdMax": "main_2_3_1"}]}},
      "Tiers": [{"ProgressRequired": 40, "RewardMessagePromptId": "gift",
        "Reward": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "coin", "Amount": 5}]}}]}}
  ]})";

// Googletest creates a new fixture object for each test, so each one calls MakeTestFolder for
// itself and doesn't build on the edits of another test.
class Bundle : public testing::Test {
 protected:
  // Creates missing folders on the way and replaces a file that is already there. The stream is a
  // temporary, so the file is closed, and its text written, before the next statement runs.
  void Add(const std::string& path, const std::string& text) {
    std::filesystem::create_directories((_folder / path).parent_path());
    std::ofstream(_folder / path) << text;
  }
  /// Replaces a text everywhere in a file of the bundle, which is copied from the shipped one.
  void Change(const std::string& path, const std::string& from, const std::string& to) {
    // The bundle's own version comes first, so that several changes to one file add up; the
    // shipped file is only the start for the first change. If neither can be read, the text is
    // empty and the next check fails.
    const auto own = TextResources::ReadFile(_folder / path);
    std::string text = own ? *own : TextResources::ReadFile(ShippedData / path).value_or("");
    // Fails when a shipped file no longer contains the text, instead of leaving the file as it was
    // and letting an expected message go missing later. The assertion only leaves Change, so the
    // test itself goes on, and the bundle lacks this edit.
    ASSERT_NE(text.find(from), text.npos) << path << " lacks " << from;
    // The search goes on behind the inserted text, since that may contain the searched one.
    // Turning "Level": 11 into "Level": 110, for example, would never end if each search began at
    // the same place again.
    for (size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size()))
      text.replace(at, from.size(), to);
    Add(path, text);
  }
  // Builds a new validator for each call from the shipped data and the bundle, so Add and Change
  // have to come first.
  ContentProblems Check() { return ContentValidator(ShippedData, _folder).CheckContent(); }

  const std::filesystem::path _folder = MakeTestFolder();
};

}  // namespace

// Collects many mistakes in one bundle and checks two things differently. The errors only have to
// contain each expected text, so further errors don't matter. The warnings have to match their
// list completely, so one more or one less fails the test.
TEST_F(Bundle, IsToldEachMistakeWithFilePlaceAndReason) {
  // One slip can give several messages here. "DurationMinuts" is reported as an unknown key, and
  // also as a missing DurationMinutes, without which the event is over at once. The badge asks for
  // the prompt "begin", but the only one is "start". "coins" isn't a reward, whereas the tier's
  // "coin" is one but has no Amount. The mission has the same UniqueID as the shipped
  // berry-harvest.json, and EVENT_TIME_LEFT isn't marked as a key, so players would read the key
  // itself.
  Add("LiveOps/Actions/weekend.json", Weekend);
  // AllowSilencing stands at both ends of the file with different values, which has to be reported
  // as a duplicate. Of the two timers, the second, at index 1, is ignored, and its EndTime is in
  // seconds where milliseconds are needed. The mission ends at 20: the tier for 30 can't be
  // reached, and the tier for 10 stands behind it although tiers must ascend. The first tier names
  // the prompt "gift", but there is only "big_gift", whose underscore is a mistake of its own.
  Add("LiveOps/Actions/party.json", Party);
  // The tier asks for 40, but progress is counted in stars and the world has only 30. Of the two
  // level ranges, the expected error names the second, from "main_1_8_1" to "main_2_3_1", which
  // contains no level. Negative doesn't turn the Facebook condition around, so that condition
  // can't be met.
  Add("LiveOps/Actions/voyage.json", Voyage);
  Add("LiveOps/Actions/picking.json", R"({"Extensions": [{"DefaultExtension": {
    "ClassId": "MissionLiveOpsExtension", "EventMission": {"ClassId": "Mission", "UniqueID": "EVENT-picking-5b1e07c4",
      "DisplayText": {"Localizations": {"English": "Collect!", "German": "Sammle!"}},
      "Objective": {"ClassId": "CollectAnyRewardObjective", "ProgressRequired": 5, "Rewards": ["booster_tile-pop"],
        "DisallowedSources": ["store_purchase", "IAM_purchase", "in_level"]}}}}]})");
  // Valid JSON, but an event without any message for players.
  Add("LiveOps/Actions/silent.json", "{}");
  Add("LiveOps/Actions/news.json",
      R"({"PromptsById": {"news": {"DefaultPrompt": {"ClassId": "SimpleLiveOpsPrompt",
    "Title": {"Text": {"IsLocalizationKey": true, "DefaultTitle": "EVENT_OVER_TITLE"}}}}}, "Extensions": [
    {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "IsPremiumTimer": false, "Type": 3, "EndTime": 1577836800000}},
    {"DefaultExtension": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "coin", "Amount": 5}]}}]})");
  // Events are only looked for directly in LiveOps/Actions. The message therefore names the path
  // at which the game would look for this one.
  Add("LiveOps/Actions/june/picnic.json", "{}");
  // Changes the timer from a duration to a fixed end. This one edit leads to three of the warnings
  // below: the bundle replaces a shipped event, the EndTime has passed, and the duration that is
  // still in the file is ignored.
  Change("LiveOps/Actions/happy-hour.json", R"("Type": 1)", R"("Type": 3, "EndTime": 1577836800000)");
  // Differs from the name of the shipped language, German, only in its case, and must still be
  // rejected.
  Add("Localizations/german/german.json", "{}");
  Add("Localizations/French/French.json", R"({"WORLD_FRIEND_LEVEL": "Niveau {1}"})");
  // The first text has a placeholder that isn't closed, the second one has the number 1. As the
  // file replaces the shipped one and holds only these two, it also leads to the message about
  // missing texts.
  Add("Localizations/English/English.json", R"({"NEW_TEXT": "New {0", "WORLD_FRIEND_LEVEL": "Level {1}"})");
  Add("templates/map/world-1.json", "{}");
  // An empty file isn't valid JSON, so the level can't be read at all.
  Add("Universes/Levels/Level_02.json", "");
  // The right ClassId would be RewardLiveOpsPrompt. Besides the unknown class, a second message is
  // expected, namely that the event can't start.
  Add("LiveOps/Actions/gift.json",
      R"({"PromptsById": {"take": {"DefaultPrompt": {"ClassId": "RewardPrompt"}}}})");
  // Has the name of a picture but not the content of one, so the check has to look into the file.
  Add("LiveOps/Actions/gift.png", "a picture");
  // Start messages have the form variant_event_prompt, as in "Default_picnic_start". An underscore
  // within the id of an event would break that division.
  Add("LiveOps/Actions/beach_gift.json", "{}");
  // Only the quotes are new here: the number becomes a text, and the message has to give the path
  // to it. The Moves of Level_01 below are the same case, but ask for a whole number.
  Change("LiveOps/Defaults/Defaults_Store-Soft-ExtraMoves.json", R"("CostAmount": 50)",
         R"("CostAmount": "50")");
  Change("Universes/Levels/Level_01.json", R"("Moves": 16)", R"("Moves": "21")");
  // World files spell this key UniqueIdentifer, while level files have UniqueIdentifier, and the
  // searched text has to follow the file. Two messages are expected: that there is no such level,
  // and that the bundle with the changed world lacks it.
  Change("Universes/World_sunny-pier.json", R"("UniqueIdentifer": "03")", R"("UniqueIdentifer": "missing")");
  const ContentProblems found = Check();
  // Joins all errors into one text, since most expectations are only part of a message. The line
  // breaks keep the end of one error apart from the start of the next.
  std::string errors;
  for (const std::string& error : found.Errors) errors += error + "\n";
  // With the file's path in front, an expectation can't be met by the same mistake in another
  // event.
  const std::string event = "LiveOps/Actions/weekend.json: ", party = "LiveOps/Actions/party.json: ",
                    voyage = "LiveOps/Actions/voyage.json: ";
  // The elements of the list need one common type. Those with a prefix are std::string already, so
  // the plain literals are wrapped to match. Many texts stop before a part that depends on the
  // shipped content, such as a list of valid names or a count.
  for (const std::string& expected : {
           event + "unknown key \"DurationMinuts\" at /Extensions/0/DefaultExtension",
           event +
               "the event is over at once: it lacks its DurationMinutes at /Extensions/0/DefaultExtension",
           event + "the text \"EVENT_WEEKEND_TITLE\" is missing in German at "
                   "/PromptsById/start/DefaultPrompt/Title/Text",
           event + "the key \"EVENT_TIME_LEFT\" is shown instead of its text",
           event + "unknown key \"Map.Setings\" (valid: ",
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
           party + "the prompt needs a BuyButton with a PurchaseLiveOpsPromptAction at /PromptsById/offer",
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
           party + "the tier for 10 needs a RewardLiveOpsPrompt instead of \"blank\"",
           party + "a tier names the prompt \"gift\", which isn't there (valid: big_gift, blank, film, "
                   "offer, trap, cinema)",
           party + "the reward \"time-limited!booster_tile-pop\" needs the form",
           voyage + "players never get the Rewards: this needs a button",
           voyage + "the condition is never met: Negative doesn't reverse it",
           voyage +
               "unknown LevelMode \"harvest\" (valid: profile_level_basic, profile_level_fulfill-orders, ",
           voyage + "no level is in the range from \"main_1_8_1\" to \"main_2_3_1\"",
           voyage + "the tier for 40 is never reached: the world has 30 stars",
           std::string("LiveOps/Actions/silent.json: the event has no message"),
           std::string(
               "LiveOps/Actions/june/picnic.json: the game only looks for LiveOps/Actions/picnic.json"),
           std::string("Localizations/german/german.json: the game only looks for"),
           std::string("LiveOps/Actions/gift.json: unknown ClassId \"RewardPrompt\" (valid: Artwork"),
           std::string("LiveOps/Actions/gift.json: the event can't start"),
           std::string("LiveOps/Actions/gift.png: the picture can't be shown"),
           std::string("LiveOps/Actions/beach_gift.json: the file's name is the event's id"),
           std::string("Universes/Levels/Level_02.json: the game can't read it"),
           std::string("English.json: a placeholder of the text \"NEW_TEXT\" is invalid"),
           std::string("English.json: the text \"WORLD_FRIEND_LEVEL\" has a placeholder that"),
           std::string("French.json: the text \"WORLD_FRIEND_LEVEL\" has a placeholder that"),
           std::string("of the game's texts are missing or empty, such as"),
           std::string("templates/map/world-1.json: games don't download"),
           std::string("Defaults_Store-Soft-ExtraMoves.json: a number is expected at /Products/0/CostAmount"),
           std::string("Universes/Levels/Level_01.json: a whole number is expected at /Moves"),
           std::string("there is no Universes/Levels/Level_missing.json"),
           std::string("World_sunny-pier.json: the bundle lacks the new Universes/Levels/Level_missing.json"),
       }) {
    EXPECT_NE(errors.find(expected), errors.npos) << expected << "\nis missing in\n" << errors;
  }
  EXPECT_THAT(errors, Not(HasSubstr("Converter"))) << "a message for programmers";
  // Sixteen warnings in any order, each of which must pair up with a matcher of its own. The two
  // about quitting the game belong to the party's prompts that can't be closed: "trap" has no
  // button at all, and the only button of "cinema" has the action for an ad.
  EXPECT_THAT(found.Warnings, UnorderedElementsAre(HasSubstr("happy-hour.json: replaces the shipped event"),
                                                   HasSubstr("TimedLiveOpsExtension has no effect"),
                                                   HasSubstr("players get the Rewards again"),
                                                   HasSubstr("happy-hour.json: the EndTime is in the past"),
                                                   HasSubstr("happy-hour.json: the duration is ignored"),
                                                   HasSubstr("\"Party!\" is shown in English and German"),
                                                   HasSubstr("levels have element_cell_tile!match_PINK"),
                                                   HasSubstr("players have to quit the game"),
                                                   HasSubstr("players may have to quit the game"),
                                                   HasSubstr("weekend.json: players don't see which mission"),
                                                   HasSubstr("party.json: players don't see which mission"),
                                                   HasSubstr("UnlockRequirements have no effect in events"),
                                                   HasSubstr("OptionalRewards have no effect in events"),
                                                   HasSubstr("ProgressPrereqs have no effect, since"),
                                                   HasSubstr("other places: pre_level, post_level"),
                                                   HasSubstr("ends when its product is bought")));
}

namespace {

/// A changed text in a shipped file, and the start of the expected message, after the file's name.
struct Slip {
  // The tables below fill these by position, and the loops unpack them by position too, so the
  // order has to stay. An empty To deletes the text. An empty Message is met by any message about
  // the file.
  std::string File, From, To, Message;
};

// This and the next two helpers give paths relative to the data folder. The same text can thus
// serve Change as the file to edit and the expectations as the start of a message: Level("02") is
// "Universes/Levels/Level_02.json".
std::string Level(const std::string& id) {
  return "Universes/Levels/Level_" + id + ".json";
}
std::string World(const std::string& id) {
  return "Universes/World_" + id + ".json";
}
std::string Content(const std::string& name) {
  return "LiveOps/Defaults/Defaults_" + name + ".json";
}

// The order matters where entries share a file. The one for sandy-bay looks for "berry-hills" at
// the end of the list, where the entry before it has just moved it. In Level_01, four entries turn
// blue, green, purple and yellow pieces into red ones; only after the last are all pieces alike,
// so only that one has a message. The entry that replaces BadgesByLocation by itself changes
// nothing, but expects a second message for the change before it. A new entry must not remove a
// text that a later one looks for.
const Slip Errors[] = {
    {Level("09"), "frog-red", "wolf-red", "unknown customer \"wolf-red\" (valid: bear-red, "},
    {Level("02"), "\"Moves\": 20", "\"Moves\": 0", "the level needs at least one move at /Moves"},
    {Level("04"), "[11750, 21250,", "[31750, 21250,", "each star needs a higher score than the one before"},
    {Level("11"), "16750, 22750]", "16750]", "the level needs scores above 0 for three stars"},
    {Level("05"), "\"match\": \"RED\"", "\"match\": \"PINK\"",
     "unknown variant of element_cell_tile \"match_PINK\" (valid: match_RED, "},
    {Level("06"), "snow-cone-special", "snow-cone", "unknown tutorial \"snow-cone\" (valid: first-swap, "},
    {Level("07"), "cat-red", "cat-orange",
     "the level can't be won, even with 500 more moves: cat-orange got 0 of "},
    {Level("01"), "\"BLU\"}}, \"Weight\"", "\"RED\"}}, \"Weight\"", ""},
    {Level("01"), "\"GRN\"}}, \"Weight\"", "\"RED\"}}, \"Weight\"", ""},
    {Level("01"), "\"PRP\"}}, \"Weight\"", "\"RED\"}}, \"Weight\"", ""},
    {Level("01"), "\"YLW\"}}, \"Weight\"", "\"RED\"}}, \"Weight\"",
     "the level can't be played: the pieces never stop matching"},
    {Level("boss-1-1"), "captain", "pirate",
     "unknown boss \"pirate\" (valid: captain, king, skier) at /Boss"},
    {Level("boss-1-2"), "element_cell_tile!match_", "element_cell_tile!match_x",
     "unknown element \"element_cell_tile!match_x"},
    {"Presets/RequiredGlobalPresets.json", "\"element_cell_rock\": \"cookie\",", "",
     "the preset of \"element_cell_rock\" is missing: copy the whole file"},
    {"Universes/Universe_main.json", "\"berry-hills\", \"frosty-peak\"", "\"frosty-peak\", \"berry-hills\"",
     "the world berry-hills must stay here, since players' progress is stored by position"},
    {"Universes/Universe_main.json", "\"berry-hills\"]", "\"berry-hills\", \"sandy-bay\"]",
     "the world sandy-bay has no name: the text \"saga_world_name_4\" is missing in German"},
    {"Presets/RequiredGlobalPresets.json", "\"frog\", \"ElementName\": \"orange\"",
     "\"toad\", \"ElementName\": \"orange\"", "unknown character \"toad\" (valid: seller, "},
    {"Localizations/English/English.json", "\"Sunny Pier\"", "\"\"",
     "1 of the game's texts are missing or empty, such as \"saga_world_name_1\""},
    {World("sunny-pier"), R"({"ClassId": "node_level", "UniqueIdentifer": "03"},)", "",
     "10 of 11 levels and gates are left, but players' progress is stored by position"},
    {World("berry-hills"), "node_gate\", \"UniqueIdentifiers\": [\"boss-2-1\", \"boss-2-2\", \"boss-2-3\"]",
     "node_level\", \"UniqueIdentifer\": \"boss-2-1\"", "the last node must be a gate"},
    {World("berry-hills"), "\"hills\"", "\"hill\"", "unknown theme \"hill\" (valid: pier, hills, peak)"},
    {World("frosty-peak"), "\"22\"", "\"21\"", "the level 21 is there twice"},
    {World("frosty-peak"), ", \"boss-3-3\"]", "]",
     "a gate has 3 levels, not 2, or players can't complete it"},
    {World("frosty-peak"), "[\"shop-2-1\", ", "[",
     "a shop has 2 levels, not 1, or players can't complete it"},
    {World("berry-hills"), "\"NumberOfStarsNeededToUnlock\": 12", "\"NumberOfStarsNeededToUnlock\": 120",
     "the shop never opens: it needs 120 stars, but the world has "},
    {Content("Store-IAP-Standard"), "\"coins.9999\"", "\"coins.99\"",
     "the products \"coins-scoop\" and \"coins-truck\" have the same Sku"},
    {Content("Store-Soft-Standard"), "[{\"Id\": \"lives_regeneratable\", \"Amount\": 5}]", "[]",
     "players who buy the product \"default_lives_regeneratable\" get nothing"},
    {Content("Store-Soft-Standard"), "[{\"Id\": \"booster_color-change\"",
     "[{\"Id\": \"booster_color-clear\"",
     "players who buy the product \"default_booster_color-change\" don't get its booster_color-change"},
    {Content("Store-IAP-Custom"), "\"sale_coins-scoop\"", "\"coins-pint\"",
     "the UniqueId \"coins-pint\" at /AvailableProducts/0 is also at /AvailableProducts/1 in "},
    {Content("Store-Soft-Standard"), "\"default_gate_skip\"", "\"gate_skip\"",
     "the game sells the product \"default_gate_skip\", which is missing"},
    {Content("Store-Soft-Standard"), "\"CostAmount\": 40", "\"CostAmount\": 0.5",
     "the product \"default_booster_tile-pop\" costs 0.5 coins"},
    {Content("Store-Soft-ExtraMoves"), "\"OptionalPricingSchemeId\": \"worth-it\"",
     "\"OptionalPricingSchemeId\": \"worthit\"",
     "unknown pricing scheme \"worthit\" (valid: worth-it) at /Products/0"},
    {Content("Store-Soft-ExtraMoves"), "\"AffectedBy\": \"GoalProgress\"", "\"AffectedBy\": \"Progress\"",
     "unknown AffectedBy \"Progress\" (valid: GoalProgress)"},
    {Content("Store-Soft-ExtraMoves"), "\"LowerBound\": 0.5", "\"LowerBound\": 50",
     "some Prices are never used: the lowest LowerBound must come first"},
    {Content("Store-Soft-ExtraMoves"), "\"CostType\": 0,\n      \"CostAmount\": 80",
     "\"CostType\": 1, \"Sku\": \"coins.99\", \"CostAmount\": 80",
     "players can only buy moves for coins: CostType must be 0 at /Products/1"},
    {Level("25"), "\"RequiredSetKey\": \"element_cell_tile!match_BLU\"",
     "\"RequiredSetKey\": \"element_cell_tile!match_BLUE\"",
     "unknown element \"element_cell_tile!match_BLUE\""},
    {Level("boss-2-3"), "\"Health\": 111", "\"Health\": 0", "the boss lacks its Health"},
    {Content("Map-Settings"), "\"MaxLevelId\": \"\"", "\"MaxLevelId\": \"21\"",
     "the map has no level \"21\""},
    {Content("Item-Definitions"), "main_2_8_1", "main_9_8_1", "the map has no level \"main_9_8_1\""},
    {Content("MysteryBoxes-LevelTriggers"), "\"main_1_3\"", "\"main_1_33\"",
     "the map has no place \"main_1_33\""},
    {Content("MysteryBoxes-Custom"), "\"Value\": 3", "\"Value\": -3",
     "the reward \"booster_tile-pop\" lacks its Value"},
    {"LiveOps/Actions/beach-gift.json", "\"Extensions\": [",
     R"("Extensions": [{"DefaultExtension": {"ClassId": "ProductLiveOpsExtension", "OverrideProduct":
       {"UniqueId": "party", "CostType": 1, "Rewards": [{"Id": "mystery_party", "Amount": 1}]}}},)",
     "players pay for a box that they don't get: "},
    {Content("Item-Definitions"), "booster_plus-moves", "plus-moves", "unknown item \"plus-moves\""},
    {Content("Item-Definitions"), "[{\"ClassId\": \"LevelUnlockedPrereq\", \"LevelId\": \"main_2_4_1\"",
     "[{\"ClassId\": \"LevelCompletedPrereq\", \"LevelId\": \"main_2_4_1\"", "the item is never locked"},
    {Content("App-Rating"), "\"Level\": 11", "\"Level\": 110", "the world 2 has no level 110"},
    {Content("Notifications-Local"), "\"DelayInHours\": 24", "\"DelayInHours\": 0",
     "the reminder never appears: it lacks its DelayInHours at /Schedule/0"},
    {Content("Rewards-VideoAds"), "{\"Id\": \"lives_regeneratable\", \"Amount\": 1}", "",
     "players get nothing for a video"},
    {Content("Map-Badges"), "{}", "{\"TopLeft\": [\"Default_picnic_start\", \"Default_sundae-sale_start\"]}",
     "there is no event \"picnic\" with a badge"},
    {Content("Map-Badges"), "BadgesByLocation", "BadgesByLocation",
     "\"Default_sundae-sale_start\" names no prompt of the event (valid: offer)"},
    {Content("MysteryBoxes-LevelTriggers"), "\"main_1_6\": {\"Level\"", "\"main_1_6\": {\"BossLevel\"",
     "players never get the box for \"BossLevel\" here"},
    {Content("MysteryBoxes-Standard"), "\"mystery_silver\": {", "\"mystery_tin\": {",
     "unknown box \"mystery_tin\" (valid: mystery_bronze, "},
    {Content("Missions-Settings"), "mystery_silver", "silver", "unknown box \"silver\" (valid: "},
    {Content("Missions-Data"), "\"ProgressRequired\": 30", "\"ProgressRequired\": 0",
     "the mission \"sprinkle\" can't be offered"},
    {Content("Missions-Data"), "\"ElementSetId\": \"element_cell_powerup_line-clear\"",
     "\"ElementSetId\": \"element_cell_tile\"",
     "unknown powerup \"element_cell_tile\" (valid: element_cell_powerup_"},
    {Content("Deliveries-Data"), "\"WorldId\": 3", "\"WorldId\": 9", "the map has no world 9"},
    {Content("Deliveries-List"), "pier-breakfast", "pier-brunch", "unknown delivery \"pier-brunch\""},
    {Content("Deliveries-Data"), "\"UniqueID\": \"pier-breakfast\"", "\"UniqueID\": \"pier-opening\"",
     "\"pier-breakfast\" has the UniqueID \"pier-opening\""},
    {Content("Deliveries-Data"), "\"CharacterRig\": \"cat\"", "\"CharacterRig\": \"kitten\"",
     "unknown character \"kitten\" (valid: "},
    {Content("Deliveries-Settings"), "10800000", "10800",
     "players would pay 40 coins for 10800 milliseconds"},
    {Content("Deliveries-Data"), "\"bear-red\"", "\"bear\"", "unknown customer \"bear\" (valid: bear-red, "},
    {Content("Tutorial-List"), "\"missicles\": \"missicles\"", "\"missicles\": \"rocket\"",
     "unknown tutorial \"rocket\" (valid: first-swap, "},
    {Content("Tutorial-List"), "\"push-pop\": \"push-pop\"", "\"push-pop\": \"ice\"",
     "the tutorial \"ice\" never appears: its ConceptKey is \"ice\""},
    {Content("Tutorial-Data"), "\"ClaimedBooster\": \"booster_tile-pop\"", "\"ClaimedBooster\": \"tile-pop\"",
     "unknown booster \"tile-pop\" (valid: "},
    {Content("Tutorial-Data"), "\"window_inventory\"", "\"inventory\"",
     "unknown window \"inventory\" (valid: "},
    {Content("Tutorial-Data"), "\"Identifier\": \"first-swap\",",
     "\"Identifier\": \"first-swap\", \"ShouldBlockInteractions\": true,", "players can't make the move"},
    {Content("Store-Front"),
     "\"coins-scoop\", \"coins-pint\", \"coins-cone\", \"coins-bowl\", \"coins-tub\", \"coins-cooler\", "
     "\"coins-truck\"",
     "", "the store has no products at /DisplayProductList"},
    {"LiveOps/Actions/cone-cinema.json", "\"Extensions\": [",
     R"("Variables": {"Store.Front": {"DefaultVariable": {"ClassId": "StoreFrontProfile",
       "DisplayProductList": ["booster_color-clear", "gate_skip"]}}}, "Extensions": [)",
     "players who buy the product \"gate_skip\" in the store get nothing"},
    {Content("Store-IAP-Standard"), "\"DisplayType\": \"Tall\"", "\"DisplayType\": \"Large\"",
     "unknown DisplayType \"Large\" (valid: Tall, PromoBundle)"},
    {Content("Store-Soft-Standard"), "\"Identifier\": \"booster_tile-pop\",", "",
     "the product \"default_booster_tile-pop\" lacks its picture: its Identifier must be "
     "\"booster_tile-pop\""},
    {Content("Store-Visuals"), "OrangeRays", "BlueRays", "unknown background \"CellBackground_BlueRays\""},
    {"LiveOps/Actions/sundae-sale.json", "\"wave\"", "\"dance\"",
     "unknown animation \"dance\" (valid: idle, "},
    {"LiveOps/Actions/sundae-sale.json", "sale_coins-bowl", "gate_skip",
     "the prompt needs a ProductLiveOpsExtension whose product has Rewards for its button"},
    {"LiveOps/Actions/beach-gift.json", "\"Extensions\": [",
     R"("Variables": {"Store.Soft.Custom": {"DefaultVariable": {"ClassId": "StoreProductsProfile",
       "AvailableProducts": [{"UniqueId": "coins-pint", "CostType": 0, "CostAmount": 5,
         "Rewards": [{"Id": "coin", "Amount": 5}]}]}}}, "Extensions": [)",
     "the UniqueId \"coins-pint\" at /Variables/Store.Soft.Custom/DefaultVariable/AvailableProducts/0 is "},
    {"LiveOps/Actions/new-friends.json", "\"Extensions\": [",
     R"("Extensions": [{"DefaultExtension": {"ClassId": "RewardLiveOpsExtension",
       "Rewards": [{"Id": "coin", "Amount": 5}]}},)",
     "players never get the Rewards"},
    {"LiveOps/Actions/beach-gift.json", "\"booster_tile-pop\", \"Amount\": 2",
     "\"mystery_gold\", \"Amount\": 2", "players get \"mystery_gold\" once instead of 2 times"},
    {"LiveOps/Actions/berry-harvest.json", "\"ElementSets\"",
     R"("ProgressPrereqs": [{"ClassId": "NegateablePrerequisite", "Negative": true}], "ElementSets")",
     "the condition is never met, since Negative is true at "},
};

// Content that the game can use, but that is probably a mistake. Many messages compare it with the
// shipped values, such as a price of 8000 coins instead of 80, or quote a number from them. Those
// for Level_10 and Level_19 even depend on how the computer plays: it wins none of 20 plays with 1
// move, and 1 of 20 with 13 moves. A change to the shipped prices, rewards or levels can therefore
// require new numbers here.
const Slip Warnings[] = {
    {"LiveOps/Actions/beach-gift.json", "\"Image\": {\"ImageName\": \"beach-gift\"}", "\"Buttons\": [{}]",
     "the Buttons aren't shown, since players have to collect the rewards"},
    {"LiveOps/Actions/cone-cinema.json", "\"Buttons\"", R"("XButton": {"OptionalPlacement": {}}, "Buttons")",
     "the close button has no text and can't be moved"},
    {"LiveOps/Actions/new-friends.json", "\"PromptsById\": {",
     R"("PromptsById": {"text": {"DefaultPrompt": {"ClassId": "ArtworkLiveOpsPrompt",
       "Description": {"Text": {"DefaultTitle": "1"}}}},)",
     "the text has no background"},
    {"LiveOps/Actions/berry-harvest.json",
     R"("Title": {"IsLocalizationKey": true, "DefaultTitle": "EVENT_BERRY_HARVEST_BUTTON"},)", "",
     "the button is empty: it lacks its Title"},
    {"LiveOps/Actions/new-friends.json", "\"IsLocalizationKey\": true",
     R"("IsLocalizationKey": true, "Localizations": {"German": "Hallo!"})",
     "the Localizations are ignored, since \"EVENT_NEW_FRIENDS_TITLE\" is a key"},
    {"LiveOps/Actions/new-friends.json", "\"Action\"", R"("Title": {"DefaultTitle": "1"}, "Action")",
     "the Title is ignored, since buttons with a FacebookConnectLiveOpsPromptAction "},
    {Level("10"), "\"Moves\": 24", "\"Moves\": 1", "the computer has won none of 20 plays with 1 moves"},
    {Level("19"), "\"Moves\": 22", "\"Moves\": 13", "the computer has won only 1 of 20 plays with 13 moves"},
    {Content("Store-Soft-Standard"), "\"CostAmount\": 80", "\"CostAmount\": 8000",
     "the product \"default_booster_color-clear\" costs 8000 coins instead of 80 in the game"},
    {Content("Store-Soft-Standard"), "\"UniqueId\": \"default_booster_tile-pop\",",
     R"("UniqueId": "default_booster_tile-pop", "OriginalProduct": {"CostType": 0, "CostAmount": 200},)",
     "the product \"default_booster_tile-pop\" costs coins, so the price of its OriginalProduct isn't shown"},
    {Content("Store-IAP-Standard"), "\"IsLocalizationKey\": true, \"DefaultTitle\": \"STORE_BADGE_BEST\"",
     R"("Localizations": {"German": "Neu", "English": "New"})",
     "the product \"coins-truck\" has no badge, since its OptionalBadgeText lacks a DefaultTitle"},
    {Content("Store-Soft-ExtraMoves"), "\"CostAmount\": 120", "\"CostAmount\": 1",
     "the product \"extra_moves_3\" costs 1 coins instead of 50 to 120 in the game"},
    {Content("Rewards-VideoAds"), "\"MaxVideosAvailable\": 5", "\"MaxVideosAvailable\": 0",
     "no videos are offered: MaxVideosAvailable is missing"},
    {Content("OOM-Visuals"), "false", "false, \"OptionalPlayOnText\": {\"DefaultTitle\": \"5!\"}",
     "the texts are only shown if IsSimplifiedUiEnabled is true"},
    {Content("Store-Soft-ExtraMoves"), "{\"Id\": \"booster_color-clear\", \"Amount\": 1}",
     "{\"Id\": \"booster_color-clear\", \"Amount\": 1}, {\"Id\": \"coin\", \"Amount\": 1}",
     "players only see the first of the Rewards at /Products/2"},
    {Content("Store-Soft-ExtraMoves"), "\"Multiplier\": 0.75", "\"Multiplier\": 75",
     "the Multiplier 75 is unusual"},
    {"LiveOps/Actions/berry-harvest.json", "match_RED", "match_ORG",
     "new players make little progress: 0 of the first world's "},
    {"LiveOps/Actions/berry-harvest.json", "\"ClassId\": \"Mission\"",
     R"("ClassId": "CategorizedMission", "RewardOverrideID": "mystery_gold")",
     "the RewardOverrideID has no effect in events"},
    {"LiveOps/Actions/cone-cinema.json", "\"Extensions\": [",
     R"("Extensions": [{"DefaultExtension": {"ClassId": "MissionLiveOpsExtension", "EventMission": {"Objective":
       {"ClassId": "FinishLevelWithMovesObjective", "ProgressRequired": 5, "ReqMovesLeft": 50}}}},)",
     "new players make little progress: 0 of the first world's 12 levels have more than 50 moves"},
    {"LiveOps/Actions/beach-gift.json", "\"Amount\": 60", "\"Amount\": 60000",
     "the reward \"coin\" is huge: 60000 instead of at most "},
    {"LiveOps/Actions/berry-harvest.json", "\"ProgressRequired\": 200", "\"ProgressRequired\": 20000",
     "the task is huge: 20000 instead of at most 200 in the game"},
    {"LiveOps/Actions/berry-harvest.json", "\"ProgressRequired\": 40", "\"ProgressRequired\": 60",
     "the rewards for 60 and 100 overlap on the progress bar"},
    {"LiveOps/Actions/happy-hour.json", "\"PromptsById\"", "\"AllowSilencing\": true, \"PromptsById\"",
     "AllowSilencing has no effect without a mission"},
    {"LiveOps/Actions/happy-hour.json", "\"EmptyLiveOpsPromptAction\"",
     "\"FacebookConnectLiveOpsPromptAction\"", "connected players don't get the event"},
    {"LiveOps/Actions/new-friends.json", "\"FacebookConnectLiveOpsPromptAction\"",
     R"("FacebookConnectLiveOpsPromptAction", "KeepOpenOnClick": true)", "KeepOpenOnClick has no effect"},
    {"LiveOps/Actions/cone-cinema.json", "V4VCLiveOpsPromptAction\"}",
     R"(V4VCLiveOpsPromptAction"}}, {"Action": {"ClassId": "FacebookConnectLiveOpsPromptAction"})",
     "connected players don't get the event"},
    {"LiveOps/Actions/cone-cinema.json", "V4VCLiveOpsPromptAction\"",
     R"(V4VCLiveOpsPromptAction", "OverrideSource": "summer")", "the OverrideSource is ignored"},
    {Content("MysteryBoxes-LevelTriggers"), "\"GateSkip1\": \"mystery_silver\"",
     "\"GateSkip1\": \"mystery_gold\"",
     "players who skip 1 of the bosses expect the box \"mystery_silver\" instead of \"mystery_gold\""},
    {"LiveOps/Actions/happy-hour.json", "\"Image\"",
     R"("XButton": {"Action": {"ClassId": "RateTheAppLiveOpsPromptAction"}}, "Image")",
     "the XButton only closes the message"},
    {"LiveOps/Actions/sundae-sale.json", "\"DefaultPrompt\"",
     R"("Variants": {"B": {"ClassId": "EmptyLiveOpsPrompt"}}, "DefaultPrompt")",
     "the variant \"B\" isn't in the event's Variants"},
    {"LiveOps/Actions/sundae-sale.json", "\"Image\": {\"ImageName\": \"sundae-sale-badge\"},", "",
     "the badge is an empty frame"},
    {Content("Tutorial-Data"), "\"DelayBeforeStart\": 0.5", "\"DelayBeforeStart\": 500",
     "players have to wait: the DelayBeforeStart is 500 seconds"},
    {"LiveOps/Actions/sundae-sale.json", "\"BuyButton\": {", "\"Buttons\": [{}], \"BuyButton\": {",
     "only the BuyButton of an offer is shown"},
    {"LiveOps/Actions/sundae-sale.json", "\"BuyButton\": {",
     "\"BuyButton\": {\"OptionalPlacement\": {\"X\": 9},",
     "the BuyButton shows the price, and ignores its Title and OptionalPlacement"},
    {"LiveOps/Actions/new-friends.json", "\"Extensions\": [",
     R"("Extensions": [{"DefaultExtension": {"ClassId": "ProductLiveOpsExtension",
       "ExternalProductId": "coins-pint", "StoreDisplayPromptId": "connect"}},)",
     "the coin store doesn't show the offer, since "},
    {"LiveOps/Actions/happy-hour.json", "\"Extensions\": [",
     R"("Variables": {"Deliveries.Data": {"DefaultVariable": {"ClassId": "StoryMissionDataProfile",
       "StoryMissionsByUniqueID": {"picnic": {"ClassId": "ChainMission"}}}}}, "Extensions": [)",
     "during the event, Deliveries.List has an unknown delivery "},
    {"LiveOps/Actions/happy-hour.json", "\"Type\": 1", "\"Type\": 0",
     "all ice-cream shops stay closed, since the booster "},
    {Content("Deliveries-Data"), "\"ElementSetId2\": \"element_cell_powerup_line-clear\"",
     "\"ElementSetId2\": \"\"", "all powerups count: the objective lacks an ElementSetId"},
    {Content("Missions-Data"), R"("ServeCustomersObjective", "ProgressRequired": 1)",
     R"("AskOrSendLivesObjective", "ProgressRequired": 1, "AskOrSendType": "AskLives")",
     "all requests and gifts to friends count: unknown AskOrSendType \"AskLives\" (valid: Invite, "
     "AskForLives, SendLives)"},
};

}  // namespace

// Applies both tables to one bundle and validates it once. Mistakes must therefore be found side
// by side: an error in one place may not keep the validator from reporting those in other files,
// or other mistakes in the same file.
TEST_F(Bundle, IsRefusedIfItWouldStopPlayers) {
  // The entries of Warnings come second and meet files that Errors has already edited, such as
  // berry-harvest.json and the store's products. A structured binding has to name all four
  // members, although the message isn't needed yet.
  for (const auto& [file, from, to, message] : Errors) Change(file, from, to);
  for (const auto& [file, from, to, message] : Warnings) Change(file, from, to);
  // Reaches levels through the presets that they share. Level_28 keeps its shipped file, but is
  // expected to fail below because of this line. The presets were already edited by the table, so
  // this change is added to those.
  Change("Presets/RequiredGlobalPresets.json", R"("cat", "ElementName": "green")",
         R"("cat", "ElementName": "milk")");
  // Replaces the whole level by a board of two cells. As a match takes three pieces, no move can
  // succeed, whatever the generators produce. No entry of the tables may edit Level_08, since its
  // change would be lost here.
  Add(Level("08"), R"({"Moves": 9, "StarGoals": [1, 2, 3], "Board": {"Cells": [
    {"Position": {"A": 0, "B": 0}, "ElementExports": [{"ClassId": "element_cell_startup-generator"}]},
    {"Position": {"A": 1, "B": 0}, "ElementExports": [{"ClassId": "element_cell_startup-generator"}]}]}})");
  const ContentProblems found = Check();
  // A message has to start with the file and the expected text; what follows, often a place or a
  // list of valid names, is left open. Contains allows further errors, which are bound to occur
  // when one slip has several consequences.
  for (const auto& [file, from, to, message] : Errors)
    EXPECT_THAT(found.Errors, Contains(StartsWith(file + ": " + message)));
  // Looks only among the warnings, so a slip that is reported as an error instead fails here.
  for (const auto& [file, from, to, message] : Warnings)
    EXPECT_THAT(found.Warnings, Contains(StartsWith(file + ": " + message)));
  // The second one is only changed by the presets.
  for (const char* level : {"08", "28"})
    EXPECT_THAT(found.Errors, Contains(StartsWith(Level(level) + ": the level can't be ")));
  // A second consequence of the entry that turns the last gate of berry-hills into a level:
  // besides the missing gate at the end, the changed kind of the node is reported.
  EXPECT_THAT(found.Errors, Contains(StartsWith(World("berry-hills") + ": a gate was here before")));
}

// Compares both lists completely, unlike the test before. This also proves that the accepted
// changes at the start cause no message at all, neither an error nor a warning.
TEST_F(Bundle, IsToldWhichFilesDoNotBelongThere) {
  // These are accepted: the first price applies to all values below the second one, deliveries of a hidden
  // world wait, and the map shows a free booster.
  Change(Content("Store-Soft-ExtraMoves"), "\"LowerBound\": 0,", "\"LowerBound\": 0.9,");
  // Needs the full id of a place on the map. The table of errors has the opposite case, where the
  // short "21" is refused.
  Change(Content("Map-Settings"), "\"MaxLevelId\": \"\"", "\"MaxLevelId\": \"main_1_8_1\"");
  // Has no prompts, just like silent.json in the first test, but isn't reported, because its
  // unlimited booster can be seen on the map.
  Add("LiveOps/Actions/free-hour.json", R"({"Extensions": [
    {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 1, "DurationMinutes": 60}},
    {"DefaultExtension": {"ClassId": "UnlimitedTimeframeLiveOpsExtension", "Item": "booster_tile-pop"}}]})");
  // The folder's name lacks an "s", so games don't load anything from it. Both files have to be
  // covered by one message, which names the first, counts the other and shows the right path.
  Add("LiveOp/Actions/one.json", "{}");
  Add("LiveOp/Actions/two.json", "{}");
  // Leftovers of the system and of editors. They have to be skipped without a message, or the
  // complete lists below wouldn't match.
  Add("LiveOps/Actions/.DS_Store", "");
  Add("LiveOps/Actions/beach-gift.json~", "");
  using namespace std::string_literals;
  // The start of a PNG file: signature, length and name of the first chunk, then width and height
  // with the highest byte first. 0x1388 is 5000, which is above the limit of 4096, and the height
  // is 1. The suffix `s` is essential, because a plain literal would be cut off at its first zero
  // byte. No picture data follows, so the size has to be taken from the header alone.
  Add("LiveOps/Actions/wide.png", "\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\x13\x88\0\0\0\x01 and the rest"s);
  // A level consists of two files, so both are copied. Otherwise the missing half could cause a
  // message of its own, and the test expects only that no world has this level.
  for (const char* prefix : {"Level_", "MiniLevel_"}) {
    const std::string path = std::string("Universes/Levels/") + prefix;
    Add(path + "lost.json", TextResources::ReadFile(ShippedData / (path + "01.json")).value_or(""));
  }
  const ContentProblems found = Check();
  EXPECT_THAT(found.Warnings, ElementsAre(Level("lost") + ": no world has this level"));
  EXPECT_THAT(
      found.Errors,
      UnorderedElementsAre(
          AllOf(StartsWith("LiveOp/Actions/one.json and 1 more in its folder: games don't download "),
                HasSubstr("LiveOps/Actions/*.json")),
          HasSubstr("wide.png: the picture can't be shown: it has 5000 x 1 pixels, but at most 4096")));
}

// Checks the texts that start an event: variant, event and prompt, joined by underscores, and
// after a semicolon the time at which the event ends. Each text has a single mistake or none.
TEST_F(Bundle, MayBeStartedByAMessage) {
  // A timer of Type 3 ends at a fixed time, but this one has no EndTime, so the end must come from
  // the message. That is why "Default_picnic_start" alone isn't enough.
  Add("LiveOps/Actions/picnic.json", R"({"PromptsById": {"start": {}},
    "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 3}}]})");
  // Built after the event was written and then used for all messages, of which only the file
  // changes.
  const ContentValidator validator(ShippedData, _folder);
  // Pairs of a message and a part of the expected complaint, where nullptr means that the message
  // is accepted. The accepted one stands for the variant Default, the event picnic and its prompt
  // start. The end has to be written with the month first and with hyphens, so the form with dots
  // can't be read. For the shipped beach-gift, an end in the message has no effect and is reported
  // as ignored.
  const std::pair<const char*, const char*> messages[] = {
      {"", "the message is empty"},
      {"Default_pick-nick_start", "unknown event \"pick-nick\" (valid: beach-gift, "},
      {"Default_picnic_begin; 12-24-2090 18:00 Z", "the event has no prompt \"begin\" (valid: start)"},
      {"Default_picnic; 12-24-2090 18:00 Z", "players see no message"},
      {"Other_picnic_start; 12-24-2090 18:00 Z", "unknown variant \"Other\" (valid: Default)"},
      {"Default_picnic_start; 24.12.2090", "the end \"24.12.2090\" can't be read"},
      {"Default_picnic_start", "the event has no end"},
      {"Default_picnic_start; 12-24-2020 18:00 Z", "is in the past"},
      {"Default_picnic_start; 12-24-2090 18:00 Z", nullptr},
      {"Default_beach-gift_gift; 12-24-2090 18:00 Z", "the end is ignored"},
  };
  for (const auto& [text, fault] : messages) {
    // Overwrites the same file in each round, so only the current message is checked.
    Add(".message", text);
    const ContentProblems found = validator.CheckMessage(_folder / ".message");
    // The table doesn't say whether a complaint is an error or a warning, so both lists are
    // joined.
    std::vector<std::string> all = found.Errors;
    all.insert(all.end(), found.Warnings.begin(), found.Warnings.end());
    if (fault) {
      // Allows exactly one complaint. An unknown event, for example, must not also lead to one
      // about the missing end.
      EXPECT_THAT(all, ElementsAre(HasSubstr(fault))) << text;
    } else {
      EXPECT_THAT(all, IsEmpty()) << text;
    }
  }
}

// Adds a level to the first world although all of its places are taken. The level itself is made
// complete, with both files and matching ids, so that its place in the world is the only thing in
// question.
TEST_F(Bundle, MayAddALevelOnlyWhereTheRoadHasAPlace) {
  for (const char* prefix : {"Level_", "MiniLevel_"}) {
    const std::string folder = "Universes/Levels/";
    // The id inside the file has to agree with the new file name, in the level as well as in its
    // mini version.
    Change(folder + prefix + "01.json", R"("UniqueIdentifier": "01")", R"("UniqueIdentifier": "new")");
    // Change writes its copy under the shipped name, so it has to run first. Renaming the copy
    // then leaves the bundle without a Level_01, and the shipped one stays in use.
    std::filesystem::rename(_folder / (folder + prefix + "01.json"),
                            _folder / (folder + prefix + "new.json"));
  }
  // Inserts the new level right behind level 10. The world has 11 levels and gates, so this would
  // be the twelfth, which is why the expected message speaks of places for 11.
  Change("Universes/World_sunny-pier.json", R"("UniqueIdentifer": "10"})",
         R"("UniqueIdentifer": "10"}, {"ClassId": "node_level", "UniqueIdentifer": "new"})");
  EXPECT_THAT(Check().Errors, Contains(HasSubstr("places for 11")));
}
