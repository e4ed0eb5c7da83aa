/*
 * Takes the dispensed elements from a CreationExtension, which LoadAllData must add before the
 * other methods are used.
 */
#include "level/rules/obstacles/KQElementDispenser.h"

#include "level/match3/elements/LayeredElementExtension.h"
#include "level/rules/obstacles/CreationExtension.h"

std::vector<CellElementPtr> KQElementDispenser::BuildAllPossibleVariants() const {
  std::vector<CellElementPtr> variants;
  // Expands each option into its layered variants, so two options with three variants each give
  // six entries.
  for (const CellElementPtr& option : GetExtension<CreationExtension>()->BuildAllPossibleVariants()) {
    for (CellElementPtr& variant :
         option->GetExtension<LayeredElementExtension>()->BuildAllPossibleVariants())
      variants.push_back(std::move(variant));
  }
  return variants;
}

void KQElementDispenser::LoadAllData() {
  ElementDispenser::LoadAllData();
  AddExtension<CreationExtension>();
}

CellElementPtr KQElementDispenser::MakeElementToDispense(IElementCreator& creator) const {
  return GetExtension<CreationExtension>()->MakeElement(creator);
}
