/*
 * Fills empty cells tick by tick until a tick produces no step. In each tick every empty,
 * unblocked cell starts a Self search, which tries the cell's generator and then becomes a Forward
 * search against the direction of movement. An obstacle splits a Forward search into Diagonal
 * ones. A piece that moves leaves an empty cell, which starts its own search in the same tick.
 * Searches that end stay in memory until the next tick, because others follow their connections to
 * find the searches that took over.
 */
#include "level/match3/cascade/CascadeCellPullExtension.h"

#include <algorithm>
#include <deque>

#include "level/match3/board/EdgeRules.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/cascade/CascadingElementGenerator.h"

namespace {
// The values index the lists in _active, so they have to stay 0 to 2.
enum PullBroadcasterType { Forward = 0, Diagonal = 1, Self = 2 };
}

/// Search for a piece that can fill an empty cell (the origin). Examines one position after the other (the
/// radar) for a piece that can be pulled from there.
struct CascadeCellPullExtension::PullBroadcaster {
  /// Returns the target position of a piece found by the radar. Returns nothing if a diagonal search may not
  /// fill that position.
  std::optional<CellPosition> CalculatePullPosition() const {
    const CellPosition pull = RadarPosition + PullStep;
    if (BroadcasterType == Diagonal && !MayFill(pull)) return std::nullopt;
    return pull;
  }
  bool MayFill(CellPosition position) const {
    return std::find(ValidOriginPosition.begin(), ValidOriginPosition.end(), position) !=
           ValidOriginPosition.end();
  }
  void AddOriginsOf(const PullBroadcaster& other) {
    for (CellPosition origin : other.ValidOriginPosition) {
      if (!MayFill(origin)) ValidOriginPosition.push_back(origin);
    }
  }

  PullBroadcasterType BroadcasterType = Self;
  // UseAll drops a dead search from its list. The object itself remains, since Connections and
  // Visitors may still point to it.
  bool IsDead = false;
  CellPosition OriginPosition;
  CellPosition RadarPosition;
  /// RadarStep leads to the next radar position, PullStep from the radar position to the position that is
  /// filled.
  CellPosition RadarStep;
  CellPosition PullStep;
  /// Landing position of a piece that crosses a gap.
  CellPosition LastValidPullPosition;
  // Empty cells this search may serve: its own origin and those taken over from other searches.
  // Only a Diagonal search is restricted to them.
  std::vector<CellPosition> ValidOriginPosition;
  /// Searches that replaced this one.
  std::vector<PullBroadcaster*> Connections;
};

/// Runs the cascade, and keeps its tables for the next run.
class CascadeCellPullExtension::Search {
 public:
  std::shared_ptr<Results> Run(ICascadeAccessor& cascade, MatchThreeBoardCommunicator& board,
                               bool doesFallThroughHoles) {
    _relations = &board.CellRelationships();
    // Fast path: the last run of a cascade usually finds the board full.
    if (std::ranges::all_of(_relations->GetAllCells(),
                            [](const Cell* cell) { return cell->HasElementOnLayer<MainLayer>(); })) {
      // all_of is also true for an empty range, so a board without cells ends here too.
      return cascade.MakeEmptyResults();
    }
    _cascade = &cascade;
    // Throws std::bad_cast if the layout has no edge rules.
    _edges = &dynamic_cast<const IEdgeRulesLayout&>(board.Layout()).GetEdges();
    _doesFallThroughHoles = doesFallThroughHoles;
    const std::shared_ptr<Results> results = cascade.MakeEmptyResults();
    // Has to exist before ReadCells, which passes it to the generators.
    _info = cascade.BuildGenerationInformation();
    ReadDirections();
    ReadCells();
    for (;;) {
      _tick = ++board.MovementTick;
      const std::shared_ptr<InnerResults> inner = cascade.MakeEmptyInnerResults();
      _inner = inner.get();
      RunTick();
      if (inner->Steps.empty()) break;
      results->Add(*inner);
    }
    // Takes back the last tick, in which nothing happened. Starting at 7, two ticks with steps use
    // 8 and 9, the empty one uses 10, and the counter ends at 9.
    --board.MovementTick;
    return results;
  }

