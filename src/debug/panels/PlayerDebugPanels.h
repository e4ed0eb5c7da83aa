#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

/// Takes things away from the player.
class PlayerClearDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};

/// Gives things to the player.
class PlayerCredittingDebugMenu : public SimpleDebugWindowPanel {
 public:
  static void TestOpenMysteryBox(const std::string& type);
  static void GiveDiamondFragment();

 protected:
  void AddOptions() override;
};
