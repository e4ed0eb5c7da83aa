#pragma once

#include "level/match3/elements/LayeredElement.h"

/// Doesn't move. Opened by adjacent matches.
class Box : public LayeredElement {
 public:
  CELL_ELEMENT(Box, LayeredElement)
  Box() { AppendId("box"); }
  void LoadAllData() override;
};
