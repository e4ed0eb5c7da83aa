#pragma once

#include "engine/core/Geometry.h"

/// A touch passed on by a canvas, in world coordinates.
struct UiTouch {
  Vec2 Start, Position, Delta;
};

/// Interface of components that handle touches. A touch goes to the nearest receiver, on the touched element
/// or one of its ancestors. It stays there until the end, unless another receiver takes it over as a drag.
class TouchReceiver {
 public:
  virtual ~TouchReceiver() = default;
  virtual void OnPress(const UiTouch& touch) {}
  virtual void OnDrag(const UiTouch& touch) {}
  /// Called when the finger is lifted, or when another receiver takes over the touch. isClick: the finger was
  /// lifted over this receiver.
  virtual void OnRelease(const UiTouch& touch, bool isClick) {}
  /// Called when the finger has moved too far for a tap. Return true to take over the touch.
  virtual bool WantsDrag(Vec2 way) const { return false; }
};
