#pragma once

#include "ui/drawer/NavigationButton.h"

/// There once the player has deliveries; marked when one of them needs him.
class NavigationButtonDeliveries : public NavigationButton {
 public:
  static constexpr const char* ClassName = "NavigationButtonDeliveries";
  bool ShouldDisplay() const override;
  void RefreshNotification() override;

 protected:
  void OnFrame() override { RefreshNotification(); }
};
