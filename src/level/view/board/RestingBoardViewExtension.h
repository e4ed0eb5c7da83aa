#pragma once

#include "level/view/board/BoardView.h"

/// Plays the wave animation on random pieces while the board is at rest.
class RestingBoardViewExtension : public BoardViewExtension {
 public:
  void DoUpdateCycle() override;

 private:
  double _next = 0;
};
