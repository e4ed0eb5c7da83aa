/*
 * Runs a small state machine over queued touches. Its state is `InitialCell`: null while nothing
 * is selected, otherwise the cell where the drag started. Each `Act` takes one touch, maps it to a
 * cell and then selects a piece, attempts a swap or releases the selection. `SwapInputWorker`
 * judges and performs the swap, while this class sends the packages and queues the `SwapEvent`.
 * Each attempt ends with `Clean`, or the next touch would be compared with the old cell.
 */
#include "level/match3/input/SwapInputProcessorMechanic.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/CellPositionInputEvent.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/match3/input/SwapInputWorker.h"

void SwapInputSelectionUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("IsSelection", IsSelection);
  fields("ElementId", ElementId);
}

SwapInputProcessorMechanic::SwapInputProcessorMechanic() {
  AddRequiredCommunicator<CellPositionInputCommunicator>();
  AddRequiredCommunicator<MatchCommunicator>();
  AddRequiredCommunicator<BoardCommunicator>();
  AddRequiredCommunicator<EventCommunicator>();
  AddRequiredCommunicator<InitialCellTouchInputCommunicator>();
  AddRequiredWorker<SwapInputWorker>();
}

// Returns true for every touch taken from the queue, even one without effect; false means that the
// queue was empty.
bool SwapInputProcessorMechanic::Act() {
  const auto event = GetNextInputEvent();
  if (!event) return false;
  EvaluateEvent(*event);
  return true;
}

void SwapInputProcessorMechanic::Clean() {
  LevelMechanic::Clean();
  ClearEvents();
  InitialCell = nullptr;
}

SwapInputWorker& SwapInputProcessorMechanic::GetInputWorker() const {
  return *GetWorker<SwapInputWorker>();
}

void SwapInputProcessorMechanic::EvaluateEvent(const CellPositionInputEvent& event) {
  Cell* nextCell = GetCellFromEvent(&event);
  auto* nextTouchable = nextCell ? nextCell->GetActiveTag<TouchableTag>() : nullptr;
  if (!InitialCell) {
    Select(nextTouchable, nextCell, event.PercentagePointWithinCell);
    return;
  }
  auto* firstTouchable = InitialCell->GetActiveTag<TouchableTag>();
  // A touch on the same piece, or on a cell that isn't a neighbour, leaves the selection as it is
  // until the touch ends.
  if (nextTouchable && nextTouchable != firstTouchable &&
      GetBoard().AreCellsNeighborsInMatchDirections(*InitialCell, *nextCell)) {
    AttemptSwap(firstTouchable, *nextCell);
  } else if (event.TouchState == TouchState::End) {
    Release(firstTouchable);
  }
}

void SwapInputProcessorMechanic::Select(TouchableTag* nextTouchable, Cell* nextCell, Point point) {
  if (nextTouchable) {
    InitialCell = nextCell;
    InitialPoint = point;
  }
  // Still null if the touch hit no piece; then nothing is announced.
  if (!InitialCell) return;
  GetCommunicator<InitialCellTouchInputCommunicator>()->TouchCell = InitialCell->Copy();
  SendSelection(true, nextTouchable);
}

void SwapInputProcessorMechanic::AttemptSwap(TouchableTag* firstTouchable, Cell& nextCell) {
  // Sent before the outcome is known, so the deselection comes ahead of the swap package in both
  // cases.
  SendSelection(false, firstTouchable);
  if (PredictSwapWithStartingCells(*InitialCell, nextCell)) {
    DoSuccessfulSwap(*InitialCell, nextCell);
  } else {
    DoFailedSwap(*InitialCell, nextCell);
  }
}

void SwapInputProcessorMechanic::Release(TouchableTag* firstTouchable) {
  SendSelection(false, firstTouchable);
  Clean();
}

Cell* SwapInputProcessorMechanic::GetCellFromEvent(const CellPositionInputEvent* event) const {
  if (!event || !event->CellPosition) return nullptr;
  const ICellRelationships& board = GetBoard();
  Cell* touchedCell =
      board.GetCellForPosition(board.MakePosition(event->CellPosition->A, event->CellPosition->B));
  if (!OptionalClosestCell) return touchedCell;
  // A drag inside the selected cell can count as a touch of the neighbour it points to. If it
  // points to none, the touched cell is used.
  Cell* closest =
      CalculateClosestCell(touchedCell, event->PercentagePointWithinCell, board,
                           OptionalClosestCell->DistanceThreshold, OptionalClosestCell->PlacementThreshold);
  return closest ? closest : touchedCell;
}

