/*
 * Checks the board's geometry, its rebuilding and copying, the blocking of tags, the creation of
 * elements and the search for colours. TextBoard builds a board from strings, one character per
 * cell. The first string is the top row, but row 0 is the bottom one, so expected positions count
 * upwards from the last string. The helpers turn cells into positions, which makes whole results
 * comparable in one line.
 */
#include <gtest/gtest.h>

#include "framework/core/Json.h"
#include "level/TextBoard.h"
#include "level/engine/profiles/ElementSet.h"

using Rows = std::vector<std::string>;

namespace {

// A missing cell becomes a position outside every board used here, so a null result stays visible
// in a list.
CellPosition PositionOf(const Cell* cell) {
  return cell ? cell->GetPosition() : CellPosition{-9, -9};
}

std::vector<CellPosition> PositionsOf(const std::vector<Cell*>& cells) {
  std::vector<CellPosition> positions;
  for (const Cell* cell : cells) positions.push_back(PositionOf(cell));
  return positions;
}

}  // namespace

TEST(SquareBoard, AnswersNeighboursLinesAndDirections) {
  // The board is wider than high to detect swapped rows and columns.
  const TextBoard board({"R.B GR", "GR#YBO"});
  const BoardLayout& layout = board.Board.Layout();
  const Cell& corner = board.At(0, 0);
  // Only three of the eight neighbours of the bottom left cell lie on the board.
  EXPECT_EQ(PositionsOf(layout.GetAllNeighbors(corner)), (std::vector<CellPosition>{{0, 1}, {1, 1}, {1, 0}}));
  EXPECT_EQ(layout.GetNeighborFromDirection(corner, SquareDirection::Bottom), nullptr);
  // The cell to the right is the hole at 1, 3, which counts as no neighbour.
  EXPECT_EQ(layout.GetNeighborFromDirection(board.At(1, 2), SquareDirection::Right), nullptr);
  // A hole does not end a line, but the edge of the grid does.
  const CellPosition none = PositionOf(nullptr);
  // With the last argument true, gaps are kept as null: first the hole at 1, 3 and at the end the
  // edge after column 5.
  EXPECT_EQ(PositionsOf(layout.GetAllHitCellsInDirection(board.At(1, 1), SquareDirection::Right, true)),
            (std::vector<CellPosition>{{1, 2}, none, {1, 4}, {1, 5}, none}));
  // The depth counts steps and not cells found. Three steps reach 1, 2, the hole and 1, 4, and
  // with false the hole is left out.
  EXPECT_EQ(PositionsOf(
                layout.GetAllHitCellsInDirectionWithDepth(board.At(1, 1), SquareDirection::Right, 3, false)),
            (std::vector<CellPosition>{{1, 2}, {1, 4}}));
  EXPECT_EQ(layout.GetDirectionBetweenTwoNonAdjacentCells(corner, board.At(0, 5)), SquareDirection::Right);
  EXPECT_EQ(layout.GetDirectionBetweenTwoNonAdjacentCells(board.At(0, 5), corner), SquareDirection::Left);
  // One row and two columns apart is neither straight nor diagonal, so there is no direction.
  EXPECT_EQ(layout.GetDirectionBetweenTwoNonAdjacentCells(corner, board.At(1, 2)), -1);
  EXPECT_EQ(layout.GetAllMatchDirections(), (std::vector<int>{7, 3, 1, 5}));
  EXPECT_EQ(layout.GetOpposingDirection(SquareDirection::Top), SquareDirection::Bottom);
  EXPECT_EQ(layout.GetOpposingDirection(SquareDirection::BottomLeft), 0);
  // The directions form a ring from 0 to 7, so the neighbours of 0 are 7 and 1.
  EXPECT_EQ(layout.GetNeighboringDirections(0), (std::vector<int>{7, 1}));
  EXPECT_EQ(layout.GetNeighboringDirections(7), (std::vector<int>{6, 0}));
  // The size is measured between the centres of the outer cells: five steps of 0.005 for six
  // columns and one step for two rows.
  EXPECT_NEAR(layout.GetSizeOfBoard().X, 0.025, 1e-6);
  EXPECT_NEAR(layout.GetSizeOfBoard().Y, 0.005, 1e-6);
}

