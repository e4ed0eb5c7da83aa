/*
 * Converts loosely typed variant values to text or integers, and gives tags their default copy and
 * variant list.
 */
#include "level/engine/board/ElementTag.h"

#include <cmath>

#include "framework/core/Json.h"
#include "level/engine/board/CellElement.h"

void AddVariant(VariantMap& variants, const std::string& name, AnyValue value) {
  if (!variants.Add(name, std::move(value)))
    throw std::invalid_argument("an element exports a variant twice: " + name);
}

std::string VariantText(const AnyValue& value) {
  if (value.IsNone()) return "";
  if (const auto* text = value.As<std::string>()) return *text;
  if (const auto* number = value.As<int64_t>()) return std::to_string(*number);
  return WriteJson(value);
}

int VariantNumber(const AnyValue& value) {
  if (const auto* number = value.As<int64_t>()) return static_cast<int>(*number);
  // Halves round away from zero: 2.5 gives 3 and -2.5 gives -3.
  if (const auto* number = value.As<double>()) return static_cast<int>(std::lround(*number));
  // Reads the leading number and ignores the rest, so "12ab" gives 12.
  return value.IsNone() ? 0 : std::stoi(VariantText(value));
}

std::unique_ptr<ElementTag> ElementTag::Copy() const {
  std::unique_ptr<ElementTag> copy = Make();
  // `Make` starts from defaults, so the flag must be carried over. `Element` isn't copied.
  copy->DoesBlockAllLayers = DoesBlockAllLayers;
  return copy;
}

std::vector<CellElementPtr> ElementTag::BuildAllPossibleVariants() const {
  return {Element->shared_from_this()};
}
