#pragma once

#include "ui/popups/general/ProblemOkPopup.h"

/// Tells the player that an update is required. Can't be closed.
class ForceUpdatePopup : public ProblemOkPopup {
 public:
  static constexpr const char* ClassName = "ForceUpdatePopup";
  bool AllowsBackKey() const override { return false; }
};