TEST(SquareBoard, RebuildsWithNewNumbersAndExportsWhatItWasBuiltFrom) {
  const Rows rows = {"RG ", "#.B"};
  TextBoard board(rows);
  EXPECT_EQ(board.Rows(), rows);
  const std::string stored = WriteJson(*board.Board.Layout().ExportProfile());
  // Shares ownership of the old element. A plain pointer would dangle after the board is built
  // again.
  const CellElementPtr kept = board.At(1, 0).GetElementOnLayer<MainLayer>()->shared_from_this();
  board.Board.Build();
  EXPECT_EQ(WriteJson(*board.Board.Layout().ExportProfile()), stored);
  // The rebuild detaches the old element and puts a new one with a higher id in its place.
  EXPECT_EQ(kept->ParentCell, nullptr);
  EXPECT_GT(board.At(1, 0).GetElementOnLayer<MainLayer>()->UniqueId, kept->UniqueId);

  const auto copy = board.Board.Layout().Copy();
  // The removal changes "RG " to ".G " on the board, while the copy still shows the tile because
  // it has elements of its own.
  board.At(1, 0).RemoveElement<Tile>();
  EXPECT_EQ(TextBoard::Rows(*copy, 3, 2), rows);
  EXPECT_EQ(board.Rows()[0], ".G ");
}

TEST(Cell, BlocksExactTagsBelowTheBlocker) {
  const TextBoard board({"RR"});
  Cell& cell = board.At(0, 0);
  EXPECT_TRUE(cell.HasActiveTag<MatchableTag>());
  CellElement& cage = board.Put(0, 0, "element_cell_encase");
  // The cage hides the tags of the tile below it but not its own, so the active ClearableTag is
  // that of the cage.
  EXPECT_FALSE(cell.HasActiveTag<MatchableTag>());
  EXPECT_FALSE(cell.HasActiveTag<MainLayerTag>());
  EXPECT_EQ(cell.GetActiveTag<ClearableTag>()->Element, &cage);
  // The same tag is blocked for the tile and free for the cage, because only elements below the
  // blocker are affected.
  EXPECT_TRUE(cell.IsBlockingTagForElement<ClearableTag>(*cell.GetElement<Tile>()));
  EXPECT_FALSE(cell.IsBlockingTagForElement<ClearableTag>(cage));
  for (const auto& tag : cage.BlockingTags) tag->DoesBlockAllLayers = true;
  // The flags were changed directly on the tags, so the cage has to announce it before the cell is
  // asked again. Now even its own ClearableTag is blocked.
  cage.TagsChanged();
  EXPECT_FALSE(cell.HasActiveTag<ClearableTag>());

  // A removed element stores its last position, and an occupied layer rejects a new element.
  const CellElementPtr tile = cell.RemoveElement<Tile>();
  EXPECT_EQ(tile->LastPosition, (CellPosition{0, 0}));
  // The cell at 0, 1 still has its own tile. The failed attempt must not leave the rejected tile
  // with a parent.
  EXPECT_THROW(board.At(0, 1).AddElement(tile), std::invalid_argument);
  EXPECT_EQ(tile->ParentCell, nullptr);
}

TEST(ElementFactory, PicksVariantsBySet) {
  const TextBoard board({"."});
  BoardLayout& layout = board.Board.Layout();
  // The part after the exclamation mark selects the variant. An unknown one, as in match_X, gives
  // an empty result and no exception.
  const auto made = layout.MakeFromSet(ElementSet::MakeFromKey("element_cell_tile!match_G"));
  ASSERT_TRUE(made);
  EXPECT_EQ(made->GetTag<MatchableTag>()->MatchIdentifier, "G");
  EXPECT_FALSE(layout.MakeFromSet(ElementSet::MakeFromKey("element_cell_tile!match_X")));
  EXPECT_EQ(board.Factory->ElementFactory->GetAllPossibleVariantIdsForElementIdPrefix("element_cell_rock"),
            (std::vector<std::string>{"layer_0", "layer_1", "layer_2"}));
  EXPECT_EQ(
      board.Factory->ElementFactory->GetAllElementsWithParentSet(ElementSet::MakeFromKey("tile;rock")).size(),
      9u);
}

TEST(MatchThreeBoard, FindsColours) {
  TextBoard board({"RGB", "GBR"});
  // Counting starts in the bottom row. If several colours are equally common, the result is the first to
  // reach that number.
  EXPECT_EQ(board.Board.GetMostCommonMatchIdOnBoard("", false, false), "R");
  // Without R, the order is G, B, G, so G is the first to reach two.
  EXPECT_EQ(board.Board.GetMostCommonMatchIdOnBoard("R", false, false), "G");
  board.Put(0, 2, "element_cell_encase");
  // The cage covers the R at 0, 2, which leaves only one R. With true as the second argument,
  // covered tiles count as well and R leads again.
  EXPECT_EQ(board.Board.GetMostCommonMatchIdOnBoard("", false, false), "G");
  EXPECT_EQ(board.Board.GetMostCommonMatchIdOnBoard("", true, false), "R");
  // The R at 0, 2 is missing because its cage blocks matching.
  EXPECT_EQ(PositionsOf(board.Board.FindMatchableCellsOfColors({"R", "B"})),
            (std::vector<CellPosition>{{0, 1}, {1, 0}, {1, 2}}));
}
