#pragma once

#include "ui/popups/general/SimpleInfoPopup.h"

/// Shops are closed while the player has an unlimited booster. Shows the remaining time.
class ShopLockedPopup : public SimpleInfoPopup {
 public:
  static constexpr const char* ClassName = "ShopLockedPopup";
  Handle<Label> TimerLabel;

  void Describe(Fields& fields) override;

 protected:
  void OnFrame() override;
};
