#pragma once

#include "presentation/popups/Popup.h"

/// The player has to wait: who opened it closes it.
class LoadingPopup : public Popup {
 public:
  static constexpr const char* ClassName = "LoadingPopup";
  bool AllowsBackKey() const override { return false; }
};
