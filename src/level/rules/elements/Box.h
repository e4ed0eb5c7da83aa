#pragma once

#include "level/match3/elements/LayeredElement.h"

/// Stands fast until neighbouring matches have opened it.
class Box : public LayeredElement {
 public:
  CELL_ELEMENT(Box, LayeredElement)
  Box() { AppendId("box"); }
  void LoadAllData() override;
};
