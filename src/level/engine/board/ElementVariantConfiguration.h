#pragma once

#include <memory>
#include <stdexcept>
#include <vector>

#include "framework/core/Kind.h"

/// Game-specific settings for the tags and extensions of a kind of element, such as its valid colours.
class ElementVariantConfiguration {
 public:
  KIND_ROOT(ElementVariantConfiguration)
  virtual ~ElementVariantConfiguration() = default;
};

/// The configurations of one kind of element, at most one of each class.
class ElementConfiguration {
 public:
  void AddConfig(std::shared_ptr<ElementVariantConfiguration> config) {
    for (const auto& known : _configs) {
      if (known->GetKind() == config->GetKind())
        throw std::invalid_argument("a configuration of this class exists");
    }
    _configs.push_back(std::move(config));
  }
  /// Returns the settings of exactly this class, or null.
  template <class T>
  std::shared_ptr<T> GetConfig() const {
    for (const auto& config : _configs) {
      if (config->GetKind() == T::ClassKind) return std::static_pointer_cast<T>(config);
    }
    return nullptr;
  }

 private:
  std::vector<std::shared_ptr<ElementVariantConfiguration>> _configs;
};
