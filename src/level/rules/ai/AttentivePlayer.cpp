/*
 * Rates swaps by the level's goal and returns them as scored moves. ScoreOf rates the events of a
 * swap by match size, wanted pieces and obstacles reached; ScoreOfWays adds how much nearer the
 * transported items get to their ends. ComputeAllPossibleMoves refreshes the stage, the board and
 * the item lists on each call, and has to do so before scoring, since the other methods read them
 * from the fields. The board isn't changed, so places after a swap are worked out by exchanging
 * the two swapped cells.
 */
#include "level/rules/ai/AttentivePlayer.h"

#include <algorithm>
#include <set>

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/board/SquareLayout.h"
#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/input/SwapLevelValidationWorker.h"
#include "level/match3/matching/MatchEvent.h"
#include "level/match3/stages/OrderModule.h"
#include "level/rules/boss/BossModule.h"
#include "level/rules/elements/GatherCollector.h"
#include "level/rules/elements/HarvestCollector.h"
#include "level/rules/obstacles/ElementFarm.h"
#include "level/rules/obstacles/FrostSpread.h"
#include "level/rules/session/KQSessionProfile.h"

namespace {

/// Scores moves by the level's goal: collecting wanted pieces, removing obstacles, and clearing the path of
/// items that have to be transported.
class AttentiveScorer : public IAiMoveScorer {
 public:
  Moves ComputeAllPossibleMoves(ILevelSessionAccessor& accessor) override {
    const auto* stage = accessor.GetCommunicator<StageCommunicator>();
    _orders = stage->GetModuleAs<OrderModule>();
    const auto* boss = stage->GetModuleAs<BossModule>();
    _boss = boss ? &boss->ActiveBoss : nullptr;
    _board = &accessor.GetCommunicator<BoardCommunicator>()->CellRelationships();
    const auto* setup = dynamic_cast<const KQSessionSetup*>(accessor.GetSessionSetup().get());
    FindCarried();
    Moves moves;
    for (const SwapMoveResult& result :
         accessor.GetWorker<SwapLevelValidationWorker>()->GetAllPossibleMoves({}, true)) {
      std::vector<Cell*> cells;
      for (const CellElementPtr& element : result.SwappedElements) cells.push_back(element->ParentCell);
      // The events count the same for both directions of a swap; only the part from ScoreOfWays
      // depends on the order of the cells.
      int score = 0;
      for (const auto& event : result.Events) score += ScoreOf(*event, cells);
      const bool isPush = setup && setup->IsPushEnabled;
      AddMove(moves, result, cells, score, isPush);
      std::ranges::reverse(cells);
      // When the direction of the swap changes the fall direction, the reverse swap is a separate move.
      if (isPush) AddMove(moves, result, cells, score, isPush);
    }
    return moves;
  }

 private:
  using Cells = std::vector<Cell*>;

  void AddMove(Moves& moves, const SwapMoveResult& result, const Cells& cells, int score, bool isPush) const {
    auto move = std::make_shared<SwapAiMove>(cells);
    // In push levels the pieces fall from the first cell towards the second, so reversing the
    // cells reverses the fall.
    const int fall = isPush ? _board->GetDirectionOfNeighbor(*cells[0], *cells[1]) : SquareDirection::Bottom;
    move->Score = score + ScoreOfWays(result, cells, fall);
    moves.push_back(std::move(move));
  }

  bool IsWanted(const CellElement& element) const {
    const ElementOption option(element);
    // A boss takes precedence over orders; without either, nothing is wanted.
    if (_boss) return _boss->WouldBeHit(option);
    return _orders && std::ranges::any_of(_orders->ActiveCustomers, [&](const auto& customer) {
             return customer->WouldAcceptDelivery(option);
           });
  }

  static Cells FindMatchedCells(const MatchEvent& match, const Cells& swapped) {
    Cells cells;
    for (const auto& tag : match.Elements) {
      Cell* cell = tag->Element->ParentCell;
      // The board still has the state before the swap.
      if (cell == swapped[0] || cell == swapped[1]) cell = cell == swapped[0] ? swapped[1] : swapped[0];
      cells.push_back(cell);
    }
    return cells;
  }

