#pragma once

#include <memory>

#include "level/engine/board/CellElementExtension.h"
#include "level/engine/board/ElementVariantConfiguration.h"

class BoardEvent;
class ElementClear;

/// How many numbers of layers an element comes with.
class LayeredConfiguration : public ElementVariantConfiguration {
 public:
  KIND(LayeredConfiguration, ElementVariantConfiguration)
  explicit LayeredConfiguration(int maxTotalLayers = 1) : MaxTotalLayers(maxTotalLayers) {}
  int MaxTotalLayers;
};

/// Lets an element survive as many clears as it has extra layers.
class LayeredElementExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(LayeredElementExtension, CellElementExtension)
  std::unique_ptr<CellElementExtension> Copy() const override;
  void ImportVariants(const VariantMap& variants) override;
  void ExportVariants(VariantMap& variants) const override;
  void LoadConfig(const ElementConfiguration& config) override;
  std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const override;
  /// Peels a layer, or removes the element when it has none left. The caller reports the record.
  std::shared_ptr<ElementClear> Clear(const std::shared_ptr<BoardEvent>& boardEvent);

  int Max = 0;
  int AmountOfLayers = 0;
};
