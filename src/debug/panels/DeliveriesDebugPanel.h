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
  /// Adds a row that changes the delivery and updates the deliveries window. If `closes` is true, the row
  /// also closes the menu and starts the new task's narrative.
  void ChangeOption(const std::string& title, std::function<void(KQStoryMissionService&)> change,
                    bool closes = false);
};
