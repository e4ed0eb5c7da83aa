#pragma once

#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "presentation/popups/Popup.h"

/// The menu of a running level: back to it, or out of it.
class PauseGamePopup : public Popup {
 public:
  static constexpr const char* ClassName = "PauseGamePopup";
  // All optional; the last two are for developers.
  Handle<Button> HomeButton, CheatWinButton, CheatLoseButton;
  /// Says that leaving costs a life.
  Handle<EngineObject> LifeCost;

  void Describe(Fields& fields) override;
  void Populate(bool hasMoved);
  /// Leaves the level, which counts as lost. In a shop it may ask first.
  void GiveUp();
  void Cheat(LevelCheatType type);

 protected:
  void OnStart() override;

 private:
  void LeaveLevel();
  void SetupDebugButton(const Handle<Button>& button, LevelCheatType type);
};
