/*
 * Defines the geometry and the direction lists of a board with square cells. `LoadGrid` builds the
 * grid through `MakeAGrid` and takes the positioning from it, so cell positions and pixel
 * positions rest on the same step. The direction lists are fixed tables built on first use and
 * returned by reference, so callers share them and the references stay valid when a layout is
 * destroyed.
 */
#include "level/engine/board/SquareLayout.h"

#include <algorithm>

using Square = SquareDirection;

int SquareDirection::ConvertToDirection(CellPosition step) {
  // The index in the table is the direction code, so the order of `TrueDirections` must match the
  // enum. The step (0, 1) is found at index 5, which is `Right`.
  const auto found = std::find(TrueDirections.begin(), TrueDirections.end(), step);
  return found == TrueDirections.end() ? 0 : static_cast<int>(found - TrueDirections.begin());
}

std::vector<Point> SquarePositioning::PolygonCorners(CellPosition position) const {
  const Point centre = PositionToPixel(position);
  const double x = Size.X / 2;
  const double y = Size.Y / 2;
  return {{centre.X + x, centre.Y + y},
          {centre.X - x, centre.Y + y},
          {centre.X - x, centre.Y - y},
          {centre.X + x, centre.Y - y}};
}

SquareGrid::SquareGrid(int width, int height, SquarePositioning layout)
    : Grid(width, height), Layout(layout) {
  // The column is the outer loop, so the order is (0,0), (1,0), (2,0) and so on up the first
  // column, then (0,1). Swapping the loops would change the order of positions in the map.
  for (int column = 0; column < width; ++column) {
    for (int row = 0; row < height; ++row) AddPositionToMap({row, column});
  }
}

Point SquareGrid::GetSize() const {
  // One step along each axis is measured as a distance from the origin, so this needs a layout
  // whose origin is (0, 0). With 8 columns and steps of 0.01, X is 0.01 * 4 - 0.005 = 0.035,
  // halfway between the centres of columns 0 and 7.
  const double column = std::abs(Layout.PositionToPixel({0, 1}).X);
  const double row = std::abs(Layout.PositionToPixel({1, 0}).Y);
  const float halfWidth = static_cast<float>(Width) * 0.5f;
  const float halfHeight = static_cast<float>(Height) * 0.5f;
  return {column * halfWidth - row * 0.5, row * halfHeight - column * 0.5};
}

std::shared_ptr<BoardLayout> SquareLayout::Copy() const {
  std::shared_ptr<BoardLayout> copy = Make();
  // The cast relies on `Make` returning a `SquareLayout`. A subclass that overrides `Make` must
  // return a type derived from it.
  static_cast<SquareLayout&>(*copy).CopyCellsOf(*this);
  return copy;
}

std::shared_ptr<Grid> SquareLayout::MakeAGrid() const {
  // Keep the float literals: doubles would slightly change all positions that are computed from this step.
  const Point step(0.01f, 0.01f);
  return std::make_shared<SquareGrid>(static_cast<int>(MaxGridSize.X), static_cast<int>(MaxGridSize.Y),
                                      SquarePositioning(step, {0, 0}));
}

void SquareLayout::LoadGrid(const BoardProfile&) {
  // The cast is unchecked, so an override of `MakeAGrid` must return a `SquareGrid`. The
  // positioning is a copy of the grid's layout, so a later change to one doesn't reach the other.
  auto grid = std::static_pointer_cast<SquareGrid>(MakeAGrid());
  Positioning = std::make_shared<SquarePositioning>(grid->Layout);
  Grid = std::move(grid);
}

int SquareLayout::Distance(CellPosition a, CellPosition b) const {
  // Counts steps along rows and columns: (0,0) to (2,3) is 5, and a diagonal neighbour is 2 away,
  // not 1.
  return std::abs(a.A - b.A) + std::abs(a.B - b.B);
}

const std::vector<ParallelDirectionSet>& SquareLayout::GetParallelSectionedMatchDirections() const {
  static const std::vector<ParallelDirectionSet> sets = {
      {"straight-vertical", Square::Top, Square::Bottom, 0},
      {"straight-horizontal", Square::Left, Square::Right, 90}};
  return sets;
}

const std::vector<ParallelDirectionSet>& SquareLayout::GetClockwiseMovementDirections() const {
  static const std::vector<ParallelDirectionSet> sets = {
      {"straight-vertical", Square::Top, Square::Bottom, 0},
      {"straight-horizontal", Square::Left, Square::Right, 90},
      {"angled-up-left", Square::Top, Square::Left, 90},
      {"angled-left-down", Square::Left, Square::Bottom, 180},
      {"angled-right-up", Square::Right, Square::Top, 0},
      {"angled-down-right", Square::Bottom, Square::Right, 270}};
  return sets;
}

const std::vector<int>& SquareLayout::GetAllMatchDirections() const {
  static const std::vector<int> directions = {Square::Top, Square::Bottom, Square::Left, Square::Right};
  return directions;
}

const std::vector<int>& SquareLayout::GetNonParallelMatchDirections() const {
  // One end of each axis is enough for a scan that covers whole lines. Adding `Bottom` would visit
  // each column twice.
  static const std::vector<int> directions = {Square::Top, Square::Left};
  return directions;
}

const std::vector<int>& SquareLayout::GetSearchDirections() const {
  return GetNonParallelMatchDirections();
}

const std::vector<int>& SquareLayout::GetTopDirections() const {
  static const std::vector<int> directions = {Square::Top};
  return directions;
}

const std::vector<int>& SquareLayout::GetDropDirections() const {
  static const std::vector<int> directions = {Square::Bottom};
  return directions;
}

const std::vector<int>& SquareLayout::GetSlideDirections() const {
  // Each slide goes one row down and one column sideways, with offsets (-1, -1) and (-1, 1).
  static const std::vector<int> directions = {Square::BottomLeft, Square::BottomRight};
  return directions;
}
