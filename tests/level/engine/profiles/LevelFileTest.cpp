/*
 * Pins down the text forms that level files depend on: the sort order of names, cell positions,
 * element set keys, presets, and input events. Most checks compare exact strings or read a text
 * back, so a change in format shows up here. The tests share no state.
 */
#include <gtest/gtest.h>

#include "framework/values/TextOrder.h"
#include "level/engine/board/PositionText.h"
#include "level/engine/profiles/InputEventProfileParser.h"
#include "level/engine/profiles/LevelProfileParser.h"

using Texts = std::vector<std::string>;

// Case matters only between otherwise equal words, with the small letter first. Signs come before
// digits and digits before letters, with '_' ahead of '!'. Digits are compared one by one, so
// "tile10" precedes "tile2". A plain byte comparison would put "Rock" and "Tile" first.
TEST(TextOrder, SortsAsADictionaryOnEveryMachine) {
  Texts texts = {"tile2", "Tile", "tile", "tile_a", "tile!b", "tilea", "Rock", "tile10", "rock"};
  std::sort(texts.begin(), texts.end(), TextOrder());
  EXPECT_EQ(texts, (Texts{"rock", "Rock", "tile", "Tile", "tile_a", "tile!b", "tile10", "tile2", "tilea"}));
}

// The two readers differ. FromString ignores blanks, reads a bad number as 0, and gives no value
// unless there are two parts. PositionText::Read turns a lone number into the default position but
// throws on a part that is not a number.
TEST(CellPosition, ReadsItsOwnTextAndToleratesBadNumbers) {
  EXPECT_EQ(CellPosition::FromString("3 , -2"), (CellPosition{3, -2}));
  EXPECT_EQ(CellPosition::FromString("x,2"), (CellPosition{0, 2}));
  EXPECT_EQ(CellPosition::FromString("3"), std::nullopt);
  EXPECT_EQ(CellPosition::FromString("1,2,3"), std::nullopt);
  EXPECT_EQ(PositionText::Read(PositionText::Format({4, -7})), (CellPosition{4, -7}));
  EXPECT_EQ(PositionText::Read("4"), CellPosition());
  EXPECT_THROW(PositionText::Read("4,x"), std::invalid_argument);
  EXPECT_EQ((CellPosition{3, 4}).ToString(), "3, 4");
}

TEST(ElementSet, HasOneKeyForOneChoice) {
  const ElementOption tile("element_cell_tile", {"match_red"});
  const ElementOption rock("element_cell_rock", {});
  // Options are sorted when a set is built from them, so rock comes first although tile was passed
  // first. In the key, ';' separates options and '!' precedes a variant.
  EXPECT_EQ(ElementSet({tile, rock}).GetKey(), "element_cell_rock;element_cell_tile!match_red");
  EXPECT_EQ(ElementSet({tile, rock}), ElementSet({rock, tile}));
  // A stored key keeps its order.
  EXPECT_EQ(ElementSet::MakeFromKey("b;a").GetKey(), "b;a");
  // The empty variant between the two signs is dropped.
  EXPECT_EQ(ElementOption::MakeFromKey("element_cell!!a").OptionalVariantIds(), Texts{"a"});
  EXPECT_EQ(ElementSet::MakeFromKey("").Options().size(), 1u);

  const ElementSet tiles = ElementSet::MakeFromKey("element_cell_tile");
  // An option without variants covers the same element with a variant, but not the reverse. A set
  // is contained only if its options are all covered, and nothing in tiles covers the rock.
  EXPECT_TRUE(tiles.ContainsSet(ElementSet({tile})));
  EXPECT_FALSE(ElementSet({tile}).ContainsSet(tiles));
  EXPECT_FALSE(tiles.ContainsSet(ElementSet({tile, rock})));
}

TEST(ElementPresets, KeepNamesAndKeysInStep) {
  const auto file =
      GlobalProfileParser().Import(R"({"ElementPresets":{"KeyToPreset":{"a":"One","b;c":"Two"}}})");
  ASSERT_TRUE(file);
  // A reference into the imported file, so the changes below appear when the file is written
  // again.
  ElementSetProfile& presets = file->ElementPresets;
  EXPECT_EQ(presets.GetNameForKey("b;c"), "Two");
  // Key "a" already belongs to "One". The new name takes the key over and the old name disappears.
  presets.AddPreset("Three", ElementSet::MakeFromKey("a"));
  EXPECT_EQ(presets.GetAllElementPresetNames(), (Texts{"Three", "Two"}));
  // "Three" receives the key of "Two" and gives up its own, so "b;c" is the one entry left. A name
  // has one key, which is also why the import with "One" under two keys fails.
  presets.ReplacePresetWith("Two", "Three");
  EXPECT_EQ(presets.GetSetByName("Three")->GetKey(), "b;c");
  EXPECT_EQ(WriteJson(*file), R"({"ElementPresets":{"KeyToPreset":{"b;c":"Three"}}})");
  EXPECT_FALSE(GlobalProfileParser().Import(R"({"ElementPresets":{"KeyToPreset":{"a":"One","b":"One"}}})"));
}

TEST(InputEvents, AreReadBackAsTheirOwnClass) {
  const auto sent = CellPositionInputEvent::Make(CellPosition{2, 3}, TouchState::Mid, {0.5, -1});
  // Read through a pointer to the base class. The cast below shows that the converter built the
  // derived class.
  const auto read =
      ProfileParser::ImportProfile<InputEvent>(WriteJson(*sent), {InputEventProfileParser().MakeConverter()});
  const auto* touch = As<CellPositionInputEvent>(read.get());
  ASSERT_TRUE(touch);
  EXPECT_TRUE(touch->CompareEquals(*sent));
}
