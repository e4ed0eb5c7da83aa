/*
 * Rates each valid swap, without making it, as a sum of points for what it would set off.
 * ComputeAllPossibleMoves gets the swaps from the validation worker and passes each to
 * ComputeScore, which goes through its events. For a match, the elements that would react are
 * gathered first; that list is then rated for powerups, for customers or a boss, and for distances
 * in the gather and harvest modes. The helpers that aren't static read the session through
 * _accessor, so it has to be set before they run.
 */
#include "level/rules/ai/AiAverageMoveScorer.h"

#include <algorithm>

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/input/SwapAiResponder.h"
#include "level/match3/stages/OrderModule.h"
#include "level/rules/boss/BossModule.h"
#include "level/rules/elements/GatherCollector.h"
#include "level/rules/elements/HarvestCollector.h"
#include "level/rules/modes/GatherModeSessionProfile.h"
#include "level/rules/modes/HarvestModeSessionProfile.h"
#include "level/rules/obstacles/ElementDispenser.h"
#include "level/rules/obstacles/ElementFarm.h"
#include "level/rules/powerups/ColorChangerPowerup.h"
#include "level/rules/powerups/ColorClearPowerup.h"
#include "level/rules/powerups/DoubleBurstPowerup.h"
#include "level/rules/session/KQSwapLevelValidationWorker.h"

namespace {

template <class T>
std::vector<Cell*> FindCellsWith(const ICellRelationships& board) {
  std::vector<Cell*> cells = board.GetAllCells();
  std::erase_if(cells, [](const Cell* cell) { return !cell->GetElement<T>(); });
  return cells;
}

// Both ends count and may come in either order.
bool IsBetween(int value, int one, int other) {
  return value >= std::min(one, other) && value <= std::max(one, other);
}

}  // namespace

IAiMoveScorer::Moves AiAverageMoveScorer::ComputeAllPossibleMoves(ILevelSessionAccessor& accessor) {
  _accessor = &accessor;
  // In push levels a swap and its reverse are two different moves.
  std::vector<int> directions;
  const auto* setup = dynamic_cast<const KQSessionSetup*>(accessor.GetSessionSetup().get());
  if (setup && setup->IsPushEnabled) {
    directions = accessor.GetCommunicator<BoardCommunicator>()->CellRelationships().GetAllMatchDirections();
  }
  Moves moves;
  for (const SwapMoveResult& result :
       accessor.GetWorker<KQSwapLevelValidationWorker>()->GetAllPossibleMoves(directions, true)) {
    auto move = std::make_shared<SwapAiMove>(
        std::vector<Cell*>{result.SwappedElements[0]->ParentCell, result.SwappedElements[1]->ParentCell});
    move->Score = ComputeScore(result);
    moves.push_back(std::move(move));
  }
  return moves;
}

int AiAverageMoveScorer::ComputeScore(const SwapMoveResult& move) const {
  int score = 0;
  for (const auto& event : move.Events) {
    if (As<MatchEvent>(event.get())) {
      score += ComputeScoreOfMatchEvent(std::static_pointer_cast<MatchEvent>(event), move.SwappedElements);
    } else if (As<SwapEvent>(event.get())) {
      score += ScoreComboLaunch;
    }
  }
  return score;
}

int AiAverageMoveScorer::ComputeScoreOfMatchEvent(const std::shared_ptr<MatchEvent>& match,
                                                  const Elements& swapped) const {
  const Elements hit = GetAllElementsHitByMatch(match, swapped);
  // The size of the match is the base: 4 pieces that reach one ColorChangerPowerup give 4 + 15 =
  // 19 before the stage and the mode add their part.
  return static_cast<int>(match->OriginalElements.size()) + ComputeScoreOfIndividualElements(hit) +
         ComputeScoreOfStageWithElements(hit) + ComputeImprovementOfMode(hit, swapped);
}

