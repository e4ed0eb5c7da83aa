#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

/// Removes the player's possessions and progress.
class PlayerClearDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};

/// Gives the player coins, boosters and other rewards.
class PlayerCredittingDebugMenu : public SimpleDebugWindowPanel {
 public:
  static void TestOpenMysteryBox(const std::string& type);
  static void GiveDiamondFragment();

 protected:
  void AddOptions() override;
};
