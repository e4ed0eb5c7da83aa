#pragma once

#include <deque>
#include <string>
#include <vector>

#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "level/view/input/InputManager.h"

/// Base of commands that buttons and popups send to the level. By default there is no per-frame update.
class LevelCommandInputExtension : public InputExtension {
 public:
  void Update() override {}

 protected:
  /// Also returns true if there is no session or the id is empty.
  bool IsSequenceActive(const std::string& id) const;
};

/// The player's answer to the out-of-moves popup. Kept until the level asks for it.
class ContinueGameInputExtension : public LevelCommandInputExtension {
 public:
  static constexpr const char* RequiredSequence = "INSERT_COIN_OR_LOSE";
  void ShouldContinueGame(bool shouldContinue, std::vector<std::string> boosters);
  bool IsLevelWaiting() const { return Callback && IsSequenceActive(RequiredSequence); }
  void Update() override;

 private:
  std::shared_ptr<InputEvent> _answer;
};

/// Selects a booster for the next touch. An empty id cancels the selection.
class MidGameBoosterSelectionInputExtension : public LevelCommandInputExtension {
 public:
  bool SendMidGameBoosterSelection(const std::string& boosterId);
};

/// Debug commands: end the level or remove moves. They wait until the level takes them.
class LevelCheatInputExtension : public LevelCommandInputExtension {
 public:
  /// Commands are taken only while this sequence runs; empty: always.
  std::string RequiredSequence;

  void SendCheatInput(LevelCheatType type);
  void Update() override;

 private:
  std::deque<LevelCheatType> _waiting;
};

class QuitGameInputExtension : public LevelCommandInputExtension {
 public:
  /// Sequence during which the level can be left; empty: always.
  std::string RequiredSequenceForPauseMenu;

  /// Waits until the level can be left. The request is dropped if the out-of-moves offer opens first.
  void RequestQuitGame() { _isWanted = true; }
  void Update() override;
  bool IsAllowedToShowPauseMenu() const { return IsSequenceActive(RequiredSequenceForPauseMenu); }
  /// False once the level is won or lost.
  bool IsLevelUndecided() const;

 private:
  bool _isWanted = false;
};
