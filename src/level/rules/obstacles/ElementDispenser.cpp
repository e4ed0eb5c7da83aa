/*
 * Collects hits and, once full, places new elements on cells of the board. Hits lower the layer
 * count, and at zero the dispenser stores the event in _originDispense and asks for a launch.
 * DoLaunchEffect then serves the waiting dispensers of the whole board in one pass, from one
 * shared list of candidate cells. DidQueueDispense lives in the board communicator, so dispensers
 * share it and don't queue a second launch beside a pending one. _didDispense and _originDispense
 * keep further hits out until the end of the turn.
 */
#include "level/rules/obstacles/ElementDispenser.h"

#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/match3/matching/MatchLoopingEvent.h"
#include "level/rules/elements/KQPlacementRulesBoardElement.h"
#include "level/rules/obstacles/ObstaclePackages.h"
#include "level/rules/powerups/KQBoardCommunicator.h"

namespace {

/// Returns the cells for new elements, best first.
std::vector<Cell*> FindCandidates(const BoardLayout& board) {
  std::vector<Cell*> cells = board.GetAllCells();
  // Shuffling comes first, because doing it later would destroy the order of priority.
  LevelSessionRandomManager::Shuffle(cells);
  cells = KQPlacementRulesBoardElement::ArrangeLocationsByPriority(cells);
  const auto rules = board.GetBoardElements().Get(ElementDispenser::BoardElementLink());
  const auto* placement = As<PlacementRulesBoardElement>(rules.get());
  return placement ? placement->ArrangeCellsByRules(cells) : cells;
}

bool IsValidCellToReceiveDispense(const Cell& cell, const CellElement& element) {
  if (const auto* tile = cell.GetElement<Tile>()) {
    // A tile that already contains the element to dispense is refused, as replacing it would bring
    // nothing new.
    if (ElementOption(*tile).ContainsElement(element)) return false;
  } else if (cell.HasElementOnLayer<MainLayer>()) {
    return false;
  }
  return !cell.IsBlockingTagForElement<ClearableTag>(element);
}

}  // namespace

void DispenserMovingFormElementUpdate::Describe(Fields& fields) {
  FormElementUpdatePackage::Describe(fields);
  fields("StartingPosition", StartingPosition);
}

void DispenserMovingTransformUpdate::Describe(Fields& fields) {
  TransformElementUpdatePackage::Describe(fields);
  fields("StartingPosition", StartingPosition);
  fields("EndingPosition", EndingPosition);
}

const std::string& ElementDispenser::BoardElementLink() {
  static const std::string link = PlacementRulesBoardElement::GetElementId() + "!dispenser";
  return link;
}

void ElementDispenser::LoadAllData() {
  auto& layers = *AddExtension<LayeredElementExtension>();
  // The count runs down to zero: for 3 hits it takes the values 3, 2, 1 and 0, and Max is 4.
  layers.Max = GetNumberOfHitsForRelease() + 1;
  layers.AmountOfLayers = GetNumberOfHitsForRelease();
}

bool ElementDispenser::IsFull() const {
  return GetExtension<LayeredElementExtension>()->AmountOfLayers < 1;
}

void ElementDispenser::SetLayers(int amount) {
  GetExtension<LayeredElementExtension>()->AmountOfLayers = amount;
  RebuildVariantIds();
}

bool ElementDispenser::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor&,
                                               LevelSequence*) {
  if (!ParentCell || ParentCell->IsBlockingTagForElement<ClearableTag>(*this)) return false;
  if (As<EndTurnEvent>(&boardEvent)) return true;
  // After queuing or dispensing, only the end of the turn is accepted. Before that, a dispenser
  // that is already full needs no further hit, as a MatchLoopingEvent is enough to start it.
  if (_didDispense || _originDispense) return false;
  return As<HitEvent>(&boardEvent) || (As<MatchLoopingEvent>(&boardEvent) && IsFull());
}

void ElementDispenser::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                            LevelCommunicationAccessor& comm, LevelSequence* seq) {
  if (As<EndTurnEvent>(boardEvent.get())) {
    _didDispense = false;
    _originDispense = nullptr;
    comm.GetCommunicator<KQBoardCommunicator>()->DidQueueDispense = false;
    LockLayers(false, *boardEvent, *seq);
    return;
  }
  if (As<HitEvent>(boardEvent.get()) && !IsFull()) {
    SetLayers(GetExtension<LayeredElementExtension>()->AmountOfLayers - 1);
    auto filled = std::make_shared<TransformElementUpdatePackage>(*this, *this, ParentCell->GetPosition());
    filled->IsALayerChange = true;
    filled->ReferencePrefixId = "clear";
    seq->SendPackage(std::move(filled), boardEvent->UniquePackageContainerId);
  }
  // The hit that takes the last layer arrives here with a count of zero, so it prepares the launch
  // in the same call.
  if (IsFull()) PrepareToDispense(boardEvent, comm);
}

