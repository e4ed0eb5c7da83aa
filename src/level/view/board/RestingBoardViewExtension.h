#pragma once

#include "level/view/board/BoardView.h"

/// Lets single pieces sway and glint while the player is idle.
class RestingBoardViewExtension : public BoardViewExtension {
 public:
  void DoUpdateCycle() override;

 private:
  double _next = 0;
};
