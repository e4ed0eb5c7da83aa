/*
 * Stores which kind of element its owner can create and translates that choice to and from the
 * owner's variants. The configuration lists the choices for BuildAllPossibleVariants, while
 * MakeElement uses only the one in Option.
 */
#include "level/rules/obstacles/CreationExtension.h"

#include <algorithm>

#include "level/engine/board/CellElement.h"
#include "level/engine/board/IElementCreator.h"

namespace {

constexpr const char* ElementKey = "create";

/// Replaces the separator "!" in an option's key by "#" or back. Variants are separated by "!" themselves, so
/// they can't contain it.
std::string Exchange(std::string key, char from, char to) {
  std::ranges::replace(key, from, to);
  return key;
}

}  // namespace

std::unique_ptr<CellElementExtension> CreationExtension::Copy() const {
  auto copy = std::make_unique<CreationExtension>();
  copy->Option = Option;
  copy->_configuration = _configuration;
  return copy;
}

void CreationExtension::ImportVariants(const VariantMap& variants) {
  // The text "a#b" is read as the option key "a!b", the reverse of ExportVariants. An option key
  // must therefore not contain "#" itself. Without the variant, Option keeps its value.
  if (const AnyValue* key = variants.Find(ElementKey))
    Option = ElementOption::MakeFromKey(Exchange(VariantText(*key), '#', '!'));
}

void CreationExtension::ExportVariants(VariantMap& variants) const {
  if (Option) AddVariant(variants, ElementKey, Exchange(Option->GetKey(), '!', '#'));
}

void CreationExtension::LoadConfig(const ElementConfiguration& config) {
  if (auto configuration = config.GetConfig<KQElementCreationOptionsConfig>())
    _configuration = std::move(configuration);
}

std::vector<CellElementPtr> CreationExtension::BuildAllPossibleVariants() const {
  std::vector<CellElementPtr> variants;
  if (!_configuration) return variants;
  for (const ElementOption& option : _configuration->Options) {
    variants.push_back(Element->Copy());
    // Set before the ids are rebuilt, because the option is exported as one of the variants.
    variants.back()->GetExtension<CreationExtension>()->Option = option;
    variants.back()->RebuildVariantIds();
  }
  return variants;
}

CellElementPtr CreationExtension::MakeElement(IElementCreator& creator) const {
  return Option ? creator.MakeFromSet(ElementSet({*Option})) : nullptr;
}
