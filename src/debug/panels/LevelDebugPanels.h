#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

/// Changes the running level, and chooses who plays the next ones.
class LevelDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;

 private:
  void AddPlaythrough();
};

/// Leads anywhere on the map without playing.
class LevelUnlockDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};
