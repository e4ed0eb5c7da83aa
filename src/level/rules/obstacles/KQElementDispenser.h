#pragma once

#include "level/rules/obstacles/ElementDispenser.h"

/// Needs three hits and dispenses four elements of the kind in its variant "create".
class KQElementDispenser : public ElementDispenser {
 public:
  CELL_ELEMENT(KQElementDispenser, ElementDispenser)
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  void LoadAllData() override;
  CellElementPtr MakeElementToDispense(IElementCreator& creator) const override;
  int GetNumberOfHitsForRelease() const override { return 3; }
  int GetNumberOfElementsToDispenseOnEvent() const override { return 4; }
};
