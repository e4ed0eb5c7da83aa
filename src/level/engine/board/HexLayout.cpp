/*
 * Handles the geometry of hexagonal boards: neighbours, rounding, lines, conversion to and from
 * layout coordinates, and the positions that each formation contains. `LoadGrid` builds the grid
 * from `MaxGridSize`, `Orientation` and `Form`, so these must be set before it, and it stores a
 * copy of the grid's positioning for the path methods. A path turns its two end points into
 * fractional positions, rounds them to hexagons and interpolates between those. The direction
 * lists hold `HexDirection` codes.
 */
#include "level/engine/board/HexLayout.h"

#include <spdlog/fmt/fmt.h>

#include <algorithm>
#include <numbers>

int HexDirection::ConvertToDirection(CellPosition step) {
  // The index is the direction code, so the table must keep the order of the enum: {-1, 1} is at
  // index 4, which is `TopLeft`.
  const auto found = std::find(TrueDirections.begin(), TrueDirections.end(), step);
  return found == TrueDirections.end() ? 0 : static_cast<int>(found - TrueDirections.begin());
}

// Rounding each coordinate alone can break the rule that the three add up to 0. For {0.4, 0.4,
// -0.8} it gives 0, 0 and -1. The errors are 0.4, 0.4 and 0.2, so R is recomputed as 1 and the
// result is {0, 1}.
Hex HexFractional::HexRound(HexFractional point) {
  // Rounds halves to the even neighbour.
  const double q = std::nearbyint(point.Q);
  const double r = std::nearbyint(point.R);
  const double s = std::nearbyint(point.S);
  const double byQ = std::abs(q - point.Q);
  const double byR = std::abs(r - point.R);
  const double byS = std::abs(s - point.S);
  const Hex rounded(static_cast<int>(q), static_cast<int>(r));
  // Recomputes the coordinate with the largest rounding error from the others.
  if (byQ > byR && byQ > byS) return {static_cast<int>(-r - s), rounded.B};
  if (byR > byS) return {rounded.A, static_cast<int>(-q - s)};
  // If S has the largest error, nothing needs repair, because a `Hex` derives S from the other
  // two.
  return rounded;
}

HexFractional HexFractional::HexLerp(HexFractional a, HexFractional b, double t) {
  return {a.Q + (b.Q - a.Q) * t, a.R + (b.R - a.R) * t, a.S + (b.S - a.S) * t};
}

std::vector<Hex> HexFractional::HexLinedraw(Hex a, Hex b) {
  const auto toPoint = [](Hex hex) {
    return HexFractional{double(hex.GetQ()), double(hex.GetR()), double(hex.GetS())};
  };
  const int distance = a.Distance(b);
  // The lower limit of 1 avoids a division by zero if both ends are equal; the line is then that
  // one hexagon. A distance of 4 gives steps of 0.25 and five hexagons.
  const float step = 1.0f / static_cast<float>(std::max(distance, 1));
  std::vector<Hex> line;
  for (int i = 0; i <= distance; ++i) {
    line.push_back(HexRound(HexLerp(toPoint(a), toPoint(b), step * static_cast<float>(i))));
  }
  return line;
}

std::string HexOrientation::ToString() const {
  return fmt::format("[Orientation f0={0},f1={1},f2={2},f3={3},b0={4},b1={5},b2={6},b3={7},angle={8}", F0, F1,
                     F2, F3, B0, B1, B2, B3, StartAngle);
}

// With `Flat`, size 1 and origin 0, {1, 0} becomes about {1.5, 0.87} and {0, 1} becomes about {0,
// 1.73}: a step in A also climbs half a hexagon.
Point HexPositioning::PositionToPixel(CellPosition position) const {
  const HexOrientation& m = Orientation;
  return {Origin.X + Size.X * (m.F0 * position.A + m.F1 * position.B),
          Origin.Y + Size.Y * (m.F2 * position.A + m.F3 * position.B)};
}

// Undoes `PositionToPixel`, so B0 to B3 must stay the inverse of F0 to F3, and neither axis of
// `Size` may be 0. S is derived so that the sum is 0, as `HexRound` expects.
HexFractional HexPositioning::PixelToHex(Point point) const {
  const HexOrientation& m = Orientation;
  const double x = (point.X - Origin.X) / Size.X;
  const double y = (point.Y - Origin.Y) / Size.Y;
  const double q = m.B0 * x + m.B1 * y;
  const double r = m.B2 * x + m.B3 * y;
  return {q, r, -q - r};
}

Point HexPositioning::HexCornerOffset(int corner) const {
  // Corners go anticlockwise in steps of 60 degrees. Corner 0 is at 0 degrees for `Flat` and at 30
  // degrees for `Pointy`.
  const double angle = 2 * std::numbers::pi * (corner + Orientation.StartAngle) / 6;
  return {Size.X * std::cos(angle), Size.Y * std::sin(angle)};
}

