#pragma once

#include <string>
#include <vector>

#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "level/view/input/InputManager.h"

/// Base of the commands that buttons and popups give the level. They have nothing to do each frame.
class LevelCommandInputExtension : public InputExtension {
 public:
  void Update() override {}

 protected:
  /// True without a session or a name.
  bool IsSequenceActive(const std::string& id) const;
};

/// The answer when the moves have run out. It waits here until the level asks for it.
class ContinueGameInputExtension : public LevelCommandInputExtension {
 public:
  static constexpr const char* RequiredSequence = "INSERT_COIN_OR_LOSE";
  void ShouldContinueGame(bool shouldContinue, std::vector<std::string> boosters);
  bool IsLevelWaiting() const { return Callback && IsSequenceActive(RequiredSequence); }
  void Update() override;

 private:
  std::shared_ptr<InputEvent> _answer;
};

/// The choice of a booster for the next touch; an empty id drops it.
class MidGameBoosterSelectionInputExtension : public LevelCommandInputExtension {
 public:
  bool SendMidGameBoosterSelection(const std::string& boosterId);
};

/// Wins or loses at once, for testers.
class LevelCheatInputExtension : public LevelCommandInputExtension {
 public:
  void SendCheatInput(LevelCheatType type);
};

class QuitGameInputExtension : public LevelCommandInputExtension {
 public:
  /// The level can be left only while this sequence runs; empty: always.
  std::string RequiredSequenceForPauseMenu;

  /// In a cascade the player leaves once it has ended, unless the level ends with it.
  void RequestQuitGame() { _isWanted = true; }
  void Update() override;
  bool IsAllowedToShowPauseMenu() const { return IsSequenceActive(RequiredSequenceForPauseMenu); }

 private:
  bool _isWanted = false;
};