 private:
  /// State of a position. Blocks and generators are read at the start of the run.
  struct Place {
    ::Cell* Cell = nullptr;
    CascadingElementGenerator* Generator = nullptr;
    bool IsBlocked = false;
    // Order in which pieces follow each other through this place. Reset at the start of a run, not
    // of a tick.
    int FlowNumber = 0;
    /// Searches that started at this cell in the current sweep.
    std::vector<PullBroadcaster*> Visitors;
    uint64_t VisitedInSweep = 0;
  };

  /// A path that avoids an obstacle on one side.
  struct DiagonalWay {
    CellPosition FirstRadarStep;
    CellPosition PullStep;
  };

  // Uses the neighbor of the default position as an offset, which relies on a direction meaning
  // the same step everywhere.
  CellPosition StepOf(int direction) const {
    return _relations->GetNeighboringPositionFromDirection(CellPosition(), direction);
  }

  void ReadDirections() {
    const int movement = _cascade->GetActiveMovementDirection();
    _movementStep = StepOf(movement);
    _searchStep = StepOf(_relations->GetOpposingDirection(movement));
    _diagonalWays.clear();
    const std::vector<int> neighboring = _relations->GetNeighboringDirections(movement);
    // Without exactly two neighboring directions there are no diagonal ways, and pieces move only
    // straight.
    if (neighboring.size() != 2) return;
    for (int pull : neighboring) {
      for (int side : _relations->GetNeighboringDirections(pull)) {
        if (side == movement) continue;
        // Chosen so that the first pull ends directly behind the obstacle. With eight directions
        // and movement down, the pull down-left has the side left, so the radar starts to the
        // right of the obstacle. From there, down-left leads to the cell below the obstacle.
        _diagonalWays.push_back({StepOf(_relations->GetOpposingDirection(side)), StepOf(pull)});
        break;
      }
    }
  }

  void ReadCells() {
    const std::vector<Cell*>& cells = _relations->GetAllCells();
    _lowest = cells.empty() ? CellPosition() : cells.front()->GetPosition();
    CellPosition highest = _lowest;
    for (const Cell* cell : cells) {
      const CellPosition position = cell->GetPosition();
      _lowest = {std::min(_lowest.A, position.A), std::min(_lowest.B, position.B)};
      highest = {std::max(highest.A, position.A), std::max(highest.B, position.B)};
    }
    // Both ends are included, hence the added 1: cells from (2, 1) to (5, 4) give a span of (4, 4)
    // and 16 places.
    _span = highest - _lowest + CellPosition{1, 1};
    _places.resize(static_cast<size_t>(_span.A) * static_cast<size_t>(_span.B));
    // Places are reused from the last run, so old cells must be cleared. VisitedInSweep can stay,
    // because _sweep keeps growing across runs and old values no longer match.
    for (Place& place : _places) {
      place.Cell = nullptr;
      place.FlowNumber = 0;
    }
    for (Cell* cell : cells) {
      Place& place = *FindPlace(cell->GetPosition());
      place.Cell = cell;
      place.IsBlocked = cell->IsBlockingTagOnLayer<CascadableTag>(MainLayer::ClassKind);
      place.Generator = As<CascadingElementGenerator>(cell->GetElementOnLayer<GeneratorLayer>());
      if (place.Generator && !place.Generator->CanGenerateElement(*_info)) place.Generator = nullptr;
    }
  }

  /// Returns null if the position is outside the table. `FindCellPlace` also returns null if there is no
  /// cell.
  Place* FindPlace(CellPosition position) {
    // Checked for negative values before the conversion to size_t. With the lowest position (2, 1)
    // and a span of (4, 4), position (3, 2) has the offset (1, 1) and the index 1 * 4 + 1 = 5.
    const CellPosition offset = position - _lowest;
    if (offset.A < 0 || offset.A >= _span.A || offset.B < 0 || offset.B >= _span.B) return nullptr;
    return &_places[static_cast<size_t>(offset.A) * static_cast<size_t>(_span.B) +
                    static_cast<size_t>(offset.B)];
  }
  Place* FindCellPlace(std::optional<CellPosition> position) {
    Place* place = position ? FindPlace(*position) : nullptr;
    return place && place->Cell ? place : nullptr;
  }
  static bool IsVacant(const Place* place) {
    return place && !place->IsBlocked && !place->Cell->HasElementOnLayer<MainLayer>();
  }

