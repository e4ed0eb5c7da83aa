#pragma once

#include <vector>

#include "level/engine/board/ElementVariantConfiguration.h"
#include "level/engine/profiles/ElementSet.h"

/// What an obstacle can create. Each option makes a variant of its own.
class KQElementCreationOptionsConfig : public ElementVariantConfiguration {
 public:
  KIND(KQElementCreationOptionsConfig, ElementVariantConfiguration)
  explicit KQElementCreationOptionsConfig(std::vector<ElementOption> options = {})
      : Options(std::move(options)) {}
  std::vector<ElementOption> Options;
};

/// How many hits an obstacle may ask for.
class LayeredSelectionConfiguration : public ElementVariantConfiguration {
 public:
  KIND(LayeredSelectionConfiguration, ElementVariantConfiguration)
  explicit LayeredSelectionConfiguration(std::vector<int> options = {}) : Options(std::move(options)) {}
  std::vector<int> Options;
};
