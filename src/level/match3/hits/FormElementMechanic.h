#pragma once

#include "level/engine/session/LevelMechanic.h"

/// Puts the elements that wait to be formed into their cells, one a call.
class FormElementMechanic : public LevelMechanic {
 public:
  KIND(FormElementMechanic, LevelMechanic)
  FormElementMechanic();
  bool Act() override;
};