  void RunTick() {
    _numberOfBroadcasters = 0;
    for (const Cell* cell : _relations->GetAllCells()) {
      // The check for a piece comes first, because most cells are full.
      if (!cell->HasElementOnLayer<MainLayer>() && IsVacant(FindPlace(cell->GetPosition())))
        AddSelf(cell->GetPosition());
    }
    while (HasAny(Forward) || HasAny(Diagonal) || HasAny(Self)) {
      // A new sweep is needed when diagonal moves have emptied further cells. By then all searches
      // of the previous sweep have ended, so none of them can take over another search.
      ++_sweep;
      while (HasAny(Forward) || HasAny(Self)) {
        // Straight searches run until none is left, so they take precedence over diagonal ones. In
        // the first round this list is empty, and all Self searches mark their cells before a
        // Forward search can meet them.
        UseAll(Forward);
        UseAll(Self);
      }
      while (HasAny(Diagonal)) UseAll(Diagonal);
    }
  }

  bool HasAny(PullBroadcasterType type) const { return !_active[type].empty(); }

  /// Runs each search of this type once. Searches that are added meanwhile run next time.
  void UseAll(PullBroadcasterType type) {
    std::vector<PullBroadcaster*>& list = _active[type];
    const size_t count = list.size();
    size_t alive = 0;
    // Uses indexes, because a search may append to the lists while it runs. Survivors move to the
    // front: if the second of four dies, alive is 3 and one slot is erased. Entries appended
    // behind count are kept.
    for (size_t i = 0; i < count; ++i) {
      PullBroadcaster* broadcaster = list[i];
      Use(*broadcaster);
      if (!broadcaster->IsDead) list[alive++] = broadcaster;
    }
    list.erase(list.begin() + static_cast<ptrdiff_t>(alive), list.begin() + static_cast<ptrdiff_t>(count));
  }

  void Use(PullBroadcaster& broadcaster) {
    const CellPosition radar = broadcaster.RadarPosition;
    Place* place = FindCellPlace(radar);
    // A Self search begins on a cell of the board, so place is not null here.
    if (broadcaster.BroadcasterType == Self) Visit(broadcaster, *place);
    if (!place) {
      if (!IsGapOpen(broadcaster)) HandleBlock(broadcaster);
    } else if (const auto* falling = place->Cell->GetActiveTag<CascadableTag>()) {
      AttemptMove(broadcaster, static_cast<MatchThreeElement&>(*falling->Element));
    } else if (IsVacant(place)) {
      // Forward and Diagonal searches also try the generators of empty cells that they cross.
      AttemptGeneration(broadcaster, *place);
    } else {
      HandleBlock(broadcaster);
    }
    if (!broadcaster.IsDead) CheckBounds(broadcaster);
    if (!broadcaster.IsDead) FinishUse(broadcaster, place);
  }

  void AttemptMove(PullBroadcaster& broadcaster, MatchThreeElement& element) {
    // The piece has already moved in this tick. Ending the search here keeps it from moving twice.
    if (element.MovementTick == _tick) {
      broadcaster.IsDead = true;
      return;
    }
    std::optional<CellPosition> pull = broadcaster.CalculatePullPosition();
    // The piece stands behind a gap, so it lands on the last cell seen before the gap. With rows
    // growing in the direction of movement, an empty cell in row 5, gaps in rows 4 and 3 and a
    // piece in row 2, the pull position is row 3, but the piece lands in row 5.
    if (broadcaster.BroadcasterType == Forward && !FindCellPlace(pull))
      pull = broadcaster.LastValidPullPosition;
    Place* target = FindCellPlace(pull);
    if (!IsVacant(target) || !target->Cell->IsElementAllowedOnCell(*_relations, element, true)) {
      HandleBlock(broadcaster);
      return;
    }
    // Bound before the drop, because the element belongs to another cell afterwards.
    Cell& from = *element.ParentCell;
    _cascade->DropElement(*_inner, from, *target->Cell)->OptionalCascadeFlowNumber = target->FlowNumber;
    broadcaster.IsDead = true;
    // Lets a whole column advance in one tick. With pieces in rows 0 to 2 above an empty row 3,
    // the piece in row 2 drops first with flow number 0, then row 1 follows with 1 and row 0 with
    // 2.
    AddSelf(from.GetPosition());
    int& flowBehind = FindPlace(from.GetPosition())->FlowNumber;
    flowBehind = std::max(target->FlowNumber, flowBehind) + 1;
  }

