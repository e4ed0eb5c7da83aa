#pragma once

#include "level/match3/elements/LayeredElement.h"

/// Doesn't move. Loses a layer with each hit, for example by an adjacent match.
class Box : public LayeredElement {
 public:
  CELL_ELEMENT(Box, LayeredElement)
  Box() { AppendId("box"); }
  void LoadAllData() override;
};
