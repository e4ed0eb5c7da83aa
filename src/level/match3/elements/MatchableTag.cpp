/*
 * Gives pieces their matching colour and lists the colours they may take. The tag that loads a
 * configuration owns it, while its copies only borrow a raw pointer, so that owner must outlive
 * them.
 */
#include "level/match3/elements/MatchableTag.h"

#include "level/engine/board/CellElement.h"

const MatchableConfiguration& MatchableConfiguration::Empty() {
  // Lives until the program ends, so tags without a configuration can point to it.
  static const MatchableConfiguration empty;
  return empty;
}

std::unique_ptr<ElementTag> MatchableTag::Copy() const {
  std::unique_ptr<ElementTag> copy = ElementTag::Copy();
  auto& matchable = static_cast<MatchableTag&>(*copy);
  matchable.MatchIdentifier = MatchIdentifier;
  // _ownConfiguration stays null in the copy, which avoids touching a reference count for each
  // piece.
  matchable._configuration = _configuration;
  return copy;
}

void MatchableTag::ImportVariants(const VariantMap& variants) {
  if (const AnyValue* colour = variants.Find("match")) MatchIdentifier = VariantText(*colour);
}

void MatchableTag::ExportVariants(VariantMap& variants) const {
  AddVariant(variants, "match", MatchIdentifier);
}

void MatchableTag::LoadConfig(const ElementConfiguration& config) {
  // Without a match the old pointer stays, so _configuration is never null and
  // ValidMatchIdentifiers needs no check.
  if (auto configuration = config.GetConfig<MatchableConfiguration>()) {
    _ownConfiguration = std::move(configuration);
    _configuration = _ownConfiguration.get();
  }
}

std::vector<CellElementPtr> MatchableTag::BuildAllPossibleVariants() const {
  std::vector<CellElementPtr> variants;
  for (const std::string& colour : ValidMatchIdentifiers()) {
    variants.push_back(Element->Copy());
    variants.back()->GetTag<MatchableTag>()->ChangeMatchIdentifierTo(colour);
  }
  return variants;
}

void MatchableTag::ChangeMatchIdentifierTo(const std::string& newId) {
  MatchIdentifier = newId;
  Element->RebuildVariantIds();
}
