#pragma once

#include "level/match3/elements/MatchThreeElement.h"

class CascadingElementGenerator;

/// Falls in place of a new piece until it is known where that comes to rest, and so what it had best be.
class BlankDynamicElement : public MatchThreeElement {
 public:
  CELL_ELEMENT(BlankDynamicElement, MatchThreeElement)
  BlankDynamicElement() { AppendId("blank"); }
  void LoadAllData() override { AddAbilityTag<CascadableTag>(); }

  CascadingElementGenerator* LinkedGenerator = nullptr;
};
