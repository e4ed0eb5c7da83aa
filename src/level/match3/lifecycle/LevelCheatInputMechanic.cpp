/*
 * Carries out debug cheats in two steps: the receiver stores the requested type in the
 * communicator, and the mechanic acts on it at its next Act. Taking moves returns without ending
 * the play, whereas a win or a loss ends it. The communicator has room for one cheat, so a second
 * input before Act replaces the first.
 */
#include "level/match3/lifecycle/LevelCheatInputMechanic.h"

#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ScoreModule.h"

void LevelCheatInputEvent::Describe(Fields& fields) {
  InputEvent::Describe(fields);
  fields("CheatType", CheatType);
}

LevelCheatInputReceiver::LevelCheatInputReceiver() {
  // The temporary event is made just to read its ClassId.
  AllowedInputTypes.push_back(LevelCheatInputEvent().ClassId);
  AddRequiredCommunicator<LevelCheatInputCommunicator>();
}

bool LevelCheatInputReceiver::ProcessInput(const std::shared_ptr<InputEvent>& input) {
  const auto* event = As<LevelCheatInputEvent>(input.get());
  if (!event || !IsRequiredSessionActive()) return false;
  auto* cheat = GetCommunicator<LevelCheatInputCommunicator>();
  cheat->IsCheating = true;
  cheat->CheatType = event->CheatType;
  return true;
}

LevelCheatInputMechanic::LevelCheatInputMechanic() {
  AddRequiredCommunicator<LevelCheatInputCommunicator>();
  AddRequiredCommunicator<MoveLimitCommunicator>();
  AddRequiredCommunicator<ScoreCommunicator>();
}

void LevelCheatInputMechanic::TakeMoves(bool isAllButOne) {
  auto* moves = GetCommunicator<MoveLimitCommunicator>();
  // With 5 moves, one call leaves 4, or 1 if isAllButOne is set; with 0 moves nothing is removed.
  // The update is sent in either case.
  if (!isAllButOne && moves->GetMoves() > 0) moves->AttemptMoveRemoval();
  while (isAllButOne && moves->GetMoves() > 1) moves->AttemptMoveRemoval();
  auto update = std::make_shared<MoveUpdate>();
  update->Moves = moves->GetMoves();
  SendPackage(std::move(update));
}

bool LevelCheatInputMechanic::Act() {
  auto* cheat = GetCommunicator<LevelCheatInputCommunicator>();
  if (!cheat->IsCheating) return false;
  if (cheat->CheatType == LevelCheatType::UseMove || cheat->CheatType == LevelCheatType::LeaveOneMove) {
    // Without this, the next Act would take moves again for the same input.
    cheat->IsCheating = false;
    TakeMoves(cheat->CheatType == LevelCheatType::LeaveOneMove);
    return false;
  }
  SendPackage(std::make_shared<LevelCheatUpdate>());
  if (cheat->CheatType == LevelCheatType::Lose) {
    auto* moves = GetCommunicator<MoveLimitCommunicator>();
    // Adding the negative count takes the moves to zero, such as 7 - 7.
    moves->AddMoves(-moves->GetMoves(), false);
  } else if (cheat->CheatType == LevelCheatType::Win) {
    auto* score = GetCommunicator<ScoreCommunicator>();
    score->AllGoalsHaveBeenSuccessfullyCompleted();
    // A win without a star isn't recorded as progress.
    score->WriteModule().AwardOneStar(*AssociatedSequence);
  } else {
    // Other types have been reported by now but don't end the play.
    return false;
  }
  ForceGamePlaySequenceEnd();
  return true;
}
