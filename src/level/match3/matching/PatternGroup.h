#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/CellPosition.h"

class Cell;
class ICellRelationships;
class PatternGroup;

/// A shape in one orientation, as offsets from its first point. The order of the points determines which of
/// several overlapping matches comes first.
class Pattern {
 public:
  explicit Pattern(const ICellRelationships& board);
  /// Adds the position at this distance from the first point.
  void AddPoint(const ICellRelationships& board, int direction, int depth);

  std::vector<CellPosition> Points;
  CellPosition CriticalPoint;
  const PatternGroup* ReferenceGroup = nullptr;
};

/// A way to place a pattern on a cell: the pattern, and the point of it that covers the cell.
struct PatternAttempt {
  const Pattern* ReferencePattern;
  CellPosition OriginInPattern;
};

/// All orientations of a shape. Matches get the id of the group. Owned by the `PatternMatchModule` to which
/// it is added.
class PatternGroup {
 public:
  /// Returns whether the cell may be part of a match of this group. A plain function pointer, so that
  /// criteria can be compared.
  using Criteria = bool (*)(const Cell& cell);

  explicit PatternGroup(Criteria criteria = nullptr) : OptionalDoesPatternAllowCriteria(criteria) {}
  PatternGroup(const Pattern& simplePattern, Criteria criteria) : PatternGroup(criteria) {
    AddPattern(simplePattern);
  }
  virtual ~PatternGroup() = default;
  PatternGroup(const PatternGroup&) = delete;

  void AppendId(const std::string& id) { TypeId += "_" + id; }
  void AddPattern(const Pattern& pattern);
  /// Returns one attempt for each point of each pattern.
  std::vector<PatternAttempt> GenerateMatchAttempts() const;

  std::string TypeId = "pattern";
  std::vector<std::unique_ptr<const Pattern>> Patterns;
  Criteria OptionalDoesPatternAllowCriteria;
};

/// Straight lines of a given length.
class LinePatternGroup : public PatternGroup {
 public:
  LinePatternGroup(const ICellRelationships& board, int amountOfCells, Criteria criteria = nullptr);
};

/// A corner cell with two arms of two cells each.
class AnglePatternGroup : public PatternGroup {
 public:
  explicit AnglePatternGroup(const ICellRelationships& board, Criteria criteria = nullptr);
};

// The following groups support only boards with square cells.

/// A line of five with one cell beside its centre.
class FootPatternGroup : public PatternGroup {
 public:
  explicit FootPatternGroup(const ICellRelationships& board, Criteria criteria = nullptr);
};

/// A bar of three cells with a stem of two.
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
