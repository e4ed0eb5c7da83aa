#pragma once

#include "ui/popups/general/SimpleInfoPopup.h"

/// Explains that shops are closed while the player has unlimited boosters, and shows the remaining time of
/// one of them.
class ShopLockedPopup : public SimpleInfoPopup {
 public:
  static constexpr const char* ClassName = "ShopLockedPopup";
  Handle<Label> TimerLabel;

  void Describe(Fields& fields) override;

 protected:
  void OnFrame() override;
};
