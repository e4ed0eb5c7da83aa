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
  /// Shows the change at once in the deliveries window. If it closes, the menu closes and the new task's
  /// narrative starts.
  void ChangeOption(const std::string& title, std::function<void(KQStoryMissionService&)> change,
                    bool closes = false);
};
