#pragma once

#include <memory>

#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelInputReceiver.h"
#include "level/engine/session/LevelMechanic.h"

/// The player leaves the level.
class QuitGameInputEvent : public InputEvent {
 public:
  KIND(QuitGameInputEvent, InputEvent)
  QuitGameInputEvent() { AppendId("quit"); }
};

class QuitGameInputCommunicator : public LevelCommunicator {
 public:
  KIND(QuitGameInputCommunicator, LevelCommunicator)
  bool RequestedToQuitGame = false;
  /// The play had to end because no move is possible, even after shuffling.
  bool HasNoMoveLeft = false;
};

class QuitGameInputReceiver : public LevelInputReceiver {
 public:
  KIND(QuitGameInputReceiver, LevelInputReceiver)
  QuitGameInputReceiver();
  bool ProcessInput(const std::shared_ptr<InputEvent>& input) override;
};

class QuitGameInputMechanic : public LevelMechanic {
 public:
  KIND(QuitGameInputMechanic, LevelMechanic)
  QuitGameInputMechanic();
  bool Act() override;
};
