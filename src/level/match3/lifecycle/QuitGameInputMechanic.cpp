#include "level/match3/lifecycle/QuitGameInputMechanic.h"

QuitGameInputReceiver::QuitGameInputReceiver() {
  AllowedInputTypes.push_back(QuitGameInputEvent().ClassId);
  AddRequiredCommunicator<QuitGameInputCommunicator>();
}

bool QuitGameInputReceiver::ProcessInput(const std::shared_ptr<InputEvent>&) {
  if (!IsRequiredSessionActive()) return false;
  GetCommunicator<QuitGameInputCommunicator>()->RequestedToQuitGame = true;
  return true;
}

bool QuitGameInputMechanic::Act() {
  // The wish is kept: the summary reports it.
  if (!GetCommunicator<QuitGameInputCommunicator>()->RequestedToQuitGame) return false;
  ForceGamePlaySequenceEnd();
  return true;
}
