#pragma once

#include "level/view/board/BoardView.h"

/// While the player thinks, a piece sways and glints now and then.
class RestingBoardViewExtension : public BoardViewExtension {
 public:
  void DoUpdateCycle() override;

 private:
  double _next = 0;
};
