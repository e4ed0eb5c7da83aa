#pragma once

#include "level/rules/obstacles/ElementFarm.h"

/// Produces one element per hit, of the kind in its variant "create".
class KQElementFarm : public ElementFarm {
 public:
  CELL_ELEMENT(KQElementFarm, ElementFarm)
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  void LoadAllData() override;
  CellElementPtr MakeElementToFarm(IElementCreator& creator) const override;
  int GetNumberOfElementsToFarmOnEvent() const override { return 1; }
};
