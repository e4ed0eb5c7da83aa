#pragma once

#include "level/match3/elements/MatchThreeElement.h"

class CascadingElementGenerator;

/// Placeholder for a new piece, which is chosen when its final position is known.
class BlankDynamicElement : public MatchThreeElement {
 public:
  CELL_ELEMENT(BlankDynamicElement, MatchThreeElement)
  BlankDynamicElement() { AppendId("blank"); }
  void LoadAllData() override { AddAbilityTag<CascadableTag>(); }

  CascadingElementGenerator* LinkedGenerator = nullptr;
};
