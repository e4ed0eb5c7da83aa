#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

class KQStoryMissionService;

/// Changes the player's delivery, or jumps to another one. Also behind a button of the drawer's deliveries.
class DeliveriesDebugPanel : public SimpleDebugWindowPanel {
 public:
  static constexpr const char* ClassName = "DeliveriesDebugPanel";

 protected:
  void AddOptions() override;

 private:
  /// What is changed shows at once, in the window of the deliveries and here.
  void ChangeOption(const std::string& title, std::function<void(KQStoryMissionService&)> change);
};
