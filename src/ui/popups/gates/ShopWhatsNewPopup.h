#pragma once

#include "presentation/popups/Popup.h"

/// Announces that a shop has opened. Shows it to the player, or skips the introduction.
class ShopWhatsNewPopup : public Popup {
 public:
  static constexpr const char* ClassName = "ShopWhatsNewPopup";
  Handle<Button> LetsGoButton;

  void Describe(Fields& fields) override;
  void Initialize(Action panAndSelectShopAction);
  void OnStart() override;
  /// Skips the tutorials about the shop and its levels.
  void Back() override;

 private:
  Action _changeWorldSelectNodeAction;
};
