/*
 * Defines the debug cheats and the parts that pass them on: an input event brings the type to the
 * receiver, which leaves it in the communicator for the mechanic.
 */
#pragma once

#include <memory>

#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelInputReceiver.h"
#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

// Win and Lose end the play, the other two only change the number of moves.
enum class LevelCheatType { Win = 0, Lose = 1, UseMove = 2, LeaveOneMove = 3 };

/// Debug input: ends the level at once, or removes moves.
class LevelCheatInputEvent : public InputEvent {
 public:
  KIND(LevelCheatInputEvent, InputEvent)
  explicit LevelCheatInputEvent(LevelCheatType type = LevelCheatType::Win) : CheatType(type) {
    AppendId("cheat");
  }
  void Describe(Fields& fields) override;

  LevelCheatType CheatType;
};

class LevelCheatInputCommunicator : public LevelCommunicator {
 public:
  KIND(LevelCheatInputCommunicator, LevelCommunicator)
  bool IsCheating = false;
  // Act reads it only while IsCheating is true, so the initial value has no effect by itself.
  LevelCheatType CheatType = LevelCheatType::Lose;
};

class LevelCheatInputReceiver : public LevelInputReceiver {
 public:
  KIND(LevelCheatInputReceiver, LevelInputReceiver)
  LevelCheatInputReceiver();
  // Returns false and leaves the communicator as it is for other kinds of input, or when the
  // required session isn't active.
  bool ProcessInput(const std::shared_ptr<InputEvent>& input) override;
};

class LevelCheatUpdate : public UpdatePackage {
 public:
  KIND(LevelCheatUpdate, UpdatePackage)
};

class LevelCheatInputMechanic : public LevelMechanic {
 public:
  KIND(LevelCheatInputMechanic, LevelMechanic)
  LevelCheatInputMechanic();
  bool Act() override;

 private:
  void TakeMoves(bool isAllButOne);
};
