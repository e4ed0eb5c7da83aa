/*
 * Implements boosters that are used on a target cell during play. Each announces its launch with a
 * package and then sends hit events that refer to that package: the line boosters hit the target
 * and the cells in their directions, the tile pop just the target.
 */
#include "level/match3/boosters/LineClearBooster.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/board/SquareLayout.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/hits/HitEvent.h"

void BoosterLaunchPackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("StartingPosition", StartingPosition);
}

LineClearBooster::LineClearBooster() {
  // Constructors run from base to subclass, each adding a part: "booster" becomes
  // "booster_line-clear" and then, for example, "booster_line-clear_horizontal".
  AppendId("line-clear");
  AddActivationType(Time::Mid);
}

bool LineClearBooster::Use(Time activationTime, const MidGameBoosterActivationInformation* input,
                           LevelCommunicationAccessor& comm, LevelWorkerAccessor& work,
                           LevelSequence* sequence, const std::string& referenceId) {
  if (!Booster::Use(activationTime, input, comm, work, sequence, referenceId)) return false;
  // Checked before anything is sent, so a refused booster leaves no launch package behind.
  if (!input || !input->Input || DirectionsToIterate.empty()) return false;
  Cell& target = *input->Input;
  auto package = MakePackage();
  package->StartingPosition = target.GetPosition();
  const std::string parentId = sequence->SendPackage(std::move(package), referenceId);

  auto& events = *comm.GetCommunicator<EventCommunicator>();
  const auto origin = std::make_shared<BoardEvent>();
  // `shared_from_this` requires that a `shared_ptr` owns the booster. The target gets group 0, and
  // all hits of this use share one origin event.
  HitEvent::SendThroughHitEvent(events, &target, shared_from_this(), origin, parentId, 0);
  const ICellRelationships& board = comm.GetCommunicator<BoardCommunicator>()->CellRelationships();
  for (const int direction : DirectionsToIterate) {
    // Restarts for each direction, so both arms count alike: the first cell returned to the left
    // and the first to the right both get 1, the second ones 2.
    int group = 0;
    for (Cell* cell : board.GetAllHitCellsInDirection(target, direction, false)) {
      HitEvent::SendThroughHitEvent(events, cell, shared_from_this(), origin, parentId, ++group);
    }
  }
  return true;
}

HorizontalLineClearBooster::HorizontalLineClearBooster() {
  AppendId("horizontal");
  DirectionsToIterate = {SquareDirection::Left, SquareDirection::Right};
}

VerticalLineClearBooster::VerticalLineClearBooster() {
  AppendId("vertical");
  DirectionsToIterate = {SquareDirection::Top, SquareDirection::Bottom};
}

TilePopBooster::TilePopBooster() {
  AppendId("tile-pop");
  AddActivationType(Time::Mid);
}

bool TilePopBooster::Use(Time activationTime, const MidGameBoosterActivationInformation* input,
                         LevelCommunicationAccessor& comm, LevelWorkerAccessor& work, LevelSequence* sequence,
                         const std::string& referenceId) {
  if (!Booster::Use(activationTime, input, comm, work, sequence, referenceId)) return false;
  if (!input || !input->Input) return false;
  auto package = std::make_shared<TilePopBoosterLaunchPackage>();
  package->StartingPosition = input->Input->GetPosition();
  const std::string parentId = sequence->SendPackage(std::move(package), referenceId);
  // Unlike a line clear, this single hit is sent without an origin event.
  HitEvent::SendThroughHitEvent(*comm.GetCommunicator<EventCommunicator>(), input->Input, shared_from_this(),
                                nullptr, parentId, 0);
  return true;
}
