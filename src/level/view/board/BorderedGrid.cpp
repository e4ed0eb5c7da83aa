/*
 * Builds one mesh for the board's ground by choosing named template pieces for each cell and
 * appending them at the cell's place. CreateGrid first refills BorderOptions from the template,
 * then asks GetMeshesForCell for the pieces of each layer. That choice rests on which neighbours
 * are missing, and the subclass turns direction codes into piece names. A name the template lacks
 * yields a piece without a mesh, which is dropped, so the selection code may ask for more pieces
 * than exist.
 */
#include "level/view/board/BorderedGrid.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Engine.h"
#include "engine/graphics/MeshRenderer.h"
#include "level/engine/board/SquareLayout.h"
#include "level/match3/board/EdgeRules.h"

namespace {

bool Contains(const std::vector<int>& list, int value) {
  return std::ranges::find(list, value) != list.end();
}

// Filters out failed lookups, so that callers may dereference the mesh of each collected piece.
void Add(BorderedGridCreationSetup::Pieces& pieces, BorderedGridCreationSetup::Piece piece) {
  if (piece.Mesh) pieces.push_back(std::move(piece));
}

}  // namespace

void BorderedGridCreationSetup::Describe(Fields& fields) {
  fields("Borders", Borders, FieldRule::Required);
  fields("HideBordersOnFallThrough", HideBordersOnFallThrough);
}

// Instantiates the template to read each child's mesh and world transform, then discards the copy.
// Without a template the map stays empty and no lookup finds a mesh.
void BorderedGridCreationSetup::MakeBorderMeshes() {
  BorderOptions.Clear();
  if (!Borders) return;
  EngineObject& copy = Borders->Instantiate();
  for (MeshRenderer* renderer : copy.GetComponentsInChildren<MeshRenderer>()) {
    const std::string& name = renderer->Object().Name;
    // Pieces are looked up by name alone, so a second piece of the same name would be ambiguous.
    if (!BorderOptions.Add(name, {renderer->Mesh(), renderer->GetTransform().ToWorld()})) {
      throw std::logic_error("the board's border has two pieces called " + name);
    }
  }
  copy.DestroyNow();
}

// Covers sides and corners alike. A direction counts as missing if no cell of this board lies
// there and, when borders are hidden on fall-through, no pieces fall across that edge.
BorderedGridCreationSetup::Directions BorderedGridCreationSetup::GetMissingDirectionsForCell(
    CellPosition cell, const Board& board) const {
  Directions missing;
  for (const int direction : board.Grid.GetAllDirections()) {
    const CellPosition neighbor = board.Grid.GetNeighboringPositionFromDirection(cell, direction);
    const bool isOpen =
        HideBordersOnFallThrough && board.Edges && board.Edges->DoesFallBetween(cell, neighbor);
    if (!board.Existing.contains(neighbor) && !isOpen) missing.push_back(direction);
  }
  return missing;
}

// Keeps a missing direction only if the directions before and after it have no cell either, which
// marks a convex corner. This needs direction codes that run from 0 around the cell without gaps.
// For squares, TopLeft is 0, so it is checked against Left (1) and Top ((0 + 8 - 1) % 8 = 7).
BorderedGridCreationSetup::Directions BorderedGridCreationSetup::GetMissingCornerDirectionsForCell(
    CellPosition cell, const Board& board) const {
  const int count = static_cast<int>(board.Grid.GetAllDirections().size());
  Directions missing = GetMissingDirectionsForCell(cell, board);
  std::erase_if(missing, [&](int direction) {
    const CellPosition next = board.Grid.GetNeighboringPositionFromDirection(cell, (direction + 1) % count);
    const CellPosition last =
        board.Grid.GetNeighboringPositionFromDirection(cell, (direction + count - 1) % count);
    // A fall through just one of the two adjacent directions keeps the corner; it goes only if
    // pieces fall through both.
    return board.Existing.contains(next) || board.Existing.contains(last) ||
           (HideBordersOnFallThrough && board.Edges && board.Edges->DoesFallBetween(cell, next) &&
            board.Edges->DoesFallBetween(cell, last));
  });
  return missing;
}

BorderedGridCreationSetup::Pieces BorderedGridCreationSetup::GetMeshesForCell(CellPosition cell,
                                                                              const Board& board,
                                                                              int layerNumber) const {
  Pieces pieces;
  if (layerNumber == 0) {
    // For a lone square cell this list also holds the four sides. Their corner name is empty, so
    // the lookup finds no mesh and Add drops them.
    for (const int direction : GetMissingCornerDirectionsForCell(cell, board)) {
      Add(pieces, GetMeshCornerForDirection(direction));
    }
  } else if (layerNumber == 1) {
    for (const int direction : GetMissingDirectionsForCell(cell, board)) {
      Add(pieces, GetMeshBorderForDirection(direction));
    }
    Add(pieces, GetMeshMiddle(cell));
  }
  return pieces;
}

