#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "level/match3/matching/MatchCommunicator.h"
#include "level/match3/matching/PatternGroup.h"

/// Finds matches by their shapes. The groups are tiers, the most valuable first: a shape whose cells are all
/// free makes a match, one that overlaps an earlier match extends it.
///
/// From each cell in turn a walk goes through the neighbours of the same colour and tells every attempt, that
/// is every way to lay a pattern over the first cell, what it meets. This is the game's innermost search, so
/// attempts are bits: what a step means for all of them is a few operations on words.
class PatternMatchModule : public MatchModule {
 public:
  /// Below all earlier ones.
  void AddPattern(std::unique_ptr<PatternGroup> group);
  std::vector<std::shared_ptr<MatchEvent>> SearchForMatches(const ICellRelationships& board,
                                                            SearchOptions& options) override;
  Outlook ForeseeSwap(const ICellRelationships& board, const CellElement& one,
                      const CellElement& other) override;

  const std::vector<std::unique_ptr<PatternGroup>>& MatchingPatternsByTier() const { return _tiers; }

 private:
  using Word = uint64_t;
  /// A set of attempts, or a number for each: then the words of the lowest bit come first.
  using Attempts = std::vector<Word>;

  /// What one search knows of a position on or beside the board.
  struct Place {
    uint64_t Search = 0;
    /// The last walk that came here.
    uint64_t Walk = 0;
    ::Cell* Cell = nullptr;
    MatchableTag* Tag = nullptr;
    /// A walk has begun here: all matches with this place are known.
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
  /// The other cells of a shape that covers a cell, as offsets from there, the nearest first.
  struct Shape {
    std::vector<CellPosition> Offsets;
    /// A match of this shape may still be refused.
    bool HasCriteria = false;
  };
  /// Shapes that have their nearest cell in common, without it.
  struct ShapesByNeighbor {
    CellPosition Neighbor;
    std::vector<Shape> Rests;
  };

  // Tables that hold for the module's life.
  void Prepare(const ICellRelationships& board);
  void PrepareSmallestShapes();
  void MakeRoom(const std::vector<Cell*>& cells);
  int OffsetIndex(CellPosition offset) const {
    return (offset.A + _reach) * (2 * _reach + 1) + offset.B + _reach;
  }
  int PlaceIndex(CellPosition position) const {
    return (position.A - _lowest.A) * _columns + position.B - _lowest.B;
  }

  // One search.
  void ReadBoard();
  bool HasRoomFor(CellPosition position) const {
    return position.A >= _lowest.A + _reach && position.A < _lowest.A + _rows - _reach &&
           position.B >= _lowest.B + _reach && position.B < _lowest.B + _columns - _reach;
  }
  Place& Look(int place) {
    Place& known = _places[static_cast<size_t>(place)];
    // No cell of the board is there.
    if (known.Search != _search) known = Place{.Search = _search};
    return known;
  }
  /// Whether a shape around a cell has the cell's colour everywhere; `hasColor` is asked with offsets from
  /// there.
  template <class HasColor>
  Outlook LookForShape(HasColor hasColor) const;
  /// False for most places, after a look at their neighbours: a walk would find nothing.
  bool MayMatch(int start);
  void Walk(int place, int offset);
  bool TryToJoin(const Place& candidate, int place, int offset);
  Word FindAttempts(const Attempts& numbers, size_t word) const;
  /// Each attempt of the set that `attemptsOf` gives word by word.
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
  /// By offset from the start: the attempts whose pattern covers it.
  std::vector<Word> _covering;
  std::vector<CriteriaUse> _criteria;
  Attempts _sizes;
  Attempts _sizesLessOne;
  /// All shapes around a cell but those that contain another one. Criteria don't count here.
  std::vector<ShapesByNeighbor> _smallestShapes;
  std::vector<Step> _steps;
  /// No walk gets further from its start, in rows or columns.
  int _reach = 0;

  std::vector<Place> _places;
  /// By place, a number made from the colour; 0 where nothing can match any more. Different colours hardly
  /// ever have the same.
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
  /// How many points each attempt has found.
  Attempts _found;
  /// The places that joined in this walk, and for each the attempts that it joined.
  std::vector<int> _joined;
  std::vector<Word> _joinedAttempts;
  std::vector<Build> _builds;
};