void ElementDispenser::PrepareToDispense(const std::shared_ptr<BoardEvent>& boardEvent,
                                         LevelCommunicationAccessor& comm) {
  // Set before the early return, because DoLaunchEffect recognises waiting dispensers by it,
  // including those that send no launch themselves.
  _originDispense = boardEvent;
  // A single launch handles all dispensers that are full when it runs.
  if (std::exchange(comm.GetCommunicator<KQBoardCommunicator>()->DidQueueDispense, true)) return;
  LaunchEvent::SendLaunchEvent(
      *comm.GetCommunicator<EventCommunicator>(),
      {ParentCell, boardEvent, std::static_pointer_cast<ElementDispenser>(shared_from_this()),
       boardEvent->UniquePackageContainerId});
}

void ElementDispenser::DoLaunchEffect(const LaunchableItemInformation&, LevelSequence* seq,
                                      LevelCommunicationAccessor& comm) {
  auto& communicator = *comm.GetCommunicator<KQBoardCommunicator>();
  BoardLayout& board = communicator.Layout();
  std::vector<ElementDispenser*> ready;
  for (const Cell* cell : board.GetAllCells()) {
    auto* dispenser = cell->GetElement<ElementDispenser>();
    if (!dispenser || dispenser->_didDispense || !dispenser->_originDispense) continue;
    // Marked while collecting, so that a later launch in the same turn skips this dispenser. The
    // collection is finished before the first one dispenses, since dispensing changes the cells.
    dispenser->_didDispense = true;
    ready.push_back(dispenser);
  }
  if (!ready.empty()) {
    std::vector<Cell*> candidates = FindCandidates(board);
    for (ElementDispenser* dispenser : ready) {
      dispenser->Dispense(board, candidates, *seq);
      // Restored before LockLayers, so that the reset package is built from the new count.
      dispenser->SetLayers(dispenser->GetNumberOfHitsForRelease());
      dispenser->LockLayers(true, *dispenser->_originDispense, *seq);
    }
  }
  // From here on, a dispenser that fills up later in the turn can queue a new launch.
  communicator.DidQueueDispense = false;
}

void ElementDispenser::Dispense(BoardLayout& board, std::vector<Cell*>& candidates, LevelSequence& seq) {
  auto activation = std::make_shared<ActivateCellElementUpdate>();
  activation->CellElementId = UniqueId;
  const std::string id = seq.SendPackage(std::move(activation), _originDispense->UniquePackageContainerId);
  // The pool is this dispenser's own copy. With cells A, B and C, if A is refused and B is taken,
  // the next element starts at C, while the next dispenser still finds A and C in the candidates.
  std::vector<Cell*> pool = candidates;
  for (int i = 0; i < GetNumberOfElementsToDispenseOnEvent(); ++i) {
    const CellElementPtr element = MakeElementToDispense(board);
    if (!element) return;
    while (!pool.empty()) {
      Cell* cell = pool.front();
      pool.erase(pool.begin());
      auto package = PlaceOnCell(element, *cell, board);
      if (!package) continue;
      seq.SendPackage(std::move(package), id);
      std::erase(candidates, cell);
      break;
    }
  }
}

// Returns null and leaves the cell unchanged if the element can't go there. Otherwise the package
// tells one of two stories: a new element formed on the cell, or a tile transformed into the
// element.
std::shared_ptr<UpdatePackage> ElementDispenser::PlaceOnCell(const CellElementPtr& element, Cell& cell,
                                                             const BoardLayout& board) const {
  if (!IsValidCellToReceiveDispense(cell, *element)) return nullptr;
  if (cell.IsElementAllowedOnCell(board, *element, false)) {
    cell.AddElement(element);
    auto package = std::make_shared<DispenserMovingFormElementUpdate>();
    package->Location = cell.GetPosition();
    package->ElementToForm = element->ExportProfile();
    package->StartingPosition = ParentCell->GetPosition();
    return package;
  }
  // Holding the removed tile keeps it alive until the package has been built from it.
  const CellElementPtr tile = cell.RemoveElement<Tile>();
  if (!tile) return nullptr;
  cell.AddElement(element);
  auto package = std::make_shared<DispenserMovingTransformUpdate>(*tile, *element, cell.GetPosition());
  package->StartingPosition = ParentCell->GetPosition();
  package->EndingPosition = cell.GetPosition();
  return package;
}

void ElementDispenser::LockLayers(bool isLocked, const BoardEvent& boardEvent, LevelSequence& seq) const {
  auto package = std::make_shared<LayerLockUpdate>(*this, *this, ParentCell->GetPosition());
  package->IsALayerChange = true;
  package->ReferencePrefixId = "reset";
  package->IsLocked = isLocked;
  seq.SendPackage(std::move(package), boardEvent.UniquePackageContainerId);
}