std::vector<Point> HexPositioning::PolygonCorners(CellPosition position) const {
  const Point centre = PositionToPixel(position);
  std::vector<Point> corners;
  for (int corner = 0; corner < 6; ++corner) {
    const Point offset = HexCornerOffset(corner);
    corners.emplace_back(centre.X + offset.X, centre.Y + offset.Y);
  }
  return corners;
}

std::vector<int> HexPositioning::GetCornersOfDirection(int direction) {
  // The pairs fit a `StartAngle` of 0: the upper right side lies between corner 0 at 0 degrees and
  // corner 1 at 60 degrees.
  switch (direction) {
    case HexDirection::TopRight:
      return {0, 1};
    case HexDirection::BottomRight:
      return {5, 0};
    case HexDirection::Bottom:
      return {4, 5};
    case HexDirection::BottomLeft:
      return {4, 3};
    case HexDirection::TopLeft:
      return {2, 3};
    case HexDirection::Top:
      return {1, 2};
    default:
      return {};
  }
}

HexPositioning::PathingResult HexPositioning::Path(Point start, Point end, double angle) const {
  const double slope = std::tan(std::abs(angle) * std::numbers::pi / 180);
  Point target = end;
  if (std::abs(start.Y - end.Y) >= 1e-5) {
    const double aside = std::abs(end.Y - start.Y) * slope;
    // Positive angles shift to the left. From {0, 0} to {0, 2} at 45 degrees the slope is 1, so
    // the target is {-2, 2}. The shift grows without limit towards 90 degrees.
    target.X += angle < 0 ? aside : -aside;
  } else {
    // The sign of the angle has no effect here.
    target.Y += std::abs(end.X - start.X) * slope;
  }
  return {HexFractional::HexLinedraw(HexFractional::HexRound(PixelToHex(start)),
                                     HexFractional::HexRound(PixelToHex(target))),
          {start, target}};
}

HexGrid::HexGrid(int width, int height, HexPositioning layout, Formation form)
    : Grid(width, height), Layout(std::move(layout)) {
  Build(form);
}

void HexGrid::Build(Formation form) {
  const auto addColumn = [this](int q, int lowest, int highest) {
    for (int r = lowest; r <= highest; ++r) AddPositionToMap({q, r});
  };
  switch (form) {
    case Formation::Rect:
      // Each column sits half a hexagon higher than the last, so every second column starts one
      // lower to keep the bottom edge level. With a height of 4, column 0 has r from 0 to 3, and
      // columns 2 and 3 have -1 to 2.
      for (int q = 0; q < Width; ++q) addColumn(q, -(q / 2), Height - 1 - q / 2);
      break;
    case Formation::Parallel:
      // The limits are inclusive and `Height` is ignored: a width of 3 gives 4 columns of 4
      // positions.
      for (int q = 0; q <= Width; ++q) addColumn(q, 0, Width);
      break;
    case Formation::Triangle:
      // Also inclusive: a width of 3 gives columns of 4, 3, 2 and 1 positions.
      for (int q = 0; q <= Width; ++q) addColumn(q, 0, Width - q);
      break;
    case Formation::Hexagon: {
      const int radius = Radius();
      for (int q = -radius; q <= radius; ++q) {
        // Keeps the third coordinate within the radius too. A width of 5 gives radius 2, and
        // column 2 then has r from -2 to 0.
        addColumn(q, std::max(-radius, -radius - q), std::min(radius, radius - q));
      }
      break;
    }
    case Formation::OutIn:
    case Formation::InOut:
      for (int row = 0; row < Height; ++row) {
        // `OutIn` shortens the odd rows by one position, `InOut` the even ones, starting with row
        // 0.
        const bool isShort = (row % 2 == 1) == (form == Formation::OutIn);
        // The division truncates towards zero, so rows 2 and 3 both start at -1.
        const int start = -row / 2;
        for (int k = 0; k < Width - isShort; ++k) AddPositionToMap({start + k, row});
      }
      break;
  }
}

Point HexGrid::GetSize() const {
  // `PositionToPixel` adds `Origin`, so these values are spacings only while the origin is zero,
  // as `MakeAGrid` sets it.
  const double column = std::abs(Layout.PositionToPixel({1, 0}).X);
  const double row = std::abs(Layout.PositionToPixel({0, 1}).Y);
  const float halfWidth = static_cast<float>(Width) * 0.5f;
  const float halfHeight = (static_cast<float>(Height) - 0.5f) * 0.5f;
  return {column * halfWidth - row * 0.5, row * halfHeight};
}

