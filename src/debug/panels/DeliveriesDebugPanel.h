#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

class KQStoryMissionService;

/// Changes the player's delivery or selects another one. Also opened by a button in the drawer's delivery
/// window.
class DeliveriesDebugPanel : public SimpleDebugWindowPanel {
 public:
  static constexpr const char* ClassName = "DeliveriesDebugPanel";

 protected:
  void AddOptions() override;

 private:
  /// Updates this page and the delivery window after the change.
  void ChangeOption(const std::string& title, std::function<void(KQStoryMissionService&)> change);
};
