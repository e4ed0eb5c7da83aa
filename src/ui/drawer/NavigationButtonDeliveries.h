#pragma once

#include "ui/drawer/NavigationButton.h"

/// Hidden until deliveries are available. Marked when a delivery needs the player's attention.
class NavigationButtonDeliveries : public NavigationButton {
 public:
  static constexpr const char* ClassName = "NavigationButtonDeliveries";
  bool ShouldDisplay() const override;
  void RefreshNotification() override;

 protected:
  void OnFrame() override { RefreshNotification(); }
};