std::shared_ptr<BoardLayout> HexLayout::Copy() const {
  auto copy = std::make_shared<HexLayout>();
  copy->CopyCellsOf(*this);
  return copy;
}

std::shared_ptr<Grid> HexLayout::MakeAGrid() const {
  // Keep the float literals, as in `SquareLayout`.
  const Point radius(0.005f, 0.005f);
  return std::make_shared<HexGrid>(static_cast<int>(MaxGridSize.X), static_cast<int>(MaxGridSize.Y),
                                   HexPositioning(Orientation, radius, {0, 0}), Form);
}

void HexLayout::LoadGrid(const BoardProfile&) {
  // The cast is unchecked, so an override of `MakeAGrid` must still return a `HexGrid`.
  auto grid = std::static_pointer_cast<HexGrid>(MakeAGrid());
  Positioning = std::make_shared<HexPositioning>(grid->Layout);
  Grid = std::move(grid);
}

Cell* HexLayout::GetCellInDirection(const Cell& cell, CellPosition offset) const {
  // The offset must be one of the six neighbour steps; any other, such as {0, 2}, counts as
  // `TopRight`.
  return GetNeighborFromDirection(cell, HexDirection::ConvertToDirection(offset));
}

const std::vector<ParallelDirectionSet>& HexLayout::GetParallelSectionedMatchDirections() const {
  // Static, like the lists in the getters below, so the returned reference stays valid after the
  // call.
  static const std::vector<ParallelDirectionSet> sets = {
      {"vertical", HexDirection::Top, HexDirection::Bottom, 0},
      {"topleft_bottomright", HexDirection::TopLeft, HexDirection::BottomRight, -45},
      {"topright_bottomleft", HexDirection::TopRight, HexDirection::BottomLeft, 45}};
  return sets;
}

const std::vector<int>& HexLayout::GetAllMatchDirections() const {
  static const std::vector<int> directions = {HexDirection::Top,      HexDirection::Bottom,
                                              HexDirection::TopLeft,  HexDirection::BottomRight,
                                              HexDirection::TopRight, HexDirection::BottomLeft};
  return directions;
}

const std::vector<int>& HexLayout::GetNonParallelMatchDirections() const {
  // One direction for each of the three axes; the opposites are left out.
  static const std::vector<int> directions = {HexDirection::Top, HexDirection::TopLeft,
                                              HexDirection::TopRight};
  return directions;
}

const std::vector<int>& HexLayout::GetSearchDirections() const {
  // Also one for each axis, but with `BottomLeft` instead of its opposite `TopRight`.
  static const std::vector<int> directions = {HexDirection::Top, HexDirection::TopLeft,
                                              HexDirection::BottomLeft};
  return directions;
}

const std::vector<int>& HexLayout::GetTopDirections() const {
  static const std::vector<int> directions = {HexDirection::Top};
  return directions;
}

const std::vector<int>& HexLayout::GetDropDirections() const {
  static const std::vector<int> directions = {HexDirection::Bottom};
  return directions;
}

const std::vector<int>& HexLayout::GetSlideDirections() const {
  static const std::vector<int> directions = {HexDirection::BottomLeft, HexDirection::BottomRight};
  return directions;
}

HexPositioning::PathingResult HexLayout::PathWithAngle(CellPosition start, CellPosition bounds,
                                                       double angle) const {
  // A null positioning or one of another class leads to an empty result.
  const auto* hexes = dynamic_cast<const HexPositioning*>(Positioning.get());
  return hexes ? hexes->Path(Hex(start), Hex(bounds), angle) : HexPositioning::PathingResult();
}

HexPositioning::PathingResult HexLayout::PathWithAngle(Point start, Point bounds, double angle) const {
  const auto* hexes = dynamic_cast<const HexPositioning*>(Positioning.get());
  return hexes ? hexes->Path(start, bounds, angle) : HexPositioning::PathingResult();
}

Hex HexLayout::GetHexInDirection(Hex hex, int number, int direction) {
  // Fractions are needed because vertical moves change q by halves. On pointy-topped boards each
  // step up in r also drifts half a hexagon to the right, which q has to offset: two steps to the
  // top of {0, 0} give {-1, 2}.
  double q = hex.GetQ();
  double r = hex.GetR();
  switch (direction) {
    case HexDirection::Bottom:
      q += number / 2.0;
      r -= number;
      break;
    case HexDirection::Top:
      q -= number / 2.0;
      r += number;
      break;
    case HexDirection::BottomLeft:
    case HexDirection::TopLeft:
      q -= number;
      break;
    // Takes `TopRight`, `BottomRight` and any unknown code as a move to the right.
    default:
      q += number;
      break;
  }
  return HexFractional::HexRound({q, r, -q - r});
}
