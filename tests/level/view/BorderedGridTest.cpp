/*
 * Checks which border pieces a cell gets from the shape of the board around it, and which picture
 * an element gets from a list of presets. In both tests the meshes and sprites are empty objects
 * that are told apart by their addresses, so no shipped data is needed. The border test turns the
 * addresses back into names and compares these, including their order.
 */
#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "level/TextBoard.h"
#include "level/view/board/BorderedGrid.h"
#include "level/view/content/CellElementContent.h"

namespace {

using Names = std::vector<std::string>;

/// Names of the meshes drawn for a cell.
Names PiecesOf(const TextBoard& text, CellPosition cell, const EdgeRules* edges = nullptr) {
  SquareBorderedGridCreationSetup setup;
  // With null no border is hidden, even where pieces fall through.
  setup.HideBordersOnFallThrough = edges;
  std::map<const Mesh*, std::string> names;
  for (const char* name :
       {"Cell_MiddlechunkA", "Cell_MiddlechunkB", "Cell_Border_Left", "Cell_Border_Bottom",
        "Cell_Border_Right", "Cell_Border_Top", "Cell_Border_TopLeft_Corner", "Cell_Border_BottomLeft_Corner",
        "Cell_Border_BottomRight_Corner", "Cell_Border_TopRight_Corner", "Cell_Border_TopLeft_Funnel",
        "Cell_Border_LeftTop_Funnel", "Cell_Border_LeftBottom_Funnel", "Cell_Border_BottomLeft_Funnel",
        "Cell_Border_RightBottom_Funnel", "Cell_Border_BottomRight_Funnel", "Cell_Border_TopRight_Funnel",
        "Cell_Border_RightTop_Funnel"}) {
    auto mesh = std::make_shared<Mesh>();
    names[mesh.get()] = name;
    setup.BorderOptions.Set(name, {mesh, {}});
  }
  BorderedGridCreationSetup::Board board{text.Board.Layout(), {}, edges};
  // A position that is missing from this set counts as outside the board and calls for a border.
  for (const Cell* existing : text.Board.Layout().GetAllCells())
    board.Existing.insert(existing->GetPosition());
  Names found;
  for (int layer = 0; layer < setup.GetNumberOfLayers(); ++layer) {
    for (const auto& piece : setup.GetMeshesForCell(cell, board, layer))
      found.push_back(names[piece.Mesh.get()]);
  }
  // Drops everything up to the first underscore, so "Cell_Border_Left" becomes "Border_Left". A
  // mesh that isn't in the map has an empty name, which stays empty because npos + 1 is 0.
  for (std::string& name : found) name = name.substr(name.find('_') + 1);
  return found;
}

}  // namespace

TEST(BorderedGrid, TheBorderFollowsTheOutline) {
  // A lone cell has the outline on all sides, so it gets every side and every corner.
  EXPECT_EQ(PiecesOf(TextBoard({"."}), {0, 0}),
            (Names{"Border_TopLeft_Corner", "Border_BottomLeft_Corner", "Border_BottomRight_Corner",
                   "Border_TopRight_Corner", "Border_Left", "Border_Bottom", "Border_Right", "Border_Top",
                   "MiddlechunkA"}));
  // With all eight neighbours present only the middle is left. The middles alternate: (0, 0) and
  // (1, 1) have A, while (0, 1) below has B.
  EXPECT_EQ(PiecesOf(TextBoard({"...", "...", "..."}), {1, 1}), Names{"MiddlechunkA"});
  // Only the upper left neighbour exists.
  EXPECT_EQ(PiecesOf(TextBoard({". ", " ."}), {0, 1}),
            (Names{"Border_BottomLeft_Corner", "Border_BottomRight_Corner", "Border_TopRight_Corner",
                   "Border_Left", "Border_Bottom", "Border_Right", "Border_Top", "MiddlechunkB",
                   "Border_TopLeft_Funnel", "Border_LeftTop_Funnel"}));
  // Pieces fall through the gap above.
  EdgeRules edges;
  // The edge leads from the gap in row 1 down to the cell in row 0.
  edges.FallThroughEdges = {{{1, 0}, {0, 0}}};
  EXPECT_THAT(PiecesOf(TextBoard({" ", "."}), {0, 0}), testing::Contains("Border_Top"));
  EXPECT_THAT(PiecesOf(TextBoard({" ", "."}), {0, 0}, &edges), testing::Not(testing::Contains("Border_Top")));
}

TEST(ElementImages, TheExactPresetCountsThenTheLastMoreGeneralOne) {
  const auto plain = std::make_shared<Sprite>(), red = std::make_shared<Sprite>(),
             other = std::make_shared<Sprite>();
  struct {
    std::vector<ElementKeyImage<ElementSprite>> Sets;
    const char* Asked;
    bool AllowParents;
    ElementSprite Expected;
  } const cases[] = {
      {{{"tile", plain}, {"tile!R", red}}, "tile!R!big", true, red},
      {{{"tile!R", red}, {"tile", plain}}, "tile!R!big", true, plain},
      {{{"tile", plain}}, "tile!R", true, plain},
      {{{"tile", plain}}, "tile!R", false, nullptr},
      {{{"tile", plain}, {"tile!R", nullptr}}, "tile!R", true, nullptr},
      {{{"tile", plain}, {"tile", other}, {"tile", nullptr}}, "tile", true, other},
      {{{"rock", plain}}, "tile", true, nullptr},
      {{{"a;b", other}}, "a;b", true, other},
  };
  // "tile!R!big" has no preset of its own, so the last more general one counts: red if "tile!R" is
  // last, but plain if "tile" is, although "tile!R" is closer. An exact preset without a sprite
  // hides the picture of its parent, yet it doesn't displace a sprite given earlier under the same
  // key.
  for (const auto& test : cases) {
    DisplayCellElementContent content;
    content.Sets = test.Sets;
    EXPECT_EQ(content.GetSpriteForElementSet(ElementSet::MakeFromKey(test.Asked), test.AllowParents),
              test.Expected)
        << test.Asked << " among " << test.Sets[0].Key;
  }
}
