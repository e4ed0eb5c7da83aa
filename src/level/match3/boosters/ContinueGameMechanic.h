#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelInputReceiver.h"
#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

/// The player's answer after running out of moves.
class ContinueGameEvent : public InputEvent {
 public:
  KIND(ContinueGameEvent, InputEvent)
  static constexpr const char* CLASS_ID = "input_continue-game";
  ContinueGameEvent() { ClassId = CLASS_ID; }
  ContinueGameEvent(bool didInsertCoin, std::vector<std::string> boosters) : ContinueGameEvent() {
    DidInsertCoinForContinue = didInsertCoin;
    RequestedBoosterAddition = std::move(boosters);
  }
  void Describe(Fields& fields) override;

  /// The player paid to continue.
  bool DidInsertCoinForContinue = false;
  std::vector<std::string> RequestedBoosterAddition;
};

class ContinueGameCommunicator : public LevelCommunicator {
 public:
  KIND(ContinueGameCommunicator, LevelCommunicator)
  std::shared_ptr<ContinueGameEvent> RequestedEvent;
  /// Moves added by continuing the game.
  int NumberOfContinuedMoves = 0;
};

class ContinueGameInputReceiver : public LevelInputReceiver {
 public:
  KIND(ContinueGameInputReceiver, LevelInputReceiver)
  ContinueGameInputReceiver();
  bool ProcessInput(const std::shared_ptr<InputEvent>& input) override;
};

class ContinueGameUpdate : public UpdatePackage {
 public:
  KIND(ContinueGameUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  std::shared_ptr<const ContinueGameEvent> ContinueEvent;
};

/// Waits for the player's answer. Then grants the purchase and continues with the next turn, or ends the
/// game.
class ContinueGameMechanic : public LevelMechanic {
 public:
  KIND(ContinueGameMechanic, LevelMechanic)
  ContinueGameMechanic();
  bool Act() override;

 private:
  void UseBoosters(const std::vector<std::string>& boosterIds, const std::string& referenceId);
};
