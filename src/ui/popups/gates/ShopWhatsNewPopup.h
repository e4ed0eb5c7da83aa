#pragma once

#include "presentation/popups/Popup.h"

/// Tells that a shop has opened. The player is led there, or goes without an introduction.
class ShopWhatsNewPopup : public Popup {
 public:
  static constexpr const char* ClassName = "ShopWhatsNewPopup";
  Handle<Button> LetsGoButton;

  void Describe(Fields& fields) override;
  void Initialize(Action panAndSelectShopAction);
  void OnStart() override;
  /// Opts out of all that would explain the shop.
  void Back() override;

 private:
  Action _changeWorldSelectNodeAction;
};
