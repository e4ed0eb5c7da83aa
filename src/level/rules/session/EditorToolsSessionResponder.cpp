/*
 * Records copies of the board at the game start, at player turns and with each debugging update.
 * All three paths end in AddItemForPickup, which appends to a list guarded by Lock.
 */
#include "level/rules/session/EditorToolsSessionResponder.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelSequence.h"
#include "level/rules/difficulty/DebuggingUpdate.h"
#include "level/rules/session/KQLevelSession.h"

void EditorToolsSessionResponder::RespondToPackageContainer(
    const std::shared_ptr<BaseUpdatePackage>& container) {
  if (As<DebuggingUpdate>(container.get())) AddItemForPickup(false, container);
}

void EditorToolsSessionResponder::RespondToSequenceStart(LevelSequence& sequence) {
  if (sequence.DoesAnySequenceMatchId(KQLevelSession::SequencePlayerTurn)) {
    AddItemForPickup(true, nullptr);
  } else if (sequence.Id() == KQLevelSession::SequenceGameStart) {
    AddItemForPickup(false, nullptr);
  }
}

void EditorToolsSessionResponder::AddItemForPickup(bool isStartOfPlayerMove,
                                                   std::shared_ptr<const BaseUpdatePackage> package) {
  // The copy is made before locking, so readers are not held up by it.
  const std::shared_ptr<BoardModule> board =
      SessionCallbacks->GetCommunicator<BoardCommunicator>()->GetModule()->Copy();
  // Points to the layout but shares ownership of the whole copied board, which therefore lives as
  // long as the snapshot.
  const std::shared_ptr<const ICellRelationships> cells(board, board->GetLayout());
  // The mutex is not recursive, so callers must not already hold it.
  const std::lock_guard lock(Lock);
  ItemsForPickup.push_back({cells, std::move(package), isStartOfPlayerMove});
}
