#pragma once

#include "level/engine/session/LevelMechanic.h"

/// Adds queued elements to their cells, one per call.
class FormElementMechanic : public LevelMechanic {
 public:
  KIND(FormElementMechanic, LevelMechanic)
  FormElementMechanic();
  bool Act() override;
};
