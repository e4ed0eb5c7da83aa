/*
 * Holds the board rules for a truck that travels over roads to a house, and for a crow that chases
 * it. The truck asks the road under it whether it may leave and the road in the target cell
 * whether it may enter. The crow acts on events: a hit clears it, while a post-response event
 * moves it one cell nearer or, next to the truck, makes it take a move and clear itself. These
 * rules work from ParentCell, so they depend on where each element currently stands.
 */
#include "level/rules/elements/Truck.h"

#include <algorithm>

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/elements/DirectionalExtension.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/match3/lifecycle/SinglePostEventsOnBoardMechanic.h"

House::House() {
  AppendId("house");
  SetLayer<UnderlayLayer>();
}

// Elements outside the main layer may share the cell. On the main layer a truck is the one
// exception.
bool House::AllowsElementOnSameCell(const CellElement& element) const {
  return !element.IsOnLayerKind(MainLayer::ClassKind) || As<Truck>(&element);
}

Road::Road() {
  AppendId("road");
  SetLayer<UnderlayLayer>();
}

// CanEnterFromCell and BuildAllPossibleVariants dereference this extension, so it has to be loaded
// before either is called.
void Road::LoadAllData() {
  AddExtension<ParallelDirectionalExtension>();
}

std::vector<CellElementPtr> Road::BuildAllPossibleVariants() const {
  return GetExtension<ParallelDirectionalExtension>()->BuildAllPossibleVariants();
}

// Tests the direction from the road's own cell to the other cell, so the same check serves for
// leaving and for entering. The road must be on a cell. Without a direction set, it lets nothing
// through.
bool Road::CanEnterFromCell(const ICellRelationships& board, const Cell& cell) const {
  const auto& line = GetExtension<ParallelDirectionalExtension>()->Direction;
  return line && line->Contains(board.GetDirectionOfNeighbor(*ParentCell, cell));
}

void Truck::LoadAllData() {
  AddAbilityTag<TouchableTag>();
  AddAbilityTag<CascadableTag>();
}

// A truck that is off the board or on a cell without a road is not restricted here.
bool Truck::DoesTheRoadAllowMovementToCell(const ICellRelationships& board, const Cell& cell) const {
  const Road* road = ParentCell ? ParentCell->GetElement<Road>() : nullptr;
  return !road || road->CanEnterFromCell(board, cell);
}

// Both ends must agree: first the road being left, then the target. The first house or road among
// the elements decides, and a target with neither is refused. A truck already on a house is
// refused every move.
bool Truck::WillMoveToSameCellAsElements(const ICellRelationships& relations, const Cell& cell,
                                         const std::vector<CellElement*>& elements) const {
  if (IsOnAHouse() || !DoesTheRoadAllowMovementToCell(relations, cell)) return false;
  for (const CellElement* element : elements) {
    if (As<House>(element)) return true;
    if (const auto* road = As<Road>(element))
      return !ParentCell || road->CanEnterFromCell(relations, *ParentCell);
  }
  return false;
}

bool Crow::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor&,
                                   LevelSequence*) {
  return ParentCell && !ParentCell->IsBlockingTagForElement<ClearableTag>(*this) &&
         (As<HitEvent>(&boardEvent) || As<PostResponseEvent>(&boardEvent));
}

void Crow::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                LevelCommunicationAccessor& comm, LevelSequence* seq) {
  // A hit takes precedence over walking: the crow is cleared and does not move on this event.
  if (As<HitEvent>(boardEvent.get())) {
    Clear(comm, seq, boardEvent);
    return;
  }
  const ICellRelationships& board = comm.GetCommunicator<MatchThreeBoardCommunicator>()->CellRelationships();
  const auto& cells = board.GetAllCells();
  const auto truck = std::ranges::find_if(cells, [](const Cell* cell) { return cell->GetElement<Truck>(); });
  if (truck == cells.end()) return;
  Cell* next = FindNextCell(board, **truck);
  // FindNextCell returns the crow's own cell when it is stuck, so it waits for the next event.
  if (next == ParentCell) return;
  if (next != *truck) {
    MoveTo(*next, *boardEvent, comm, *seq);
    return;
  }
  auto& moves = *comm.GetCommunicator<MoveLimitCommunicator>();
  // With no moves left nothing is subtracted or sent, but the crow is still cleared below.
  if (moves.GetMoves() > 0) {
    moves.GetMoveModule()->SubtractOneMove();
    auto update = std::make_shared<MoveUpdate>();
    // Read after the subtraction, so the package carries the remaining count: 5 moves become 4.
    update->Moves = moves.GetMoves();
    seq->SendPackage(std::move(update), boardEvent->UniquePackageContainerId);
  }
  Clear(comm, seq, boardEvent);
}

Cell* Crow::FindNextCell(const ICellRelationships& board, const Cell& truck) const {
  Cell* nearest = ParentCell;
  float distance = board.GetDistanceBetweenCells(*ParentCell, truck);
  for (Cell* cell : board.GetAllNeighbors(*ParentCell)) {
    const CellElement* occupant = cell->GetElementOnLayer(*AllowedLayer);
    const auto* falling = cell->GetActiveTag<CascadableTag>();
    // Skips an occupied cell unless its occupant is the very element that carries the active
    // cascadable tag, because MoveTo swaps that occupant into the crow's old cell.
    if (!cell->IsElementAllowedOnCell(board, *this, true) ||
        (occupant && (!falling || falling->Element != occupant))) {
      continue;
    }
    if (cell == &truck) return cell;
    const float fromHere = board.GetDistanceBetweenCells(*cell, truck);
    // Only a strictly smaller distance counts. From distance 3, a neighbour at 3 is skipped and
    // one at 2 is taken, so the crow cannot wander between equal cells.
    if (fromHere >= distance) continue;
    nearest = cell;
    distance = fromHere;
  }
  return nearest;
}

void Crow::MoveTo(Cell& cell, const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                  LevelSequence& seq) {
  // Both swapped elements get this same new tick, which marks them as moved together.
  const int tick = ++comm.GetCommunicator<MatchThreeBoardCommunicator>()->MovementTick;
  // Kept before the removal, since the crow's parent cell changes during the swap.
  Cell& start = *ParentCell;
  // Both elements are taken off before either is added, so the two never share a cell on this
  // layer.
  const CellElementPtr other = cell.RemoveElement(cell.GetElementOnLayer(*AllowedLayer));
  const CellElementPtr self = start.RemoveElement(this);
  cell.AddElement(self);
  MovementTick = tick;
  if (other) {
    start.AddElement(other);
    static_cast<MatchThreeElement&>(*other).MovementTick = tick;
  }
  // The step is reported as a successful swap of two positions, even when the target cell was
  // empty.
  auto swap = std::make_shared<SwapUpdatePackage>();
  swap->FirstCell = start.GetPosition();
  swap->SecondCell = cell.GetPosition();
  swap->IsSuccessfulSwap = true;
  auto package = std::make_shared<UpdatePackage>();
  package->AddToGroup(std::move(swap));
  seq.SendPackage(std::move(package), boardEvent.UniquePackageContainerId);
}
