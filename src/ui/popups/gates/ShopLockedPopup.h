#pragma once

#include "ui/popups/general/SimpleInfoPopup.h"

/// Shops stay closed while a booster may be used without limit; this tells for how long.
class ShopLockedPopup : public SimpleInfoPopup {
 public:
  static constexpr const char* ClassName = "ShopLockedPopup";
  Handle<Label> TimerLabel;

  void Describe(Fields& fields) override;

 protected:
  void OnFrame() override;
};
