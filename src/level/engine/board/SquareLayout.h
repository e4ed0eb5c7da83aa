#pragma once

#include <array>
#include <memory>
#include <vector>

#include "level/engine/board/BoardLayout.h"

/// Direction codes of the square board, anticlockwise. Rows are counted upwards, columns to the right.
struct SquareDirection {
  enum Directions {
    TopLeft = 0,
    Left = 1,
    BottomLeft = 2,
    Bottom = 3,
    BottomRight = 4,
    Right = 5,
    TopRight = 6,
    Top = 7,
    MaxDirections = 8
  };
  /// Offset (row, column) of each code.
  static constexpr std::array<CellPosition, MaxDirections> TrueDirections = {
      {{1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}}};
  /// Clockwise order: up, right, down, left.
  static constexpr std::array<int, 4> CrossDirections = {Top, Right, Bottom, Left};

  /// Returns the direction with this offset, or `TopLeft` if there is none.
  static int ConvertToDirection(CellPosition step);
};

class SquarePositioning : public ICellPositioning {
 public:
  SquarePositioning(Point size, Point origin) : Size(size), Origin(origin) {}
  Point PositionToPixel(CellPosition position) const override {
    return {Origin.X + Size.X * position.B, Origin.Y + Size.Y * position.A};
  }
  /// The corners, anticlockwise from the top right.
  std::vector<Point> PolygonCorners(CellPosition position) const override;

  Point Size;
  Point Origin;
};

/// A rectangle of positions, listed column by column from the bottom.
class SquareGrid : public Grid {
 public:
  SquareGrid(int width, int height, SquarePositioning layout);
  Point GetSize() const override;

  SquarePositioning Layout;
};

/// A board of square cells. Pieces match in rows and columns and fall towards row 0.
class SquareLayout : public BoardLayout {
 public:
  KIND(SquareLayout, BoardLayout)
  explicit SquareLayout(Point size = {8, 8}) : BoardLayout(size, SquareDirection::TrueDirections) {}

  std::shared_ptr<BoardLayout> Make() const override { return std::make_shared<SquareLayout>(); }
  std::shared_ptr<BoardLayout> Copy() const override;
  std::shared_ptr<::Grid> MakeAGrid() const override;
  void LoadGrid(const BoardProfile& profile) override;
  int Distance(CellPosition a, CellPosition b) const override;
  CellPosition MakePosition(int a, int b) const override { return {a, b}; }
  Cell* GetCellInDirection(const Cell& cell, CellPosition offset) const override {
    return GetNeighborFromDirection(cell, SquareDirection::ConvertToDirection(offset));
  }

  const std::vector<ParallelDirectionSet>& GetParallelSectionedMatchDirections() const override;
  const std::vector<ParallelDirectionSet>& GetClockwiseMovementDirections() const override;
  const std::vector<int>& GetAllMatchDirections() const override;
  const std::vector<int>& GetNonParallelMatchDirections() const override;
  const std::vector<int>& GetSearchDirections() const override;
  const std::vector<int>& GetTopDirections() const override;
  const std::vector<int>& GetDropDirections() const override;
  const std::vector<int>& GetSlideDirections() const override;
  using BoardLayout::Make;
};
