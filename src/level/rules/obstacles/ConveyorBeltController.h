#pragma once

#include "level/engine/board/BoardElement.h"

/// Moves one belt by a section each turn. Not built yet: abstract, and no board can hold one.
class ConveyorBeltController : public BoardElement {
 public:
  KIND(ConveyorBeltController, BoardElement)
};
