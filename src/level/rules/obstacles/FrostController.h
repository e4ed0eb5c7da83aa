#pragma once

#include "level/engine/board/BoardElement.h"

/// Not built yet: abstract, and no board can hold one.
class FrostController : public BoardElement {
 public:
  KIND(FrostController, BoardElement)
};
