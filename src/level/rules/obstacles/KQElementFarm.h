#pragma once

#include "level/rules/obstacles/ElementFarm.h"

/// Farms one element of the kind in its variant "create" per hit.
class KQElementFarm : public ElementFarm {
 public:
  CELL_ELEMENT(KQElementFarm, ElementFarm)
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  void LoadAllData() override;
  CellElementPtr MakeElementToFarm(IElementCreator& creator) const override;
  int GetNumberOfElementsToFarmOnEvent() const override { return 1; }
};
