#pragma once

#include <memory>

#include "framework/core/Fields.h"

/// Additional settings of a single play, such as the chosen boosters.
class LevelAdditions : public Describable {
 public:
  virtual std::shared_ptr<LevelAdditions> Make() const { return std::make_shared<LevelAdditions>(); }
  virtual std::shared_ptr<LevelAdditions> Copy() const { return Make(); }
};