AiAverageMoveScorer::Elements AiAverageMoveScorer::GetAllElementsHitByMatch(
    const std::shared_ptr<MatchEvent>& match, const Elements& swapped) const {
  const auto& board = *_accessor->GetCommunicator<BoardCommunicator>();
  const auto hitBy = std::make_shared<const Elements>(swapped);
  Elements reached;
  const auto ask = [&](const std::vector<Cell*>& cells, HitType type) {
    for (Cell* cell : cells) {
      HitEvent hit(match);
      hit.HitType = type;
      hit.Cell = cell;
      hit.HitByElements = hitBy;
      for (const auto& layer : board.CellRelationships().GetAllLayers()) {
        CellElement* element = cell->GetElementOnLayer(layer->GetKind());
        // A cell can add several elements, one for each layer that would react.
        if (element && element->CanReactToMechanicEvent(hit, _accessor->GetCommunication(), nullptr))
          reached.push_back(element->shared_from_this());
      }
    }
  };
  std::vector<Cell*> matched;
  for (const auto& tag : match->Elements) matched.push_back(tag->Element->ParentCell);
  // Matched cells are asked as hit through and their neighbours as hit from beside, since an
  // element may react to one type and not to the other.
  ask(matched, HitType::Through);
  ask(MatchEvent::GetUniqueAdjacentNeighborsFromCells(matched, board), HitType::Adjacent);
  return reached;
}

int AiAverageMoveScorer::ComputeScoreOfIndividualElements(const Elements& hit) {
  int score = 0;
  for (const CellElementPtr& element : hit) {
    // The general Powerup test comes last, or it would also catch any kind above that derives from
    // it and give it just 5 points.
    if (As<ColorChangerPowerup>(element.get())) {
      score += ScoreFacePowerupLaunch;
    } else if (As<ColorClearPowerup>(element.get())) {
      score += ScoreSnowPowerupLaunch;
    } else if (As<DoubleBurstPowerup>(element.get())) {
      score += ScoreBombPowerupLaunch;
    } else if (As<Powerup>(element.get())) {
      score += ScoreAnyPowerupLaunch;
    }
  }
  return score;
}

// Takes a copy of the list because customers remove what they accept. A piece wanted by two
// customers gives its 5 points once, for the first in the list who still needs it.
int AiAverageMoveScorer::ComputeScoreOfStageWithElements(Elements hit) const {
  const auto& stage = *_accessor->GetCommunicator<StageCommunicator>();
  int score = 0;
  if (const auto* orders = stage.GetModuleAs<OrderModule>()) {
    for (const auto& customer : orders->ActiveCustomers) {
      score += ComputeScoreOfCharacterDelivery(
          [&](const ElementOption& option) { return customer->WouldAcceptDelivery(option); }, hit,
          customer->Order.GetAmountNeeded());
    }
  } else if (const auto* module = stage.GetModuleAs<BossModule>()) {
    const Boss& boss = module->ActiveBoss;
    score += ComputeScoreOfCharacterDelivery(
        [&](const ElementOption& option) { return boss.WouldBeHit(option); }, hit, boss.CurrentHealth);
  }
  return score;
}

int AiAverageMoveScorer::ComputeScoreOfCharacterDelivery(const AcceptanceTest& accepts, Elements& hit,
                                                         int amountNeeded) const {
  BoardLayout& board = _accessor->GetCommunicator<BoardCommunicator>()->Layout();
  int total = 0;
  const auto deliver = [&](const CellElementPtr& element) {
    if (!element || !accepts(ElementOption(*element))) return false;
    --amountNeeded;
    total += ScoreCustomerDelivery;
    return true;
  };
  // Goes from the back, so erasing shifts only elements that were already looked at. It stops once
  // the need is met: with 2 needed and 3 accepted pieces, two give 10 points and the third stays
  // for the next customer.
  for (size_t left = hit.size(); left > 0 && amountNeeded > 0; --left) {
    const CellElementPtr element = hit[left - 1];
    if (deliver(element)) {
      hit.erase(hit.begin() + static_cast<std::ptrdiff_t>(left) - 1);
    } else if (const auto* farm = As<ElementFarm>(element.get())) {
      // The piece that the farm would make counts as delivered and lowers the need, while the farm
      // stays in the list.
      deliver(farm->MakeElementToFarm(board));
    } else if (const auto* dispenser = As<ElementDispenser>(element.get())) {
      const CellElementPtr item = dispenser->MakeElementToDispense(board);
      if (item && accepts(ElementOption(*item))) {
        // Fewer layers give more points: with 3 hits for release, 3 layers give 2 * (3 + 1 - 3) =
        // 2 and 1 layer gives 6. The need stays unchanged, as nothing is delivered yet.
        total += ScoreFutureCustomerDelivery *
                 (dispenser->GetNumberOfHitsForRelease() + 1 -
                  dispenser->GetExtension<LayeredElementExtension>()->AmountOfLayers);
      }
    } else if (const auto* layers = element->GetExtension<LayeredElementExtension>()) {
      // Works on a copy, so the element on the board keeps its layers. The ids are rebuilt after
      // the change and before the acceptance test, which is to see the element without layers.
      const CellElementPtr lastLayer = element->Copy();
      lastLayer->GetExtension<LayeredElementExtension>()->AmountOfLayers = 0;
      lastLayer->RebuildVariantIds();
      // If it isn't accepted, the missing layers count: 1 left of 3 gives 2 points, a full element
      // 0.
      if (!deliver(lastLayer)) total += layers->Max - layers->AmountOfLayers;
    } else if (!As<Powerup>(element.get()) && !As<Tile>(element.get())) {
      // Unwanted tiles and powerups add nothing here; powerups get their points in
      // ComputeScoreOfIndividualElements.
      total += ScoreBreakObstacle;
    }
  }
  return total;
}

