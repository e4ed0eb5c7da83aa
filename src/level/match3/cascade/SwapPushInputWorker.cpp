/*
 * Makes a swap steer gravity, too. The direction between the two cells goes to the
 * PushCommunicator before the base class performs the swap, so whatever the swap triggers already
 * sees the new value.
 */
#include "level/match3/cascade/SwapPushInputWorker.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/match3/cascade/CascadePushExtension.h"

SwapPushInputWorker::SwapPushInputWorker() {
  AddRequiredCommunicator<BoardCommunicator>();
  AddRequiredCommunicator<PushCommunicator>();
}

void SwapPushInputWorker::DoSwapMove(Cell& initial, Cell& swap) {
  ApplyNewGravity(
      GetCommunicator<BoardCommunicator>()->CellRelationships().GetDirectionOfNeighbor(initial, swap));
  SwapInputWorker::DoSwapMove(initial, swap);
}

void SwapPushInputWorker::ApplyNewGravity(int direction) {
  if (direction >= 0) GetCommunicator<PushCommunicator>()->LatestGravityDirection = direction;
}
