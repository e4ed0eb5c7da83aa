#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

/// Changes the running level, and selects whether the player or the computer plays the next ones.
class LevelDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;

 private:
  void AddPlaythrough();
};

/// Changes the progress on the map without playing.
class LevelUnlockDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};
