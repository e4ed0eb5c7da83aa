#pragma once

#include "ui/popups/general/SimpleInfoPopup.h"

/// Explains that shops are closed while the player has an unlimited booster, and shows the remaining time.
class ShopLockedPopup : public SimpleInfoPopup {
 public:
  static constexpr const char* ClassName = "ShopLockedPopup";
  Handle<Label> TimerLabel;

  void Describe(Fields& fields) override;

 protected:
  void OnFrame() override;
};
