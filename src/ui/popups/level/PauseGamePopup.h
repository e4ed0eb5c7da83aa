#pragma once

#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "presentation/popups/Popup.h"

/// Menu of a running level.
class PauseGamePopup : public Popup {
 public:
  static constexpr const char* ClassName = "PauseGamePopup";
  // Optional. The cheat buttons are for debugging.
  Handle<Button> HomeButton, CheatWinButton, CheatLoseButton;
  /// Tells the player that leaving costs a life.
  Handle<EngineObject> LifeCost;

  void Describe(Fields& fields) override;
  void Populate(bool hasMoved);
  /// Leaves the level. Asks for confirmation first if the player would lose a win in a shop.
  void GiveUp();
  void Cheat(LevelCheatType type);

 protected:
  void OnStart() override;
  void OnFrame() override;

 private:
  void LeaveLevel();
  void SetupDebugButton(const Handle<Button>& button, LevelCheatType type);
  bool _hasMoved = false;
};
