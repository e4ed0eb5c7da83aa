#pragma once

#include "level/match3/elements/LayeredElement.h"

/// Can't fall or be swapped. A hit, for example by an adjacent match, removes a layer, or the box if it has
/// none left.
class Box : public LayeredElement {
 public:
  CELL_ELEMENT(Box, LayeredElement)
  Box() { AppendId("box"); }
  void LoadAllData() override;
};