  /// If the generator returns nothing, the search continues elsewhere.
  void AttemptGeneration(PullBroadcaster& broadcaster, const Place& place) {
    if (!place.Generator) return;
    const auto step = _cascade->GenerateElement(*_inner, *place.Generator, *_info);
    if (!step) return;
    step->OptionalCascadeFlowNumber = place.FlowNumber;
    broadcaster.IsDead = true;
  }

  bool IsGapOpen(const PullBroadcaster& broadcaster) {
    if (!_doesFallThroughHoles) return false;
    const std::optional<CellPosition> pull = broadcaster.CalculatePullPosition();
    // The edge rules are asked only at the border between a cell and a gap. Inside a gap the
    // search simply goes on. The order also matters for a Diagonal search without a pull position,
    // for which *pull must not be read.
    return !FindCellPlace(pull) || _edges->DoesFallBetween(broadcaster.RadarPosition, *pull);
  }

  void HandleBlock(PullBroadcaster& broadcaster) {
    // Other types carry on past the obstacle. A Diagonal search may still find a piece for an
    // origin further along.
    if (broadcaster.BroadcasterType == Forward) SwitchToDiagonals(broadcaster, broadcaster.RadarPosition);
  }

  void CheckBounds(PullBroadcaster& broadcaster) {
    const Point size = _relations->GetConstraintsOfBoard();
    const CellPosition radar = broadcaster.RadarPosition;
    if (radar.A >= 0 && radar.A <= size.Y && radar.B >= 0 && radar.B <= size.X) return;
    if (broadcaster.BroadcasterType == Forward) {
      // The radar has left the board, so the position before it serves as the obstacle. A Forward
      // search always has a pull position, which permits the dereference.
      SwitchToDiagonals(broadcaster, *broadcaster.CalculatePullPosition());
    } else {
      broadcaster.IsDead = true;
    }
  }

  void FinishUse(PullBroadcaster& broadcaster, const Place* place) {
    if (broadcaster.BroadcasterType == Self) {
      const CellPosition origin = broadcaster.OriginPosition;
      SwitchTo(broadcaster, Add(Forward, origin, origin + _searchStep, _searchStep, _movementStep));
    } else if (broadcaster.BroadcasterType == Forward && place && place->VisitedInSweep == _sweep) {
      // The empty cell ahead has a search of its own in this sweep, which continues in the same
      // direction.
      Kill(broadcaster, *place);
    } else {
      broadcaster.RadarPosition = broadcaster.RadarPosition + broadcaster.RadarStep;
      ValidatePull(broadcaster);
    }
  }

  void ValidatePull(PullBroadcaster& broadcaster) {
    const std::optional<CellPosition> pull = broadcaster.CalculatePullPosition();
    if (FindCellPlace(pull)) broadcaster.LastValidPullPosition = *pull;
  }

  PullBroadcaster& Add(PullBroadcasterType type, CellPosition origin, CellPosition radar,
                       CellPosition radarStep, CellPosition pullStep) {
    // Objects of earlier ticks are reused, so each field has to be set again below. Growing a
    // deque at its end leaves references to its elements valid.
    if (_numberOfBroadcasters == _broadcasters.size()) _broadcasters.emplace_back();
    PullBroadcaster& broadcaster = _broadcasters[_numberOfBroadcasters++];
    broadcaster.BroadcasterType = type;
    broadcaster.IsDead = false;
    broadcaster.OriginPosition = broadcaster.LastValidPullPosition = origin;
    broadcaster.RadarPosition = radar;
    broadcaster.RadarStep = radarStep;
    broadcaster.PullStep = pullStep;
    broadcaster.ValidOriginPosition.assign(1, origin);
    broadcaster.Connections.clear();
    ValidatePull(broadcaster);
    _active[type].push_back(&broadcaster);
    return broadcaster;
  }
  void AddSelf(CellPosition position) { Add(Self, position, position, {}, {}); }