int AiAverageMoveScorer::ComputeImprovementOfMode(const Elements& hit, const Elements& swapped) const {
  const std::string& mode = _accessor->GetSessionSetup()->Id;
  const ICellRelationships& board = _accessor->GetCommunicator<BoardCommunicator>()->CellRelationships();
  if (mode == GatherModeSessionProfile::SessionId) {
    // Gathering adds up the counts of all targets, while harvesting below takes the best target
    // for each collector.
    return CalculateScoresByDistance(hit, swapped, FindCellsWith<GatherCollector>(board),
                                     FindCellsWith<GatherTarget>(board), false);
  }
  if (mode == HarvestModeSessionProfile::SessionId) {
    return CalculateScoresByDistance(hit, swapped, FindCellsWith<HarvestCollector>(board),
                                     FindCellsWith<HarvestZone>(board), true);
  }
  return 0;
}

int AiAverageMoveScorer::CalculateScoresByDistance(const Elements& hit, const Elements& swapped,
                                                   const std::vector<Cell*>& movers,
                                                   const std::vector<Cell*>& targets,
                                                   bool shouldChooseBestTarget) {
  // The swap runs along B when both cells share A, and along A otherwise.
  const bool sharesA = swapped[0]->ParentCell->GetPosition().A == swapped[1]->ParentCell->GetPosition().A;
  // Targets whose distance is mainly perpendicular to the swap don't count.
  const auto isAcross = [](int along, int across) { return across > along && across >= 1.25 * along; };
  int improvement = 0;
  for (const Cell* mover : movers) {
    const CellPosition from = mover->GetPosition();
    int value = 0;
    for (const Cell* target : targets) {
      const CellPosition to = target->GetPosition();
      const int byA = std::abs(from.A - to.A);
      const int byB = std::abs(from.B - to.B);
      // For a swap along B, a target 4 away in B and 5 in A is left out, as 5 >= 1.25 * 4; at 4
      // and 4 it counts. A target in the mover's own cell counts too, because 0 isn't greater than
      // 0.
      if (sharesA ? isAcross(byB, byA) : isAcross(byA, byB)) continue;
      int count = 0;
      for (const CellElementPtr& element : hit) {
        const CellPosition place = element->ParentCell->GetPosition();
        // A hit in the rectangle between mover and target gives 2. The next line adds 1 for each
        // of the two lines across the swap, through mover and target, that it lies on. If the swap
        // shares A, a hit at (1, 3) on the way from (1, 0) to (1, 3) gives 3, and one at (4, 3)
        // gives 1.
        if (IsBetween(place.A, from.A, to.A) && IsBetween(place.B, from.B, to.B)) count += 2;
        count += sharesA ? (place.B == from.B) + (place.B == to.B) : (place.A == from.A) + (place.A == to.A);
      }
      value = shouldChooseBestTarget ? std::max(value, count) : value + count;
    }
    improvement += value;
  }
  return improvement;
}
