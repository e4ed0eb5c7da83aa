#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/CellPosition.h"

class Cell;
class ICellRelationships;
class PatternGroup;

/// One shape in one orientation, as offsets from its first point. The order of the points counts.
class Pattern {
 public:
  explicit Pattern(const ICellRelationships& board);
  /// Adds the position so many steps from the first point.
  void AddPoint(const ICellRelationships& board, int direction, int depth);

  std::vector<CellPosition> Points;
  CellPosition CriticalPoint;
  const PatternGroup* ReferenceGroup = nullptr;
};

/// One way to lay a pattern over a cell: with this of its points on the cell.
struct PatternAttempt {
  const Pattern* ReferencePattern;
  CellPosition OriginInPattern;
};

/// The shapes of one kind in all orientations that the board allows. A match found by them is named after the
/// group. Owned by the search that it is added to.
class PatternGroup {
 public:
  /// Says whether the cell may be part of such a match. A plain function, so that groups with the same rule
  /// are known to agree.
  using Criteria = bool (*)(const Cell& cell);

  explicit PatternGroup(Criteria criteria = nullptr) : OptionalDoesPatternAllowCriteria(criteria) {}
  PatternGroup(const Pattern& simplePattern, Criteria criteria) : PatternGroup(criteria) {
    AddPattern(simplePattern);
  }
  virtual ~PatternGroup() = default;
  PatternGroup(const PatternGroup&) = delete;

  void AppendId(const std::string& id) { TypeId += "_" + id; }
  void AddPattern(const Pattern& pattern);
  /// Pattern by pattern, one attempt for each point.
  std::vector<PatternAttempt> GenerateMatchAttempts() const;

  std::string TypeId = "pattern";
  std::vector<std::unique_ptr<const Pattern>> Patterns;
  Criteria OptionalDoesPatternAllowCriteria;
};

/// So many in a row.
class LinePatternGroup : public PatternGroup {
 public:
  LinePatternGroup(const ICellRelationships& board, int amountOfCells, Criteria criteria = nullptr);
};

/// Two arms of two cells from a corner.
class AnglePatternGroup : public PatternGroup {
 public:
  explicit AnglePatternGroup(const ICellRelationships& board, Criteria criteria = nullptr);
};

// The groups below have patterns on square boards only.

/// A line of five with one cell beside its middle.
class FootPatternGroup : public PatternGroup {
 public:
  explicit FootPatternGroup(const ICellRelationships& board, Criteria criteria = nullptr);
};

/// A bar of three with a stem of two.
class TPatternGroup : public PatternGroup {
 public:
  explicit TPatternGroup(const ICellRelationships& board, Criteria criteria = nullptr);
};

/// Two by three cells.
class RectanglePatternGroup : public PatternGroup {
 public:
  explicit RectanglePatternGroup(const ICellRelationships& board, Criteria criteria = nullptr);
};

/// Two by two cells.
class SquarePatternGroup : public PatternGroup {
 public:
  explicit SquarePatternGroup(const ICellRelationships& board, Criteria criteria = nullptr);
};
