#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

/// Selects the back end's environment for the next start. Each choice quits the game.
class GameServerSelectorPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};

/// Like GameServerSelectorPanel, for the live-ops service.
class LeanplumServerSelectorPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};
