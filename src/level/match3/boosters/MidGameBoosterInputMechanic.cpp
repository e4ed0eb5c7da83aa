/*
 * Turns a booster choice and a touch on the board into one use of the booster. The receiver stores
 * the requested id in a communicator. Act takes it from there, switches the selection, and then
 * follows the touch events until one ends on a cell. Selection changes and launch attempts both
 * discard pending cell input, so that a touch begun in one input mode does not carry over into the
 * next.
 */
#include "level/match3/boosters/MidGameBoosterInputMechanic.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/CellPositionInputEvent.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/boosters/Booster.h"
#include "level/match3/boosters/BoosterUsedUpdate.h"

void MidGameBoosterSelectionEvent::Describe(Fields& fields) {
  InputEvent::Describe(fields);
  fields("BoosterId", BoosterId);
}

void BoosterSelectedUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("SelectedBoosterId", SelectedBoosterId);
  fields("IsEnabled", IsEnabled);
}

MidGameBoosterSelectionInputReceiver::MidGameBoosterSelectionInputReceiver() {
  AllowedInputTypes.push_back(MidGameBoosterSelectionEvent::CLASS_ID);
  AddRequiredCommunicator<MidGameBoosterSelectionCommunicator>();
}

bool MidGameBoosterSelectionInputReceiver::ProcessInput(const std::shared_ptr<InputEvent>& input) {
  const auto* event = As<MidGameBoosterSelectionEvent>(input.get());
  if (!event || !IsRequiredSessionActive()) return false;
  // Overwrites a request that Act has not taken yet, so of two quick choices only the later one
  // counts.
  GetCommunicator<MidGameBoosterSelectionCommunicator>()->SelectedBoosterEvent = event->BoosterId;
  return true;
}

MidGameBoosterInputMechanic::MidGameBoosterInputMechanic() {
  AddRequiredCommunicator<MidGameBoosterSelectionCommunicator>();
  AddRequiredCommunicator<CellPositionInputCommunicator>();
  AddRequiredCommunicator<BoardCommunicator>();
  AddRequiredCommunicator<EventCommunicator>();
  AddRequiredCommunicator<MoveLimitCommunicator>();
  AddRequiredCommunicator<BoosterCommunicator>();
  AddRequiredCommunicator<ScoreCommunicator>();
}

void MidGameBoosterInputMechanic::Clean() {
  CurrentlySelectedBooster.clear();
  SelectedCellForBoosterActivation = nullptr;
}

bool MidGameBoosterInputMechanic::Act() {
  const std::string requested =
      GetCommunicator<MidGameBoosterSelectionCommunicator>()->GetNextSelectedBoosterEvent();
  if (!requested.empty()) {
    ChangeSelection(requested);
  } else if (!IsBoosterSelected()) {
    return false;
  }
  // Without a selection at this point, the request was a cancellation. That counts as work done,
  // but no touch is read.
  if (!IsBoosterSelected()) return true;

  const auto touch = GetCommunicator<CellPositionInputCommunicator>()->DequeueNextEvent();
  if (!touch) return true;
  Cell* cell =
      GetCommunicator<BoardCommunicator>()->CellRelationships().GetCellForPosition(touch->CellPosition);
  // The end of a touch may have no cell. The last touched cell then counts.
  if (cell || touch->TouchState != TouchState::End) SelectedCellForBoosterActivation = cell;
  if (touch->TouchState != TouchState::End) return true;

  // If the touch slid off the cells before it ended, the remembered cell is null. The launch then
  // fails and the booster stays selected for another try.
  const bool isLaunched = LaunchBoosterOnCell(CurrentlySelectedBooster, SelectedCellForBoosterActivation);
  ResetCellInputForChangeInInputMode();
  if (!isLaunched) return true;
  // Copied first, because Clean empties the selection and the update still has to name the
  // booster.
  const std::string used = CurrentlySelectedBooster;
  Clean();
  SendPackage(std::make_shared<BoosterSelectedUpdate>(used, false));
  return true;
}

void MidGameBoosterInputMechanic::ChangeSelection(const std::string& requested) {
  std::string named = requested;
  // A repeated request works as a toggle. With "a" selected, asking for "a" clears it and reports
  // "a" as disabled. Asking for "b" instead reports "b" as enabled, with no separate update for
  // "a".
  if (requested == MidGameBoosterSelectionCommunicator::Invalid || requested == CurrentlySelectedBooster) {
    named = std::exchange(CurrentlySelectedBooster, "");
  } else {
    CurrentlySelectedBooster = requested;
  }
  ForcePlayerToRetry();
  SendPackage(std::make_shared<BoosterSelectedUpdate>(named, IsBoosterSelected()));
}

void MidGameBoosterInputMechanic::ForcePlayerToRetry() {
  ResetCellInputForChangeInInputMode();
  SelectedCellForBoosterActivation = nullptr;
}

void MidGameBoosterInputMechanic::ResetCellInputForChangeInInputMode() {
  GetCommunicator<CellPositionInputCommunicator>()->Clean();
  for (const auto& receiver : GetAllInputRecievers()) {
    // Dropping the queued events is not enough while a finger is still down: the receivers must
    // also wait for a new touch to begin.
    receiver->RequiresInitialBeganStateToBeSeen = true;
  }
}

bool MidGameBoosterInputMechanic::LaunchBoosterOnCell(const std::string& boosterId, Cell* selectedCell) {
  // This refusal and the one for an unknown booster come before anything is sent, so a failed
  // launch changes nothing.
  if (!selectedCell) return false;
  auto* boosters = GetCommunicator<BoosterCommunicator>();
  const std::shared_ptr<Booster> booster = boosters->Factory->Make(boosterId);
  if (!booster) return false;

  // Sent before Use, because the id returned here links the booster's effects and its score to
  // this update.
  const std::string referenceId =
      SendPackage(std::make_shared<BoosterUsedUpdate>(boosterId, selectedCell->GetPosition()));
  const MidGameBoosterActivationInformation information{selectedCell, referenceId, AssociatedSequence};
  booster->Use(Booster::Time::Mid, &information, GetCommunication(), GetWorkerAccessor(), AssociatedSequence,
               referenceId);
  GetCommunicator<ScoreCommunicator>()->WriteModule().AddScore(booster, referenceId, this, GetCommunication(),
                                                               AssociatedSequence);
  // Both flags are set before the input ends, so that code reacting to the end already sees them.
  GetCommunicator<MoveLimitCommunicator>()->ShouldSkipNextMove = true;
  boosters->UsedMidGameBoosterThisTurn = true;
  ForcePlayerInputEnded();
  return true;
}
