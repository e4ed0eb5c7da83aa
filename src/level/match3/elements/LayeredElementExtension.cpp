/*
 * Counts the extra layers of an element and takes one off per clear, removing the element once
 * none is left. An element with n layers therefore needs n + 1 clears. Max limits only the
 * variants that are built, not the imported or current count.
 */
#include "level/match3/elements/LayeredElementExtension.h"

#include <algorithm>

#include "level/engine/board/Cell.h"
#include "level/match3/board/ElementClear.h"

std::unique_ptr<CellElementExtension> LayeredElementExtension::Copy() const {
  auto copy = std::make_unique<LayeredElementExtension>();
  copy->Max = Max;
  copy->AmountOfLayers = AmountOfLayers;
  return copy;
}

void LayeredElementExtension::ImportVariants(const VariantMap& variants) {
  if (const AnyValue* layers = variants.Find("layer"))
    AmountOfLayers = std::clamp(VariantNumber(*layers), 0, 100);
}

void LayeredElementExtension::ExportVariants(VariantMap& variants) const {
  AddVariant(variants, "layer", AmountOfLayers);
}

void LayeredElementExtension::LoadConfig(const ElementConfiguration& config) {
  if (const auto layered = config.GetConfig<LayeredConfiguration>()) Max = layered->MaxTotalLayers;
}

std::vector<CellElementPtr> LayeredElementExtension::BuildAllPossibleVariants() const {
  std::vector<CellElementPtr> variants;
  // A Max of 3 gives variants with 0, 1 and 2 layers, which need 1, 2 and 3 hits.
  for (int layers = 0; layers < Max; ++layers) {
    variants.push_back(Element->Copy());
    variants.back()->GetExtension<LayeredElementExtension>()->AmountOfLayers = layers;
    variants.back()->RebuildVariantIds();
  }
  return variants;
}

std::shared_ptr<ElementClear> LayeredElementExtension::Clear(const std::shared_ptr<BoardEvent>& boardEvent) {
  Cell& cell = *Element->ParentCell;
  auto clear = std::make_shared<ElementClear>();
  // Copied before anything changes, so that the record shows the state before the hit.
  clear->PreviousCellElement = Element->Copy();
  clear->Pos = cell.GetPosition();
  clear->OriginEvent = boardEvent;
  // Keeps the element alive: the cell may hold the last reference.
  const CellElementPtr element = Element->shared_from_this();
  if (AmountOfLayers < 1) {
    cell.RemoveElement(Element);
  } else {
    clear->IsARemoval = false;
    clear->IsLayerChange = true;
    --AmountOfLayers;
    Element->RebuildVariantIds();
  }
  // A copy rather than the live element, so later hits don't alter this record.
  clear->AfterClearElement = element->Copy();
  return clear;
}
