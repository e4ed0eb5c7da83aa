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
  // The request isn't cleared, because the summary reports it.
  if (!GetCommunicator<QuitGameInputCommunicator>()->RequestedToQuitGame) return false;
  // Without this, a level without goals would count as won if the player quits after the first match.
  GetCommunicator<ScoreCommunicator>()->WriteModule().SetHasWon(false);
  ForceGamePlaySequenceEnd();
  return true;
}