EngineObject& BorderedGridCreationSetup::CreateGrid(const Board& board,
                                                    const std::vector<CellContainerPtr>& cells,
                                                    Transform& parent) {
  MakeBorderMeshes();
  auto mesh = std::make_shared<Mesh>();
  // Layers form the outer loop, so the corners of all cells enter the mesh before the first border
  // or tile, and funnels come last.
  for (int layer = 0; layer < GetNumberOfLayers(); ++layer) {
    for (const CellContainerPtr& cell : cells) {
      const Affine place =
          Affine::Of(cell->CellOffset.XY(), 0, {AspectRatioMultiplier, AspectRatioMultiplier});
      for (const Piece& piece : GetMeshesForCell(cell->GetBoardPosition(), board, layer)) {
        // The piece's own template transform applies first, then the cell's scale and offset.
        // Overrides of GetMeshesForCell must return only pieces with a mesh, since it is
        // dereferenced here.
        mesh->Append(*piece.Mesh, place * piece.Place);
      }
    }
  }
  EngineObject& grid = Engine::Current().Create("Grid");
  auto& renderer = grid.AddComponent<MeshRenderer>();
  renderer.SetLayerName("Level_Board_Grid");
  renderer.SetMesh(std::move(mesh));
  grid.SetParent(&parent.Object(), true);
  return grid;
}

// Squares

namespace {

const std::string BorderPrefix = "Cell_Border_";
const std::string MiddlePrefix = "Cell_";

// Name parts for one direction. Sides fill only Border; corners fill Corner and Funnels. Unused
// texts are empty and unused funnel names are null.
struct SquareNames {
  const char* Border;
  const char* Corner;
  /// Funnels at this corner, each with the side that must have no neighbour.
  struct {
    const char* Name;
    int OpenSide;
  } Funnels[2];
};

/// Indexed by direction code.
const SquareNames NamesOfSquares[SquareDirection::MaxDirections] = {
    {"", "TopLeft", {{"TopLeft", SquareDirection::Top}, {"LeftTop", SquareDirection::Left}}},
    {"Left", "", {}},
    {"", "BottomLeft", {{"LeftBottom", SquareDirection::Left}, {"BottomLeft", SquareDirection::Bottom}}},
    {"Bottom", "", {}},
    {"", "BottomRight", {{"RightBottom", SquareDirection::Right}, {"BottomRight", SquareDirection::Bottom}}},
    {"Right", "", {}},
    {"", "TopRight", {{"TopRight", SquareDirection::Top}, {"RightTop", SquareDirection::Right}}},
    {"Top", "", {}},
};

}  // namespace

BorderedGridCreationSetup::Piece SquareBorderedGridCreationSetup::GetMeshCornerForDirection(
    int direction) const {
  return FindPiece(BorderPrefix + NamesOfSquares[direction].Corner + "_Corner");
}

BorderedGridCreationSetup::Piece SquareBorderedGridCreationSetup::GetMeshBorderForDirection(
    int direction) const {
  return FindPiece(BorderPrefix + NamesOfSquares[direction].Border);
}

BorderedGridCreationSetup::Piece SquareBorderedGridCreationSetup::GetMeshMiddle(CellPosition cell) const {
  // Alternates two tiles like a chessboard by the parity of A + B: cell (2, 3) gives 2 ^ 3 = 1 and
  // takes B, cell (2, 2) gives 0 and takes A. A template without the B tile uses A everywhere.
  const Piece* piece = (cell.A ^ cell.B) & 1 ? BorderOptions.Find(MiddlePrefix + "MiddlechunkB") : nullptr;
  return piece ? *piece : FindPiece(MiddlePrefix + "MiddlechunkA");
}

BorderedGridCreationSetup::Pieces SquareBorderedGridCreationSetup::GetMeshesForCell(CellPosition cell,
                                                                                    const Board& board,
                                                                                    int layerNumber) const {
  if (layerNumber != 2) return BorderedGridCreationSetup::GetMeshesForCell(cell, board, layerNumber);
  return GetMeshesForFunnels(GetMissingDirectionsForCell(cell, board), board.Grid.GetAllDirections());
}

// Finds concave corners: the diagonal direction isn't missing, but a side next to it is. If the
// top-left cell exists and the top one doesn't, "Cell_Border_TopLeft_Funnel" is added; if the left
// one is absent too, "Cell_Border_LeftTop_Funnel" joins it.
BorderedGridCreationSetup::Pieces SquareBorderedGridCreationSetup::GetMeshesForFunnels(
    const Directions& missing, const Directions& all) const {
  Pieces pieces;
  for (const int direction : all) {
    if (Contains(missing, direction)) continue;
    for (const auto& funnel : NamesOfSquares[direction].Funnels) {
      if (funnel.Name && Contains(missing, funnel.OpenSide)) {
        Add(pieces, FindPiece(BorderPrefix + funnel.Name + "_Funnel"));
      }
    }
  }
  return pieces;
}
