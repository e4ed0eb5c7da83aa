/*
 * Leaves the choice and creation of farmed elements to a CreationExtension, which LoadAllData must
 * add before the other methods are used.
 */
#include "level/rules/obstacles/KQElementFarm.h"

#include "level/rules/obstacles/CreationExtension.h"

std::vector<CellElementPtr> KQElementFarm::BuildAllPossibleVariants() const {
  return GetExtension<CreationExtension>()->BuildAllPossibleVariants();
}

void KQElementFarm::LoadAllData() {
  AddExtension<CreationExtension>();
}

CellElementPtr KQElementFarm::MakeElementToFarm(IElementCreator& creator) const {
  return GetExtension<CreationExtension>()->MakeElement(creator);
}
