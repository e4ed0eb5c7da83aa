#pragma once

#include "engine/core/Geometry.h"

/// A touch as a canvas hands it on; positions are in the world.
struct UiTouch {
  Vec2 Start, Position, Delta;
};

/// Interface of components that answer touches. A touch goes to the nearest one at or above the element that
/// it falls on, and stays with it until its end, unless a receiver further up wants it as a drag.
class TouchReceiver {
 public:
  virtual ~TouchReceiver() = default;
  virtual void OnPress(const UiTouch& touch) {}
  virtual void OnDrag(const UiTouch& touch) {}
  /// `isClick`: the finger was lifted over the element where it began. Also ends a touch that was taken away.
  virtual void OnRelease(const UiTouch& touch, bool isClick) {}
  /// The finger has moved so far that it is no tap. True takes the touch over.
  virtual bool WantsDrag(Vec2 way) const { return false; }
};
