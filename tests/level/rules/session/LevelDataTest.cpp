/*
 * Checks the data that describes a level: its setup, its profile, the additions chosen for one
 * play, the difficulty curve and the global presets. Most of the tests go through JSON, either
 * reading a short text with Read or writing an object, reading it back and writing it again.
 * Comparing the two texts covers every field that is written, without a comparison operator for
 * each type.
 */
#include <gmock/gmock.h>

#include "framework/core/Json.h"
#include "level/match3/cascade/GeneratorController.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/rules/session/KQSessionProfile.h"

namespace {

using testing::ElementsAre;
using testing::FloatNear;

// Fills a default-constructed object, so a field that the text leaves out keeps its default. The
// tests for the additions and for the required data rely on this.
template <class T>
T Read(const std::string& text) {
  const AnyValue value = ParseJson(text);
  T object;
  JsonReader(value).Visit(static_cast<Describable&>(object));
  return object;
}

TEST(SessionSetup, ThePushIsPartOfTheKind) {
  const KQSessionSetup normal("profile_level_fulfill-orders");
  const KQSessionSetup push("profile_level_fulfill-orders", true);
  // The two setups share their profile name, so the flag alone must tell them apart. It also
  // becomes part of the hash string.
  EXPECT_FALSE(normal == push);
  EXPECT_FALSE(normal == SessionSetup("profile_level_fulfill-orders"));
  EXPECT_EQ(push.MakeHashString(), "profile_level_fulfill-ordersTrue");
  EXPECT_EQ(normal.GetDisplayName(), "Fulfill Orders: Normal");
}

TEST(SessionProfile, OldGeneratorWeightsAreConvertedOnce) {
  KQSessionProfile level;
  auto generator = std::make_shared<GeneratorControllerProfile>();
  // The first entry spells out std::pair so that the type of the list can be deduced; the braces
  // of the others are converted to it.
  for (const auto& [key, weight] : {std::pair("a", 10.0f), {"b", 20.0f}, {"c", 30.0f}}) {
    generator->WeightedOptions[key].Weight = weight;
  }
  // A plain element comes first, so the upgrade has to look past elements that are no generators.
  level.Board->BoardElements = {std::make_shared<BoardElementProfile>(), generator};
  EXPECT_TRUE(level.UpgradeSchemaVersion());
  // The second call must find nothing to do. The weights are read after it, so a repeated
  // conversion would show in them too.
  EXPECT_FALSE(level.UpgradeSchemaVersion());
  std::vector<float> weights;
  for (const auto& [key, option] : generator->WeightedOptions) weights.push_back(option.Weight);
  EXPECT_THAT(weights, ElementsAre(FloatNear(0, 1e-4f), FloatNear(0.3f, 1e-4f), FloatNear(0.6f, 1e-4f)));
}

TEST(SessionProfile, TheFileKeepsEverythingButTheSetup) {
  KQSessionProfile level;
  level.Moves = 17;
  level.StarGoals = {100, 200, 300};
  level.TutorialProfile->InLevelTutorialConcept = "first-rock";
  auto edges = std::make_shared<EdgeRules>();
  edges->FallThroughEdges = {{{1, 1}, {2, 1}}};
  level.Board->Edges = edges;
  const std::string text = WriteJson(level);
  // Searches the whole text, so neither a key nor a value may contain this word.
  EXPECT_EQ(text.find("Setup"), std::string::npos);
  EXPECT_EQ(WriteJson(Read<KQSessionProfile>(text)), text);
}

TEST(LevelAdditions, AreReadAndCopiedWhole) {
  EXPECT_EQ(KQLevelAdditions().ToString(), "additions: _boosters-0");
  KQLevelAdditions additions;
  additions.IncludedPreBoosters = {"b", "a"};
  additions.EnableAi();
  additions.EnableDynamicDifficulty();
  EXPECT_EQ(additions.ToString(), "additions: _ai-ai_average-100_dd-On_boosters-2");
  const std::string text = WriteJson(additions);
  // The points are written in ascending order with their progress as the key.
  EXPECT_NE(text.find(R"("CurvePointMap":{"0":25.0,"0.1":25.0,"0.3":0.0)"), std::string::npos) << text;
  EXPECT_EQ(WriteJson(Read<KQLevelAdditions>(text)), text);
  const auto copy = std::static_pointer_cast<KQLevelAdditions>(additions.Copy());
  // Changes the first point of the copy from 25 to 1. If the copy shared its curve with the
  // original, the text of the original would change as well.
  copy->DynamicDifficulty->Curve.CurvePointMap.AddOrModifyPoint(0, 1);
  EXPECT_EQ(WriteJson(additions), text);
  // Neither the computer player nor the dynamic difficulty is mentioned in this text, so both stay
  // off.
  EXPECT_EQ(Read<KQLevelAdditions>(R"({"IncludedPreBoosters":["x"]})").ToString(), "additions: _boosters-1");
}

TEST(DynamicDifficultyCurve, ValuesLieOnTheLinesBetweenPoints) {
  const DynamicDifficultyLevelCurve usual;
  const DynamicDifficultyLevelCurve single(CurvePointMap{{0.5f, 10.0f}});
  // The cases hold references, so both curves must outlive the array. Progress 0.2 lies midway
  // between the points 0.1 with 25 and 0.3 with 0, which gives 12.5. Progress outside 0 to 1 takes
  // the value at the nearer end of the usual curve. A single point counts on both sides of itself,
  // but progress 0 gives 0 there.
  const struct {
    const DynamicDifficultyLevelCurve& Curve;
    float Progress, Value;
  } cases[] = {{usual, 0.05f, 25}, {usual, 0.2f, 12.5f}, {usual, 0.5f, 0},  {usual, 0.8f, 15},
               {usual, 1, 30},     {usual, -0.2f, 25},   {usual, 1.5f, 30}, {single, 0.2f, 10},
               {single, 0.8f, 10}, {single, 0, 0}};
  for (const auto& one : cases) {
    EXPECT_NEAR(one.Curve.GetCurveValueForProgressFraction(one.Progress), one.Value, 1e-4f) << one.Progress;
  }
  CurvePointMap points = DynamicDifficultyLevelCurve::DefaultCurve();
  // Lies so close to the point at 0.3 that it changes that one and adds none. The number of points
  // therefore stays at 6, and Get finds the new value under 0.3.
  points.AddOrModifyPoint(0.30005f, 5);
  EXPECT_EQ(points.size(), 6u);
  EXPECT_EQ(points.Get(0.3f), 5);
  EXPECT_FALSE(points.RemovePoint(0.4f));
}

// A customer names a preset, and the preset leads back to the element key it was registered for:
// Ada wants "red", which stands for the tile with the variant match_RED. A customer who isn't
// listed has no element set.
TEST(RequiredLevelData, CustomersOrderByPresetAndThemesCountOnce) {
  const auto data = Read<KQRequiredLevelDataProfile>(R"({
    "ElementPresets": {"KeyToPreset": {"element_cell_tile!match_RED": "red"}},
    "CustomerPresets": {"Customers": {"Ada": {"CharacterName": "Fox", "ElementName": "red"}}},
    "ScoreRules": {"ScorePerBossHp": 7},
    "ThemeIds": ["beach", "beach", "snow"]})");
  EXPECT_EQ(data.ScoreRules.ScorePerBossHp, 7);
  EXPECT_EQ(data.ScoreRules.DefaultScoreForMatch, 50);
  ASSERT_TRUE(data.GetElementSetForCustomer("Ada"));
  EXPECT_TRUE(data.GetElementSetForCustomer("Ada")->ContainsOption(
      ElementOption("element_cell_tile", {"match_RED"})));
  EXPECT_FALSE(data.GetElementSetForCustomer("Bo"));
  // The theme "beach" is listed twice but counts once, which leaves eight options with the loop
  // for "snow" at index 4.
  EXPECT_EQ(data.GetAudioOptions().size(), 8u);
  EXPECT_EQ(data.GetAudioOptions()[4], "mus_saga_loop_snow");
}

}  // namespace
