/*
 * Turns a hit on a farm into ElementClear records for items that are not placed in a cell. The
 * activation package goes out first, because its id is the parent of the item packages, and the id
 * of an item's package becomes the UniqueId of its clear.
 */
#include "level/rules/obstacles/ElementFarm.h"

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/obstacles/ObstaclePackages.h"

void ElementFarm::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                       LevelCommunicationAccessor& comm, LevelSequence* seq) {
  auto activation = std::make_shared<ActivateCellElementUpdate>();
  activation->CellElementId = UniqueId;
  const std::string id = seq->SendPackage(std::move(activation), boardEvent->UniquePackageContainerId);

  auto& board = *comm.GetCommunicator<MatchThreeBoardCommunicator>();
  for (int i = 0; i < GetNumberOfElementsToFarmOnEvent(); ++i) {
    // A null item ends the whole reaction, not just this round; clears added in earlier rounds
    // stay on the board's list.
    const CellElementPtr item = MakeElementToFarm(board.Layout());
    if (!item) return;
    auto clear = std::make_shared<ElementClear>();
    clear->PreviousCellElement = item->Copy();
    clear->AfterClearElement = item;
    clear->Pos = ParentCell->GetPosition();
    clear->OriginEvent = boardEvent;
    auto package = std::make_shared<UpdatePackage>();
    package->ReferencePrefixId = "clear";
    clear->UniqueId = seq->SendPackage(std::move(package), id);
    board.AddClear(std::move(clear));
  }
}

FarmItem::FarmItem() {
  AppendId("milk");
  SetLayer<OffBoardLayer>();
}
