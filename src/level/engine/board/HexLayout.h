#pragma once

#include <array>
#include <string>
#include <vector>

#include "level/engine/board/BoardLayout.h"

/// Direction codes of a board of flat-topped hexagons. The y axis points up.
struct HexDirection {
  enum Directions {
    TopRight = 0,
    BottomRight = 1,
    Bottom = 2,
    BottomLeft = 3,
    TopLeft = 4,
    Top = 5,
    MaxDirections = 6
  };
  static constexpr std::array<CellPosition, MaxDirections> TrueDirections = {
      {{1, 0}, {1, -1}, {0, -1}, {-1, 0}, {-1, 1}, {0, 1}}};

  /// Returns the direction with this offset, or `TopRight` if there is none.
  static int ConvertToDirection(CellPosition step);
};

/// A position on a hexagonal board: A is q and B is r; the third coordinate follows from them.
struct Hex : CellPosition {
  Hex() = default;
  Hex(int q, int r) : CellPosition{q, r} {}
  Hex(CellPosition position) : CellPosition(position) {}

  int GetQ() const { return A; }
  int GetR() const { return B; }
  int GetS() const { return -A - B; }
  int Length() const { return (std::abs(A) + std::abs(B) + std::abs(GetS())) / 2; }
  int Distance(Hex other) const { return Hex(*this - other).Length(); }
};

/// A fractional position between hexagons.
struct HexFractional {
  double Q = 0;
  double R = 0;
  double S = 0;

  static Hex HexRound(HexFractional point);
  static HexFractional HexLerp(HexFractional a, HexFractional b, double t);
  /// Includes both ends.
  static std::vector<Hex> HexLinedraw(Hex a, Hex b);
};

/// Orientation of the hexagons: the matrix from positions to points and its inverse.
struct HexOrientation {
  double F0, F1, F2, F3;
  double B0, B1, B2, B3;
  /// In sixths of a turn.
  double StartAngle;

  std::string ToString() const;
};

class HexPositioning : public ICellPositioning {
 public:
  struct PathingResult {
    std::vector<Hex> Travelled;
    std::vector<Point> CriticalPoints;
  };
  static constexpr HexOrientation Pointy = {
      1.7320508075688772, 0.8660254037844386, 0, 1.5, 0.5773502691896257, -1.0 / 3, 0, 2.0 / 3, 0.5};
  static constexpr HexOrientation Flat = {
      1.5, 0, 0.8660254037844386, 1.7320508075688772, 2.0 / 3, 0, -1.0 / 3, 0.5773502691896257, 0};

  HexPositioning(const HexOrientation& orientation, Point size, Point origin)
      : Orientation(orientation), Size(size), Origin(origin) {}
  Point PositionToPixel(CellPosition position) const override;
  HexFractional PixelToHex(Point point) const;
  Point HexCornerOffset(int corner) const;
  std::vector<Point> PolygonCorners(CellPosition position) const override;
  /// Indices of the corners at the ends of the side that faces the direction.
  static std::vector<int> GetCornersOfDirection(int direction);
  /// Returns the straight path from start to a point beside `end`: shifted horizontally by `angle` degrees as
  /// seen from start, or upwards if both have the same height.
  PathingResult Path(Point start, Point end, double angle) const;
  PathingResult Path(Hex start, Hex end, double angle) const {
    return Path(PositionToPixel(start), PositionToPixel(end), angle);
  }

  HexOrientation Orientation;
  /// Radius of a hexagon along each axis.
  Point Size;
  Point Origin;
};

class HexGrid : public Grid {
 public:
  enum class Formation { Rect = 0, Parallel = 1, Triangle = 2, Hexagon = 3, OutIn = 4, InOut = 5 };

  HexGrid(int width, int height, HexPositioning layout, Formation form);
  Point GetSize() const override;

  HexPositioning Layout;

 private:
  void Build(Formation form);
};

/// A board of hexagons. Pieces match along three axes, fall down and slide diagonally.
class HexLayout : public BoardLayout {
 public:
  KIND(HexLayout, BoardLayout)
  explicit HexLayout(Point size = {8, 8}) : BoardLayout(size, HexDirection::TrueDirections) {}

  std::shared_ptr<BoardLayout> Make() const override { return std::make_shared<HexLayout>(); }
  std::shared_ptr<BoardLayout> Copy() const override;
  std::shared_ptr<::Grid> MakeAGrid() const override;
  void LoadGrid(const BoardProfile& profile) override;
  int Distance(CellPosition a, CellPosition b) const override { return Hex(a).Distance(b); }
  CellPosition MakePosition(int a, int b) const override { return {a, b}; }
  Cell* GetCellInDirection(const Cell& cell, CellPosition offset) const override;
  const std::vector<ParallelDirectionSet>& GetParallelSectionedMatchDirections() const override;
  const std::vector<ParallelDirectionSet>& GetClockwiseMovementDirections() const override {
    return GetParallelSectionedMatchDirections();
  }
  const std::vector<int>& GetAllMatchDirections() const override;
  const std::vector<int>& GetNonParallelMatchDirections() const override;
  const std::vector<int>& GetSearchDirections() const override;
  const std::vector<int>& GetTopDirections() const override;
  const std::vector<int>& GetDropDirections() const override;
  const std::vector<int>& GetSlideDirections() const override;
  using BoardLayout::Make;

  HexPositioning::PathingResult PathWithAngle(CellPosition start, CellPosition bounds, double angle) const;
  HexPositioning::PathingResult PathWithAngle(Point start, Point bounds, double angle) const;
  /// Returns the hexagon `number` steps away on a board of pointy-topped hexagons. Diagonal directions count
  /// as left or right. Rounds if the target is between two hexagons.
  static Hex GetHexInDirection(Hex hex, int number, int direction);

  HexOrientation Orientation = HexPositioning::Flat;
  HexGrid::Formation Form = HexGrid::Formation::Rect;
};
