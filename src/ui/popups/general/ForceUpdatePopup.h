#pragma once

#include "ui/popups/general/ProblemOkPopup.h"

/// The game can't go on without an update. Stays until the player leaves the game.
class ForceUpdatePopup : public ProblemOkPopup {
 public:
  static constexpr const char* ClassName = "ForceUpdatePopup";
  bool AllowsBackKey() const override { return false; }
};
