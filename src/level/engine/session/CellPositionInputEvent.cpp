/*
 * Carries touches from the input receiver to the mechanics. The receiver filters incoming events
 * by kind, session and touch phase, then puts them into the communicator's queue, from which they
 * are taken in order of arrival.
 */
#include "level/engine/session/CellPositionInputEvent.h"

std::shared_ptr<CellPositionInputEvent> CellPositionInputEvent::Make(std::optional<PositionProfile> position,
                                                                     ::TouchState state, Point percent) {
  auto event = std::make_shared<CellPositionInputEvent>();
  event->CellPosition = position;
  event->TouchState = state;
  event->PercentagePointWithinCell = percent;
  return event;
}

bool CellPositionInputEvent::CompareEquals(const CellPositionInputEvent& other) const {
  // Two events without a cell position count as equal in this respect.
  return CellPosition == other.CellPosition && TouchState == other.TouchState &&
         PercentagePointWithinCell == other.PercentagePointWithinCell;
}

void CellPositionInputEvent::Describe(Fields& fields) {
  InputEvent::Describe(fields);
  fields("CellPosition", CellPosition);
  fields("TouchState", TouchState);
  fields("PercentagePointWithinCell", PercentagePointWithinCell);
}

bool CellPositionInputCommunicator::AddCellPositionInputForState(
    std::shared_ptr<CellPositionInputEvent> inputEvent) {
  // An event without a touch state is refused and never enters the queue. The pointer must not be
  // null.
  if (inputEvent->TouchState == TouchState::None) return false;
  InputEvents.push_back(std::move(inputEvent));
  return true;
}

std::shared_ptr<CellPositionInputEvent> CellPositionInputCommunicator::DequeueNextEvent() {
  // Null means that no touch is waiting.
  if (InputEvents.empty()) return nullptr;
  auto event = std::move(InputEvents.front());
  InputEvents.pop_front();
  return event;
}

CellPositionLevelInputReceiver::CellPositionLevelInputReceiver() {
  // A temporary event supplies the class id, so the id is defined in one place.
  AllowedInputTypes.push_back(CellPositionInputEvent().ClassId);
  AddRequiredCommunicator<CellPositionInputCommunicator>();
}

bool CellPositionLevelInputReceiver::ProcessInput(const std::shared_ptr<InputEvent>& input) {
  if (!As<CellPositionInputEvent>(input.get()) || !IsRequiredSessionActive()) return false;
  auto event = std::static_pointer_cast<CellPositionInputEvent>(input);
  // Prevents a touch from being picked up halfway. For Mid, End, Began, Mid the first two are
  // refused and the last two are queued, because the first Began clears the flag.
  if (RequiresInitialBeganStateToBeSeen) {
    if (event->TouchState != TouchState::Began) return false;
    RequiresInitialBeganStateToBeSeen = false;
  }
  GetCommunicator<CellPositionInputCommunicator>()->AddCellPositionInputForState(std::move(event));
  return true;
}
