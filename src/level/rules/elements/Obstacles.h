#pragma once

#include "level/engine/board/BoardElement.h"
#include "level/match3/elements/LayeredElement.h"

// The obstacles that the rules of matching and of the turn know by their classes. Not built yet: they are
// abstract and no board can hold one.

/// Holds a piece in its place until it is hit.
class LockObstacle : public LayeredElement {
 public:
  KIND(LockObstacle, LayeredElement)
};

class FrostController : public BoardElement {
 public:
  KIND(FrostController, BoardElement)
};

class FlipperObstacle : public MatchThreeElement {
 public:
  KIND(FlipperObstacle, MatchThreeElement)
};

class ConveyorBeltController : public BoardElement {
 public:
  KIND(ConveyorBeltController, BoardElement)
};

class ColorEnergizer : public MatchThreeElement {
 public:
  KIND(ColorEnergizer, MatchThreeElement)
};
