#pragma once

#include <vector>

#include "level/engine/board/ElementVariantConfiguration.h"
#include "level/engine/profiles/ElementSet.h"

/// Elements that an obstacle can create. Each one is a separate variant.
class KQElementCreationOptionsConfig : public ElementVariantConfiguration {
 public:
  KIND(KQElementCreationOptionsConfig, ElementVariantConfiguration)
  explicit KQElementCreationOptionsConfig(std::vector<ElementOption> options = {})
      : Options(std::move(options)) {}
  std::vector<ElementOption> Options;
};

/// Numbers of hits that an obstacle can require.
class LayeredSelectionConfiguration : public ElementVariantConfiguration {
 public:
  KIND(LayeredSelectionConfiguration, ElementVariantConfiguration)
  explicit LayeredSelectionConfiguration(std::vector<int> options = {}) : Options(std::move(options)) {}
  std::vector<int> Options;
};
