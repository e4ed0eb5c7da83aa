/*
 * Stores a colour as an extension and moves it between variants, copies and configuration. It uses
 * the variant name "color", whereas MatchableTag uses "match", so the two don't read each other's
 * value.
 */
#include "level/match3/elements/MatchAssociationExtension.h"

#include "level/engine/board/CellElement.h"

std::unique_ptr<CellElementExtension> MatchAssociationExtension::Copy() const {
  auto copy = std::make_unique<MatchAssociationExtension>();
  copy->MatchIdentifier = MatchIdentifier;
  copy->_configuration = _configuration;
  return copy;
}

void MatchAssociationExtension::ImportVariants(const VariantMap& variants) {
  // The text isn't checked against the valid colours. Without the variant the current colour
  // stays.
  if (const AnyValue* colour = variants.Find("color")) MatchIdentifier = VariantText(*colour);
}

void MatchAssociationExtension::ExportVariants(VariantMap& variants) const {
  AddVariant(variants, "color", MatchIdentifier);
}

void MatchAssociationExtension::LoadConfig(const ElementConfiguration& config) {
  if (auto configuration = config.GetConfig<MatchableConfiguration>())
    _configuration = std::move(configuration);
}

std::vector<CellElementPtr> MatchAssociationExtension::BuildAllPossibleVariants() const {
  std::vector<CellElementPtr> variants;
  for (const std::string& colour : ValidMatchIdentifiers()) {
    variants.push_back(Element->Copy());
    // Also rebuilds the ids of the copy, so the loop needs no separate step for that.
    variants.back()->GetExtension<MatchAssociationExtension>()->ChangeMatchIdentifierTo(colour);
  }
  return variants;
}

void MatchAssociationExtension::ChangeMatchIdentifierTo(const std::string& newId) {
  MatchIdentifier = newId;
  Element->RebuildVariantIds();
}