  int ScoreOf(const AreaEvent& event, const Cells& swapped) const {
    const auto* match = As<MatchEvent>(&event);
    if (!match) return 40;
    // Three matched pieces give 3 points, four give 14 and five give 25, plus 10 for each wanted
    // one.
    int score = static_cast<int>(match->Elements.size()) * 11 - 30;
    // Being a set, it counts an obstacle beside two matched cells once.
    std::set<const CellElement*> reached;
    for (const auto& tag : match->Elements) score += IsWanted(*tag->Element) ? 10 : 0;
    for (const Cell* cell : FindMatchedCells(*match, swapped)) {
      for (const CellElement* element : cell->GetElements()) {
        if (!As<Tile>(element)) reached.insert(element);
      }
      for (const int side : SquareDirection::CrossDirections) {
        const Cell* beside = _board->GetNeighborFromDirection(*cell, side);
        const CellElement* element = beside ? beside->GetElementOnLayer<MainLayer>() : nullptr;
        if (element && !As<Tile>(element)) reached.insert(element);
      }
    }
    for (const CellElement* element : reached) {
      if (element->GetExtension<LayeredElementExtension>() || As<FrostSpread>(element)) score += 5;
      // Comes on top of the 5 above, so a layered element that is also wanted gives 15.
      if (As<ElementFarm>(element) || IsWanted(*element)) score += 10;
    }
    return score;
  }

  void FindCarried() {
    _carried.clear();
    _ends.clear();
    for (const Cell* cell : _board->GetAllCells()) {
      // Gathering carries the targets towards the collectors, harvesting carries the collectors
      // towards the zones.
      if (cell->GetElement<HarvestCollector>() || cell->GetElement<GatherTarget>()) _carried.push_back(cell);
      if (cell->GetElement<HarvestZone>() || cell->GetElement<GatherCollector>()) _ends.push_back(cell);
    }
  }

  /// Scores how much closer the transported items come to their targets by moving into the matched cells.
  int ScoreOfWays(const SwapMoveResult& result, const Cells& swapped, int fall) const {
    if (_carried.empty() || _ends.empty()) return 0;
    std::set<const Cell*> cleared;
    for (const auto& event : result.Events) {
      const auto* match = As<MatchEvent>(event.get());
      // The cleared cells are worked out for matches only, so a swap with any other event gets no
      // points for ways.
      if (!match) return 0;
      for (const Cell* cell : FindMatchedCells(*match, swapped)) cleared.insert(cell);
    }
    const CellPosition step = SquareDirection::TrueDirections[static_cast<size_t>(fall)];
    const auto moved = [&](const Cell* cell) {
      if (cell == swapped[0] || cell == swapped[1]) cell = cell == swapped[0] ? swapped[1] : swapped[0];
      CellPosition place = cell->GetPosition();
      // Each cleared cell further along the fall moves the item one step, even with other cells
      // between: two cleared cells below it give two steps. The walk ends where there is no
      // neighbour.
      for (const Cell* next = cell; (next = _board->GetNeighborFromDirection(*next, fall));) {
        if (cleared.contains(next)) place = {place.A + step.A, place.B + step.B};
      }
      return place;
    };
    const bool isGathering = _ends.front()->GetElement<GatherCollector>() != nullptr;
    int score = 0;
    for (const Cell* cell : _carried) {
      int before = 100;
      int after = 100;
      for (const Cell* end : _ends) {
        before = std::min(before, DistanceOf(cell->GetPosition(), end->GetPosition()));
        // Collectors in gathering can fall as well, so their new place counts; zones keep theirs.
        after = std::min(after, DistanceOf(moved(cell), isGathering ? moved(end) : end->GetPosition()));
      }
      // The bonus of 60 needs distance 1 in gathering, where the two stand side by side, and 0 in
      // harvesting, where the collector is in the zone. Going from 3 to 1 gives 2 * 15 + 60 = 90
      // in gathering and 30 in harvesting; moving one away costs 15.
      score += (before - after) * 15 + (after <= (isGathering ? 1 : 0) ? 60 : 0);
    }
    return score;
  }
  static int DistanceOf(CellPosition one, CellPosition other) {
    // A diagonal step counts as one, so offsets of 2 and 3 give 3.
    return std::max(std::abs(one.A - other.A), std::abs(one.B - other.B));
  }

  const OrderModule* _orders = nullptr;
  const Boss* _boss = nullptr;
  const ICellRelationships* _board = nullptr;
  std::vector<const Cell*> _carried, _ends;
};

}  // namespace

std::shared_ptr<IAiMoveScorer> AttentivePlayer::GetMoveScorer(const std::string&) {
  // Each call makes a new scorer, so callers don't share the fields that a computation fills.
  return std::make_shared<AttentiveScorer>();
}
