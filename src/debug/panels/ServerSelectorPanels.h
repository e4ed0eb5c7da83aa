#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

/// Chooses the back end's environment for the next start; every choice ends the game.
class GameServerSelectorPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};

/// The same for the live-ops service.
class LeanplumServerSelectorPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};
