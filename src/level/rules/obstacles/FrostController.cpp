/*
 * Spreads frost in two steps: EndTurnEvent places hints next to existing frost, and a later
 * PostResponseEvent turns them into FrostSpread elements. WillSpreadNextTurn carries the decision
 * from one step to the other, and a hit on frost resets it. The hints on the board are the only
 * record of the chosen cells, so they must stay there until the frost is placed.
 */
#include "level/rules/obstacles/FrostController.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/match3/lifecycle/SinglePostEventsOnBoardMechanic.h"
#include "level/match3/matching/MatchEvent.h"
#include "level/match3/powerups/Powerup.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/obstacles/FrostSpread.h"
#include "level/rules/obstacles/ObstaclePackages.h"

namespace {

std::vector<Cell*> GetCellsWithFrostSpread(const ICellRelationships& board) {
  std::vector<Cell*> cells;
  for (Cell* cell : board.GetAllCells()) {
    if (cell->GetElement<FrostSpread>()) cells.push_back(cell);
  }
  return cells;
}

// Returns owning pointers in a separate list, so callers can remove the hints from their cells
// while looping over it.
std::vector<std::shared_ptr<FrostHint>> GetHints(const ICellRelationships& board) {
  std::vector<std::shared_ptr<FrostHint>> hints;
  for (const Cell* cell : board.GetAllCells()) {
    if (auto* hint = cell->GetElement<FrostHint>())
      hints.push_back(std::static_pointer_cast<FrostHint>(hint->shared_from_this()));
  }
  return hints;
}

// Frost needs a tile or powerup to cover and a free overlay layer. Since FrostSpread uses that
// layer itself, a frozen cell is never valid.
bool IsValidForFrost(const Cell& cell) {
  const CellElement* piece = cell.GetElementOnLayer<MainLayer>();
  return !cell.HasElementOnLayer<OverlayLayer>() && (As<Tile>(piece) || As<Powerup>(piece));
}

// Marks up to count random cells next to frost. Skipped cells don't use up the count: with count 2
// and four candidates of which the first is invalid, the second and third get hints and the loop
// returns at the fourth.
void SpreadHints(int count, const BoardCommunicator& board, const std::string& parentId, LevelSequence& seq) {
  std::vector<Cell*> candidates = MatchEvent::GetUniqueAdjacentNeighborsFromCells(
      GetCellsWithFrostSpread(board.CellRelationships()), board);
  LevelSessionRandomManager::Shuffle(candidates);
  for (Cell* cell : candidates) {
    if (count < 1) return;
    if (cell->HasElementOnLayer<DynamicHintsLayer>() || !IsValidForFrost(*cell)) continue;
    const auto hint = board.Layout().Make<FrostHint>();
    cell->AddElement(hint);
    auto package = std::make_shared<FormElementUpdatePackage>();
    package->Location = cell->GetPosition();
    package->ElementToForm = hint->ExportProfile();
    seq.SendPackage(std::move(package), parentId);
    --count;
  }
}

void SpreadFrost(BoardLayout& board, const std::string& parentId, LevelSequence& seq) {
  // This plain package only provides a common parent id for the new frost.
  const std::string spreadId = seq.SendPackage(std::make_shared<UpdatePackage>(), parentId);
  for (const auto& hint : GetHints(board)) {
    Cell& cell = *hint->ParentCell;
    // The cell may have changed since it was marked, so it is checked again. Its hint is still
    // removed below.
    if (!IsValidForFrost(cell)) continue;
    const auto frost = board.Make<FrostSpread>();
    // The frost must be in its cell before CalculateBorders reads ParentCell. If two neighboring
    // cells freeze, the borders of the first still include the side facing the second; DisplayZone
    // sends the current borders on a later event.
    cell.AddElement(frost);
    auto package = std::make_shared<ZoneFormUpdate>();
    package->Location = cell.GetPosition();
    package->ElementToForm = frost->ExportProfile();
    package->AvailableBorders = frost->CalculateBorders(board);
    seq.SendPackage(std::move(package), spreadId);
  }
  FrostController::RemoveHints(board, parentId, seq);
}

}  // namespace

void FrostControllerProfile::Describe(Fields& fields) {
  BoardElementProfile::Describe(fields);
  fields("SpreadPerTurn", SpreadPerTurn);
}

std::shared_ptr<FrostController> FrostController::FindOrAdd(BoardLayout& board) {
  for (const auto& [id, element] : board.GetBoardElements()) {
    if (As<FrostController>(element.get())) return std::static_pointer_cast<FrostController>(element);
  }
  const auto controller = board.BoardElementAccess.Make<FrostController>();
  if (!controller) return nullptr;
  // The member starts at 0, which would place no hints. Importing a default profile raises it to
  // 2.
  controller->ImportProfile(FrostControllerProfile(), board);
  board.AddBoardElement(controller);
  return controller;
}

void FrostController::RemoveHints(const ICellRelationships& board, const std::string& parentId,
                                  LevelSequence& seq) {
  for (const auto& hint : GetHints(board)) hint->Remove(parentId, seq);
}

std::shared_ptr<BoardElement> FrostController::Copy() const {
  auto copy = std::make_shared<FrostController>();
  copy->NumberOfFrostSpreadPerTurn = NumberOfFrostSpreadPerTurn;
  // This flag is not part of the profile, so a pending spread is carried over by Copy but not by
  // export and import.
  copy->WillSpreadNextTurn = WillSpreadNextTurn;
  return copy;
}

void FrostController::ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) {
  BoardElement::ImportProfile(profile, creator);
  if (const auto* frost = As<FrostControllerProfile>(&profile))
    NumberOfFrostSpreadPerTurn = frost->SpreadPerTurn;
}

std::shared_ptr<BoardElementProfile> FrostController::ExportProfile() const {
  std::shared_ptr<BoardElementProfile> profile = BoardElement::ExportProfile();
  static_cast<FrostControllerProfile&>(*profile).SpreadPerTurn = NumberOfFrostSpreadPerTurn;
  return profile;
}

// Also cleans up: if a PostResponseEvent arrives and no spread is due, the remaining hints are
// removed here and the event is refused.
bool FrostController::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                                              LevelSequence* seq) {
  if (As<EndTurnEvent>(&boardEvent)) return true;
  if (!As<PostResponseEvent>(&boardEvent)) return false;
  const ICellRelationships& board = comm.GetCommunicator<BoardCommunicator>()->CellRelationships();
  // The flag dates from the end of the last turn, so the frost is looked up again in case none is
  // left.
  if (WillSpreadNextTurn && !GetCellsWithFrostSpread(board).empty()) return true;
  RemoveHints(board, boardEvent.UniquePackageContainerId, *seq);
  return false;
}

void FrostController::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                           LevelCommunicationAccessor& comm, LevelSequence* seq) {
  const auto& board = *comm.GetCommunicator<BoardCommunicator>();
  // CanReactToMechanicEvent admits only two kinds of event, so this one is a PostResponseEvent
  // with a spread due.
  if (!As<EndTurnEvent>(boardEvent.get())) {
    SpreadFrost(board.Layout(), boardEvent->UniquePackageContainerId, *seq);
    return;
  }
  WillSpreadNextTurn = !GetCellsWithFrostSpread(board.CellRelationships()).empty();
  if (WillSpreadNextTurn) {
    SpreadHints(NumberOfFrostSpreadPerTurn, board, boardEvent->UniquePackageContainerId, *seq);
  }
}
