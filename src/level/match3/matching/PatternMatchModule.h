#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "level/match3/matching/MatchCommunicator.h"
#include "level/match3/matching/PatternGroup.h"

/// Finds matches by their shapes. Groups that were added first take precedence. A shape that overlaps an
/// earlier match extends it; any other shape becomes a new match.
/// A search walks from a cell over connected pieces of its colour and tracks all attempts, that is, all ways
/// to place a pattern on the first cell. Attempts are stored as bits, because this code runs very often.
class PatternMatchModule : public MatchModule {
 public:
  /// The group ranks below all earlier ones.
  void AddPattern(std::unique_ptr<PatternGroup> group);
  std::vector<std::shared_ptr<MatchEvent>> SearchForMatches(const ICellRelationships& board,
                                                            SearchOptions& options) override;
  Outlook ForeseeSwap(const ICellRelationships& board, const CellElement& one,
                      const CellElement& other) override;

  const std::vector<std::unique_ptr<PatternGroup>>& MatchingPatternsByTier() const { return _tiers; }

 private:
  using Word = uint64_t;
  /// Bit set of attempts, or a number for each attempt, stored as one bit set per binary digit, lowest first.
  using Attempts = std::vector<Word>;

  /// State of a position on or beside the board during a search.
  struct Place {
    uint64_t Search = 0;
    /// Last walk that visited this position.
    uint64_t Walk = 0;
    ::Cell* Cell = nullptr;
    MatchableTag* Tag = nullptr;
    /// This position was already used as a start, so all matches that contain it are known.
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
  /// A shape that covers a given cell: the offsets of its other cells from that cell, nearest first.
  struct Shape {
    std::vector<CellPosition> Offsets;
    /// The group has criteria, which may still reject a match.
    bool HasCriteria = false;
  };
  /// Shapes with the same nearest cell. `Rests` doesn't contain that cell.
  struct ShapesByNeighbor {
    CellPosition Neighbor;
    std::vector<Shape> Rests;
  };

  // Preparation of tables that several searches use.
  void Prepare(const ICellRelationships& board);
  void PrepareSmallestShapes();
  void MakeRoom(const std::vector<Cell*>& cells);
  int OffsetIndex(CellPosition offset) const {
    return (offset.A + _reach) * (2 * _reach + 1) + offset.B + _reach;
  }
  int PlaceIndex(CellPosition position) const {
    return (position.A - _lowest.A) * _columns + position.B - _lowest.B;
  }

  // Steps of a single search.
  void ReadBoard();
  bool HasRoomFor(CellPosition position) const {
    return position.A >= _lowest.A + _reach && position.A < _lowest.A + _rows - _reach &&
           position.B >= _lowest.B + _reach && position.B < _lowest.B + _columns - _reach;
  }
  Place& Look(int place) {
    Place& known = _places[static_cast<size_t>(place)];
    // `ReadBoard` has set all positions with a cell, so there is no cell here.
    if (known.Search != _search) known = Place{.Search = _search};
    return known;
  }
  /// Checks whether a cell belongs to a complete shape of its colour. hasColor returns whether the cell at an
  /// offset has that colour.
  template <class HasColor>
  Outlook LookForShape(HasColor hasColor) const;
  /// Quick check of the surrounding cells. False means that a walk from here would find no match.
  bool MayMatch(int start);
  void Walk(int place, int offset);
  bool TryToJoin(const Place& candidate, int place, int offset);
  Word FindAttempts(const Attempts& numbers, size_t word) const;
  /// Calls back with the index of each attempt in a bit set. attemptsOf(i) returns the set's i-th word.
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
  /// Shapes that cover a cell. Those that contain a smaller shape are left out.
  std::vector<ShapesByNeighbor> _smallestShapes;
  std::vector<Step> _steps;
  /// Maximum distance of a walk from its start, in rows or columns.
  int _reach = 0;

  std::vector<Place> _places;
  /// A hash of the colour for each position, or 0 if no further match is possible there. A collision only
  /// causes an unnecessary walk.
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
  /// Positions with the start's colour reached by this walk, and for each the attempts that contain it.
  std::vector<int> _joined;
  std::vector<Word> _joinedAttempts;
  std::vector<Build> _builds;
};
