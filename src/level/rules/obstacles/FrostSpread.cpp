/*
 * Implements the frost overlay and the hint that announces it. A hit on frost first cancels the
 * controller's pending spread and then clears the frost. The zone outline is kept up to date from
 * CanReactToMechanicEvent, which compares the borders with the previous ones and refuses the event
 * afterwards.
 */
#include "level/rules/obstacles/FrostSpread.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/match3/matching/MatchLoopingEvent.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/obstacles/FrostController.h"
#include "level/rules/obstacles/ObstaclePackages.h"
#include "level/rules/obstacles/UnaffectedTag.h"

FrostSpread::FrostSpread() {
  AppendId("frost-spread");
  SetLayer<OverlayLayer>();
}

CellElementPtr FrostSpread::Copy() const {
  CellElementPtr copy = MatchThreeElement::Copy();
  static_cast<FrostSpread&>(*copy).Controller = Controller;
  return copy;
}

void FrostSpread::LoadAllData() {
  // ClearableTag is both an ability and a block: the frost itself can be cleared, while what it
  // covers is protected.
  AddAbilityTag<ClearableTag>();
  AddBlockingTag<CascadableTag>();
  AddBlockingTag<MatchableTag>();
  AddBlockingTag<TouchableTag>();
  AddBlockingTag<ClearableTag>();
  AddBlockingTag<MechanicTag>();
}

void FrostSpread::Link() {
  MatchThreeElement::Link();
  // Without a BoardLinker the pointer may stay empty, which is why the reaction checks the result
  // of lock.
  if (BoardLinker) Controller = FrostController::FindOrAdd(*BoardLinker);
}

bool FrostSpread::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                                          LevelSequence* seq) {
  if (As<PreGameEvent>(&boardEvent) || As<MatchLoopingEvent>(&boardEvent)) {
    DisplayZone(comm.GetCommunicator<BoardCommunicator>()->CellRelationships(), *seq);
    return false;
  }
  return IsReachedBy(boardEvent, true);
}

void FrostSpread::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                       LevelCommunicationAccessor& comm, LevelSequence* seq) {
  if (const auto controller = Controller.lock()) {
    // With the flag reset, the controller would drop the hints only at the next PostResponseEvent.
    // Removing them here makes the cancellation visible at once.
    controller->WillSpreadNextTurn = false;
    FrostController::RemoveHints(comm.GetCommunicator<BoardCommunicator>()->CellRelationships(),
                                 boardEvent->UniquePackageContainerId, *seq);
  }
  Clear(comm, seq, boardEvent);
}

std::vector<int> FrostSpread::CalculateBorders(const ICellRelationships& board) {
  _previousBorders.clear();
  for (const int direction : board.GetAllDirections()) {
    const Cell* neighbor = board.GetNeighborFromDirection(*ParentCell, direction);
    // The edge of the board counts as a border too. With four directions and frost on one side,
    // three are returned.
    if (!neighbor || !neighbor->GetElement<FrostSpread>()) _previousBorders.push_back(direction);
  }
  return _previousBorders;
}

void FrostSpread::DisplayZone(const ICellRelationships& board, LevelSequence& seq) {
  // The copy is needed because CalculateBorders overwrites _previousBorders.
  const std::vector<int> previous = _previousBorders;
  const std::vector<int> borders = CalculateBorders(board);
  // The exchange comes first so that the first call always resets the flag. That call sends the
  // borders even if SpreadFrost has already calculated the same ones.
  if (!std::exchange(_isFirstUpdate, false) && borders == previous) return;
  seq.SendPackage(std::make_shared<ZoneDisplayUpdate>(UniqueId, borders), "");
}

FrostHint::FrostHint() {
  AppendId("frost-hint");
  SetLayer<DynamicHintsLayer>();
}

void FrostHint::LoadAllData() {
  // Keeps a closing flipper from taking the hint out of its cell.
  AddAbilityTag<UnaffectedTag>()->UnaffectedByTags = {&MechanicTag::ClassKind};
}

void FrostHint::Remove(const std::string& parentId, LevelSequence& seq) {
  // Keeps the hint alive until UniqueId has been read, as the cell may have held the last
  // reference.
  const CellElementPtr kept = ParentCell->RemoveElement(this);
  seq.SendPackage(std::make_shared<ItemDeleteUpdatePackage>(UniqueId), parentId);
}
