#include "level/match3/lifecycle/QuitGameInputMechanic.h"

#include "level/engine/session/ScoreModule.h"

QuitGameInputReceiver::QuitGameInputReceiver() {
  AllowedInputTypes.push_back(QuitGameInputEvent().ClassId);
  AddRequiredCommunicator<QuitGameInputCommunicator>();
}

bool QuitGameInputReceiver::ProcessInput(const std::shared_ptr<InputEvent>&) {
  if (!IsRequiredSessionActive()) return false;
  GetCommunicator<QuitGameInputCommunicator>()->RequestedToQuitGame = true;
  return true;
}

QuitGameInputMechanic::QuitGameInputMechanic() {
  AddRequiredCommunicator<QuitGameInputCommunicator>();
  AddRequiredCommunicator<ScoreCommunicator>();
}

bool QuitGameInputMechanic::Act() {
  // The wish is kept: the summary reports it.
  if (!GetCommunicator<QuitGameInputCommunicator>()->RequestedToQuitGame) return false;
  // Without goals it counted as won from its first match on.
  GetCommunicator<ScoreCommunicator>()->WriteModule().SetHasWon(false);
  ForceGamePlaySequenceEnd();
  return true;
}
