#pragma once

#include "level/engine/session/LevelMechanic.h"

/// Executes queued formations, one per call.
class FormElementMechanic : public LevelMechanic {
 public:
  KIND(FormElementMechanic, LevelMechanic)
  FormElementMechanic();
  bool Act() override;
};
