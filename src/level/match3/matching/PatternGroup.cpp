/*
 * Builds the shapes that a pattern search looks for, as lists of points around a first point at
 * position (0, 0). Each constructor goes through the orientations of its shape on the given board
 * and stores them as patterns that point back to their group. `GenerateMatchAttempts` then pairs
 * each pattern with each of its points, so that a search can start from any cell of a shape.
 */
#include "level/match3/matching/PatternGroup.h"

#include "level/engine/board/SquareLayout.h"

namespace {

bool IsSquare(const ICellRelationships& board) {
  return dynamic_cast<const SquareLayout*>(&board) != nullptr;
}

/// Calls back for each axis of the square board and each direction perpendicular to it.
template <class Callback>
void ForEachLineAndSide(const ICellRelationships& board, Callback callback) {
  // On other boards the callback never runs, so the group stays without patterns and yields no
  // attempts.
  if (!IsSquare(board)) return;
  const std::vector<ParallelDirectionSet>& lines = board.GetParallelSectionedMatchDirections();
  // Two axes with two sides each give four orientations.
  for (const auto& [line, across] : {std::pair(lines[0], lines[1]), std::pair(lines[1], lines[0])}) {
    for (const int side : across.EnumerableList()) callback(line, side);
  }
}

}  // namespace

Pattern::Pattern(const ICellRelationships& board)
    : Points{board.MakePosition(0, 0)}, CriticalPoint(Points[0]) {}

void Pattern::AddPoint(const ICellRelationships& board, int direction, int depth) {
  // The distance counts from the first point, not from the point added last.
  Points.push_back(board.GetNeighboringPositionFromDirectionWithDepth(Points[0], direction, depth));
}

void PatternGroup::AddPattern(const Pattern& pattern) {
  auto added = std::make_unique<Pattern>(pattern);
  // The pattern keeps a plain pointer to its group, so the group has to stay at its address. Its
  // copy constructor is deleted for the same reason.
  added->ReferenceGroup = this;
  Patterns.push_back(std::move(added));
}

std::vector<PatternAttempt> PatternGroup::GenerateMatchAttempts() const {
  std::vector<PatternAttempt> attempts;
  for (const auto& pattern : Patterns) {
    // Two orientations of a line of three give 2 * 3 = 6 attempts.
    for (const CellPosition point : pattern->Points) attempts.push_back({pattern.get(), point});
  }
  return attempts;
}

LinePatternGroup::LinePatternGroup(const ICellRelationships& board, int amountOfCells, Criteria criteria)
    : PatternGroup(criteria) {
  AppendId("line-" + std::to_string(amountOfCells));
  const auto amount = static_cast<size_t>(amountOfCells);
  for (const ParallelDirectionSet& line : board.GetParallelSectionedMatchDirections()) {
    Pattern pattern(board);
    // The line grows outwards in both directions by turns. For four cells the points are the
    // centre, H at 1, K at 1 and H at 2; the second check of the size keeps K at 2 from becoming a
    // fifth.
    for (int depth = 1; pattern.Points.size() < amount; ++depth) {
      pattern.AddPoint(board, line.H, depth);
      if (pattern.Points.size() < amount) pattern.AddPoint(board, line.K, depth);
    }
    AddPattern(pattern);
  }
}

AnglePatternGroup::AnglePatternGroup(const ICellRelationships& board, Criteria criteria)
    : PatternGroup(criteria) {
  AppendId("angle");
  const std::vector<ParallelDirectionSet>& lines = board.GetParallelSectionedMatchDirections();
  for (size_t first = 0; first < lines.size(); ++first) {
    for (const int one : lines[first].EnumerableList()) {
      // Starting after `first` uses each pair of axes once. Two axes give 2 * 2 = 4 angles of five
      // points.
      for (size_t second = first + 1; second < lines.size(); ++second) {
        for (const int other : lines[second].EnumerableList()) {
          Pattern pattern(board);
          for (const int arm : {one, other}) {
            pattern.AddPoint(board, arm, 1);
            pattern.AddPoint(board, arm, 2);
          }
          AddPattern(pattern);
        }
      }
    }
  }
}

FootPatternGroup::FootPatternGroup(const ICellRelationships& board, Criteria criteria)
    : PatternGroup(criteria) {
  AppendId("foot");
  ForEachLineAndSide(board, [&](const ParallelDirectionSet& line, int side) {
    Pattern pattern(board);
    // The first point is the centre, so two cells towards each end make the line of five, and the
    // side cell is the sixth point.
    for (const int end : line.EnumerableList()) {
      pattern.AddPoint(board, end, 1);
      pattern.AddPoint(board, end, 2);
    }
    pattern.AddPoint(board, side, 1);
    AddPattern(pattern);
  });
}

TPatternGroup::TPatternGroup(const ICellRelationships& board, Criteria criteria) : PatternGroup(criteria) {
  AppendId("t");
  ForEachLineAndSide(board, [&](const ParallelDirectionSet& bar, int stem) {
    Pattern pattern(board);
    // The first point is the middle of the bar, where the stem begins. With one cell at each end
    // and two in the stem, the shape has five points.
    for (const int end : bar.EnumerableList()) pattern.AddPoint(board, end, 1);
    pattern.AddPoint(board, stem, 1);
    pattern.AddPoint(board, stem, 2);
    AddPattern(pattern);
  });
}

RectanglePatternGroup::RectanglePatternGroup(const ICellRelationships& board, Criteria criteria)
    : PatternGroup(criteria) {
  AppendId("rectangle");
  if (!IsSquare(board)) return;
  // The long side points up, then right. The last point is the opposite corner.
  for (const auto& [along, across] : {std::pair(SquareDirection::Top, SquareDirection::Right),
                                      std::pair(SquareDirection::Right, SquareDirection::Top)}) {
    Pattern pattern(board);
    // Both orientations start with the same block of two by two and differ only in the last two
    // points.
    pattern.AddPoint(board, SquareDirection::Top, 1);
    pattern.AddPoint(board, SquareDirection::TopRight, 1);
    pattern.AddPoint(board, SquareDirection::Right, 1);
    pattern.AddPoint(board, along, 2);
    // This steps sideways from the point just added. For the upright shape that point is two up,
    // so the last one is two up and one to the right.
    pattern.Points.push_back(board.GetNeighboringPositionFromDirection(pattern.Points.back(), across));
    AddPattern(pattern);
  }
}

SquarePatternGroup::SquarePatternGroup(const ICellRelationships& board, Criteria criteria)
    : PatternGroup(criteria) {
  AppendId("square");
  if (!IsSquare(board)) return;
  // A square looks the same when turned, so one pattern is enough. Its four points still let any
  // of its corners be the start.
  Pattern pattern(board);
  pattern.AddPoint(board, SquareDirection::Top, 1);
  pattern.AddPoint(board, SquareDirection::TopRight, 1);
  pattern.AddPoint(board, SquareDirection::Right, 1);
  AddPattern(pattern);
}
