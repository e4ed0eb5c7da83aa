#pragma once

#include <memory>

#include "level/engine/board/CellElementExtension.h"
#include "level/engine/board/ElementVariantConfiguration.h"

class BoardEvent;
class ElementClear;

/// Number of hits needed to remove the variant with the most layers.
class LayeredConfiguration : public ElementVariantConfiguration {
 public:
  KIND(LayeredConfiguration, ElementVariantConfiguration)
  explicit LayeredConfiguration(int maxTotalLayers = 1) : MaxTotalLayers(maxTotalLayers) {}
  int MaxTotalLayers;
};

/// Extra layers of an element, each of which lets it survive a clear. Some obstacles use them to count hits.
class LayeredElementExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(LayeredElementExtension, CellElementExtension)
  std::unique_ptr<CellElementExtension> Copy() const override;
  void ImportVariants(const VariantMap& variants) override;
  void ExportVariants(VariantMap& variants) const override;
  void LoadConfig(const ElementConfiguration& config) override;
  std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const override;
  /// Removes a layer, or the element if none is left. The caller reports the returned record.
  std::shared_ptr<ElementClear> Clear(const std::shared_ptr<BoardEvent>& boardEvent);

  int Max = 0;
  int AmountOfLayers = 0;
};
