/*
 * Makes an obstacle that answers the hit that removes it with hits on its own cell and the cells
 * around it. The reaction to the hit itself is left to the base class. The code here checks
 * afterwards whether the element still has a cell, and only if not sends the launch package and
 * the hits.
 */
#include "level/rules/obstacles/BurstClearObstacle.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/hits/HitEvent.h"
#include "level/rules/obstacles/ObstaclePackages.h"

void BurstClearObstacle::LoadAllData() {
  AddAbilityTag<ClearableTag>();
  AddBlockingTag<ClearableTag>();
  AddExtension<LayeredElementExtension>();
}

void BurstClearObstacle::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                              LevelCommunicationAccessor& comm, LevelSequence* seq) {
  if (!As<HitEvent>(boardEvent.get())) return;
  // Taken before the base class reacts, because ParentCell is null after a removal and the burst
  // still needs the position.
  Cell& cell = *ParentCell;
  LayeredElement::ReactToMechanicEvent(boardEvent, comm, seq);
  if (!ParentCell) Burst(cell, boardEvent->UniquePackageContainerId, comm, *seq);
}

void BurstClearObstacle::Burst(Cell& cell, const std::string& parentId, LevelCommunicationAccessor& comm,
                               LevelSequence& seq) {
  auto package = std::make_shared<BurstClearObstacleLaunchUpdate>();
  package->Element = ExportProfile();
  package->Position = cell.GetPosition();
  // The hits get this id, which ties them to the launch package and not to the hit that set it
  // off.
  const std::string launchId = seq.SendPackage(std::move(package), parentId);
  std::vector<Cell*> hit =
      comm.GetCommunicator<BoardCommunicator>()->CellRelationships().GetAllNeighbors(cell);
  hit.push_back(&cell);
  // All hits share an origin, so that the burst counts as one cause.
  HitEvent::SendHitEvents(*comm.GetCommunicator<EventCommunicator>(), HitType::Through, hit,
                          std::static_pointer_cast<RuleObject>(shared_from_this()), nullptr, launchId);
}