void SwapInputProcessorMechanic::DoSuccessfulSwap(Cell& fromCell, Cell& toCell) {
  SwapInputWorker& worker = GetInputWorker();
  worker.DoSwapMove(fromCell, toCell);
  SendPackage(worker.MakeMovePackage({&fromCell, &toCell}, true));
  // Resets the `InitialCell` pointer but not the cell it pointed to, so `fromCell` stays usable
  // below.
  Clean();
  // The pieces have changed places, so the dragged one is now in the second cell.
  std::shared_ptr<SwapEvent> event = worker.GetSwapEffectForSwap(toCell, fromCell);
  // Without a special effect, a plain `SwapEvent` is queued, whose `GeneratesMatches` makes the
  // match search look at both pieces.
  if (!event) {
    event = std::make_shared<SwapEvent>();
    event->TouchedElement = Share(toCell.GetActiveTag<TouchableTag>());
    event->SecondaryElement = Share(fromCell.GetActiveTag<TouchableTag>());
  }
  GetCommunicator<EventCommunicator>()->AddEvent(std::move(event));
  ForcePlayerInputEnded();
}

// The check has left the board as it was, so there is no swap to undo here, only to report.
void SwapInputProcessorMechanic::DoFailedSwap(Cell& fromCell, Cell& toCell) {
  SendPackage(GetInputWorker().MakeMovePackage({&fromCell, &toCell}, false));
  Clean();
  ForcePlayerToRetry();
}

bool SwapInputProcessorMechanic::PredictSwapWithStartingCells(Cell& initial, Cell& swap) const {
  // The flags allow trying the swap on the real board and stopping at the first match, which is
  // enough for a yes or no.
  return GetInputWorker().IsAValidSwapMove(initial, swap, GetBoard(), true, true);
}

Cell* SwapInputProcessorMechanic::CalculateClosestCell(Cell* touchedCell, Point placementOfTouchInCell,
                                                       const ICellRelationships& board,
                                                       double distanceThreshold,
                                                       double placementThreshold) const {
  // Only drags within the selected cell are redirected. With no selection, this returns null as
  // well.
  if (!touchedCell || touchedCell != InitialCell) return nullptr;
  const double distance = Point::Distance(InitialPoint, placementOfTouchInCell);
  // The test for 0 protects the divisions below even if the threshold is 0.
  if (distance == 0 || distance < distanceThreshold) return nullptr;
  // A drag from (0, 0) to (0.5, 0.1) has length 0.51, above the default 0.4, and direction (0.98,
  // 0.2). With a tolerance of 0.5 this becomes one column and no rows.
  const Point direction((placementOfTouchInCell.X - InitialPoint.X) / distance,
                        (placementOfTouchInCell.Y - InitialPoint.Y) / distance);
  const auto offset = ConvertDirectionToPositionOffset(direction, placementThreshold, board);
  return offset ? board.GetCellInDirection(*touchedCell, *offset) : nullptr;
}

std::optional<CellPosition> SwapInputProcessorMechanic::ConvertDirectionToPositionOffset(
    Point direction, double threshold, const ICellRelationships& board) const {
  const auto toStep = [threshold](double part) -> std::optional<int> {
    // Tested before 0, so with a tolerance of 0.5 a component of exactly 0.5 becomes 1. With a
    // tolerance of 0.2, a component of 0.6 fits neither test and the drag has no direction.
    if (1 - std::abs(part) <= threshold) return part < 0 ? -1 : 1;
    if (std::abs(part) <= threshold) return 0;
    return std::nullopt;
  };
  const auto columns = toStep(direction.X);
  const auto rows = toStep(direction.Y);
  if (!columns || !rows) return std::nullopt;
  // The row comes first, although it derives from Y.
  return board.MakePosition(*rows, *columns);
}

std::shared_ptr<CellPositionInputEvent> SwapInputProcessorMechanic::GetNextInputEvent() {
  return GetCommunicator<CellPositionInputCommunicator>()->DequeueNextEvent();
}

void SwapInputProcessorMechanic::ClearEvents() {
  GetCommunicator<CellPositionInputCommunicator>()->Clean();
}

void SwapInputProcessorMechanic::ForcePlayerToRetry() {
  // `EvaluateEvent` would let any touch start a selection, so without this the rest of a failed
  // drag could select a piece at once.
  for (const auto& receiver : GetAllInputRecievers()) receiver->RequiresInitialBeganStateToBeSeen = true;
}

ICellRelationships& SwapInputProcessorMechanic::GetBoard() const {
  return GetCommunicator<BoardCommunicator>()->CellRelationships();
}

void SwapInputProcessorMechanic::SendSelection(bool isSelection, const TouchableTag* touchable) {
  auto package = std::make_shared<SwapInputSelectionUpdate>();
  package->IsSelection = isSelection;
  package->ElementId = touchable ? touchable->Element->UniqueId : 0;
  SendPackage(std::move(package));
}
