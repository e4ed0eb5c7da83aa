/*
 * Runs the collectors that are delivered by reaching a zone, and the zones themselves. When a
 * cascade settles, a collector first checks whether the front customer still accepts it. If not,
 * it leaves the board; if so, it is cleared once its cell also holds a zone. Zones respond to the
 * same event, and to the start of the game, by reporting their outline for display.
 */
#include "level/rules/elements/HarvestCollector.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/cascade/AfterCascadeSettleEventMechanic.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/match3/stages/OrderModule.h"
#include "level/rules/obstacles/ObstaclePackages.h"

HarvestZone::HarvestZone() {
  AppendId("harvest-zone");
  // A collector looks for the zone in its own cell, so the two must be able to share one.
  SetLayer<UnderlayLayer>();
}

bool HarvestZone::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor&,
                                          LevelSequence*) {
  // The cell is checked here because ReactToMechanicEvent dereferences it without a test.
  return ParentCell && (As<PreGameEvent>(&boardEvent) || As<CascadeSettleResponseEvent>(&boardEvent));
}

void HarvestZone::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                       LevelCommunicationAccessor& comm, LevelSequence* seq) {
  const ICellRelationships& board = comm.GetCommunicator<BoardCommunicator>()->CellRelationships();
  // Rebuilt for each event; otherwise directions from earlier events would pile up.
  Borders.clear();
  for (const int direction : board.GetAllDirections()) {
    const Cell* beside = board.GetNeighborFromDirection(*ParentCell, direction);
    // A missing neighbour counts as a border, so a zone at the edge of the board is closed there
    // too. A zone cell without adjacent zone cells reports every direction.
    if (!beside || !beside->GetElement<HarvestZone>()) Borders.push_back(direction);
  }
  seq->SendPackage(std::make_shared<ZoneDisplayUpdate>(UniqueId, Borders),
                   boardEvent->UniquePackageContainerId);
}

void HarvestCollector::LoadAllData() {
  AddAbilityTag<CascadableTag>();
  AddAbilityTag<TouchableTag>();
}

bool HarvestCollector::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor&,
                                               LevelSequence*) {
  return As<CascadeSettleResponseEvent>(&boardEvent);
}

void HarvestCollector::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                            LevelCommunicationAccessor& comm, LevelSequence* seq) {
  if (!ParentCell || ParentCell->IsBlockingTagForElement<CascadableTag>(*this) ||
      ParentCell->IsBlockingTagForElement<ClearableTag>(*this)) {
    return;
  }
  // Tested before the zone, so an unwanted collector exits even from a zone cell and isn't cleared
  // there.
  if (!IsStillNeededByCustomers(*comm.GetCommunicator<StageCommunicator>())) {
    Exit(*seq, *boardEvent);
  } else if (ParentCell->GetElement<HarvestZone>()) {
    Clear(comm, seq, boardEvent);
  }
}

void HarvestCollector::Exit(LevelSequence& seq, const BoardEvent& boardEvent) {
  // Keeps this element alive: the cell may hold the last reference.
  const CellElementPtr self = ParentCell->RemoveElement(this);
  seq.SendPackage(std::make_shared<HarvestCollectorExitUpdate>(UniqueId),
                  boardEvent.UniquePackageContainerId);
}

bool HarvestCollector::IsStillNeededByCustomers(const StageCommunicator& stage) const {
  const auto* orders = stage.GetModuleAs<OrderModule>();
  // Without an order module or an active customer, the collector counts as not needed and exits at
  // the next settle.
  return orders && !orders->ActiveCustomers.empty() &&
         orders->ActiveCustomers.front()->WouldAcceptDelivery(ElementOption(*this));
}

bool HarvestCollector::WillMoveToSameCellAsElements(const ICellRelationships& relations, const Cell& cell,
                                                    const std::vector<CellElement*>& elements) const {
  // Moves from one zone cell to another, or from outside into a zone, still go through the base
  // check.
  if (ParentCell && ParentCell->GetElement<HarvestZone>() && !cell.GetElement<HarvestZone>()) return false;
  return MatchThreeElement::WillMoveToSameCellAsElements(relations, cell, elements);
}

void HarvestCollectorExitUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("UniqueId", UniqueId);
}