  void SwitchTo(PullBroadcaster& old, PullBroadcaster& next) {
    // Hands over the origins, so that a later diagonal search can fill any empty cell of the
    // column and not just the nearest one.
    next.AddOriginsOf(old);
    old.IsDead = true;
    old.Connections.push_back(&next);
  }
  void SwitchToDiagonals(PullBroadcaster& old, CellPosition obstacle) {
    // If there are no diagonal ways, the search ends here without a successor.
    old.IsDead = true;
    for (const DiagonalWay& way : _diagonalWays) {
      SwitchTo(old,
               Add(Diagonal, old.OriginPosition, obstacle + way.FirstRadarStep, _movementStep, way.PullStep));
    }
  }

  void Visit(PullBroadcaster& broadcaster, Place& place) {
    // Clears lists of an earlier sweep only when the cell is visited again, which saves a pass
    // over all places.
    if (place.VisitedInSweep != _sweep) place.Visitors.clear();
    place.VisitedInSweep = _sweep;
    place.Visitors.push_back(&broadcaster);
  }

  /// Merges this search into that of the empty cell ahead, so that a column of empty cells has a single
  /// search.
  void Kill(PullBroadcaster& broadcaster, const Place& ahead) {
    // The search ahead may itself have been replaced, so the origins go to the searches at the end
    // of its connections, for instance to both diagonals. With rows 3 to 5 empty and rows growing
    // in the direction of movement, the search from row 3 ends up with the origins 3, 4 and 5,
    // whichever search merges first.
    for (PullBroadcaster* visitor : ahead.Visitors) FindLeafConnections(*visitor, broadcaster.Connections);
    for (PullBroadcaster* leaf : broadcaster.Connections) leaf->AddOriginsOf(broadcaster);
    broadcaster.IsDead = true;
  }

  static void FindLeafConnections(PullBroadcaster& broadcaster, std::vector<PullBroadcaster*>& leaves) {
    if (broadcaster.Connections.empty()) leaves.push_back(&broadcaster);
    for (PullBroadcaster* next : broadcaster.Connections) FindLeafConnections(*next, leaves);
  }

  ICascadeAccessor* _cascade = nullptr;
  // These pointers are set by Run and are meant for that run only.
  const ICellRelationships* _relations = nullptr;
  const EdgeRules* _edges = nullptr;
  bool _doesFallThroughHoles = true;
  std::shared_ptr<GenerationInformation> _info;
  InnerResults* _inner = nullptr;
  int _tick = 0;
  uint64_t _sweep = 0;

  CellPosition _movementStep;
  CellPosition _searchStep;
  std::vector<DiagonalWay> _diagonalWays;

  std::vector<Place> _places;
  CellPosition _lowest;
  CellPosition _span;

  /// The searches of a tick. A deque, because they contain pointers to each other.
  std::deque<PullBroadcaster> _broadcasters;
  size_t _numberOfBroadcasters = 0;
  /// The active searches of each type, in order of execution.
  std::array<std::vector<PullBroadcaster*>, 3> _active;
};

CascadeCellPullExtension::CascadeCellPullExtension() : _search(std::make_unique<Search>()) {
  AddRequiredCommunicator<MatchThreeBoardCommunicator>();
}

// Defined here because unique_ptr needs the complete type Search to delete it, and the header only
// declares it.
CascadeCellPullExtension::~CascadeCellPullExtension() = default;

std::shared_ptr<CascadeResults> CascadeCellPullExtension::DoSteps() {
  // CascadeAccessor has to be set before this call, as it is dereferenced without a check.
  return _search->Run(*CascadeAccessor, *GetCommunicator<MatchThreeBoardCommunicator>(),
                      DoesFallThroughHoles);
}
