#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "level/match3/matching/MatchCommunicator.h"
#include "level/match3/matching/PatternGroup.h"

/// Finds matches by their shapes. Groups are ordered by value, the most valuable one first: a shape without
/// cells of earlier matches creates a match, an overlapping one extends the earlier match.
/// A walk starts at each cell and visits neighbours of the same colour. Each visited cell updates all
/// attempts, that is, all ways to place a pattern on the first cell. This is the innermost loop of the game,
/// so attempts are stored as bits and updated with a few word operations.
class PatternMatchModule : public MatchModule {
 public:
  /// Ranks below all earlier groups.
  void AddPattern(std::unique_ptr<PatternGroup> group);
  std::vector<std::shared_ptr<MatchEvent>> SearchForMatches(const ICellRelationships& board,
                                                            SearchOptions& options) override;
  Outlook ForeseeSwap(const ICellRelationships& board, const CellElement& one,
                      const CellElement& other) override;

  const std::vector<std::unique_ptr<PatternGroup>>& MatchingPatternsByTier() const { return _tiers; }

 private:
  using Word = uint64_t;
  /// A set of attempts, or a number for each attempt. Numbers are stored bit by bit, starting with the words
  /// of the lowest bit.
  using Attempts = std::vector<Word>;

  /// State of a position on or beside the board during a search.
  struct Place {
    uint64_t Search = 0;
    /// Last walk that visited this position.
    uint64_t Walk = 0;
    ::Cell* Cell = nullptr;
    MatchableTag* Tag = nullptr;
    /// A walk started here, so all matches that contain this position are known.
    bool IsDone = false;
    MatchEvent* Match = nullptr;
  };
  struct Step {
    CellPosition Position;
    int Place;
    int Offset;
  };
  struct CriteriaUse {
    PatternGroup::Criteria Allows;
    Attempts Users;
  };
  struct Build {
    size_t Tier;
    std::vector<int> Places;
  };
  /// The other cells of a shape that covers a cell, as offsets from it, nearest first.
  struct Shape {
    std::vector<CellPosition> Offsets;
    /// Matches of this shape may still be rejected.
    bool HasCriteria = false;
  };
  /// Shapes with the same nearest cell, which is left out.
  struct ShapesByNeighbor {
    CellPosition Neighbor;
    std::vector<Shape> Rests;
  };

  // Tables for the lifetime of the module.
  void Prepare(const ICellRelationships& board);
  void PrepareSmallestShapes();
  void MakeRoom(const std::vector<Cell*>& cells);
  int OffsetIndex(CellPosition offset) const {
    return (offset.A + _reach) * (2 * _reach + 1) + offset.B + _reach;
  }
  int PlaceIndex(CellPosition position) const {
    return (position.A - _lowest.A) * _columns + position.B - _lowest.B;
  }

  // State of a single search.
  void ReadBoard();
  bool HasRoomFor(CellPosition position) const {
    return position.A >= _lowest.A + _reach && position.A < _lowest.A + _rows - _reach &&
           position.B >= _lowest.B + _reach && position.B < _lowest.B + _columns - _reach;
  }
  Place& Look(int place) {
    Place& known = _places[static_cast<size_t>(place)];
    // There is no cell at this position.
    if (known.Search != _search) known = Place{.Search = _search};
    return known;
  }
  /// Returns whether any shape around a cell has the cell's colour everywhere. hasColor is called with
  /// offsets from the cell.
  template <class HasColor>
  Outlook LookForShape(HasColor hasColor) const;
  /// Quick check of the neighbours. False means that a walk from here would find nothing.
  bool MayMatch(int start);
  void Walk(int place, int offset);
  bool TryToJoin(const Place& candidate, int place, int offset);
  Word FindAttempts(const Attempts& numbers, size_t word) const;
  /// Calls back for each attempt of the set, which attemptsOf returns word by word.
  template <class AttemptsOf, class Callback>
  void ForEach(AttemptsOf attemptsOf, Callback callback) const;
  void CollectBuilds();
  void CollectOneOffs(CellPosition start);
  std::vector<std::shared_ptr<MatchEvent>> AssignBuilds();

  std::vector<std::unique_ptr<PatternGroup>> _tiers;

  bool _isPrepared = false;
  std::vector<PatternAttempt> _attempts;
  std::vector<size_t> _tierOfAttempt;
  size_t _words = 0;
  Attempts _all;
  /// Attempts whose pattern covers a position, by its offset from the start.
  std::vector<Word> _covering;
  std::vector<CriteriaUse> _criteria;
  Attempts _sizes;
  Attempts _sizesLessOne;
  /// The shapes around a cell that contain no smaller shape. Ignores criteria.
  std::vector<ShapesByNeighbor> _smallestShapes;
  std::vector<Step> _steps;
  /// Maximum distance of a walk from its start, in rows or columns.
  int _reach = 0;

  std::vector<Place> _places;
  /// A hash of the colour for each position, or 0 if nothing can match there. Collisions are rare and
  /// harmless.
  std::vector<uint8_t> _marks;
  CellPosition _lowest;
  int _rows = 0;
  int _columns = 0;

  const ICellRelationships* _board = nullptr;
  SearchOptions* _options = nullptr;
  uint64_t _search = 0;
  uint64_t _walk = 0;
  const std::string* _color = nullptr;
  Attempts _alive;
  /// Number of points found by each attempt.
  Attempts _found;
  /// Positions visited by this walk, and the attempts that each of them is part of.
  std::vector<int> _joined;
  std::vector<Word> _joinedAttempts;
  std::vector<Build> _builds;
};
