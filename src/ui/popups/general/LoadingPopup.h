#pragma once

#include "presentation/popups/Popup.h"

/// Blocks the game during a wait. Closed by the caller.
class LoadingPopup : public Popup {
 public:
  static constexpr const char* ClassName = "LoadingPopup";
  bool AllowsBackKey() const override { return false; }
};
