#pragma once

#include <memory>

#include "level/engine/board/CellElementExtension.h"
#include "level/engine/board/ElementVariantConfiguration.h"

class BoardEvent;
class ElementClear;

/// Maximum number of hits needed to remove an element.
class LayeredConfiguration : public ElementVariantConfiguration {
 public:
  KIND(LayeredConfiguration, ElementVariantConfiguration)
  explicit LayeredConfiguration(int maxTotalLayers = 1) : MaxTotalLayers(maxTotalLayers) {}
  int MaxTotalLayers;
};

/// Each extra layer lets the element survive one clear.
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
