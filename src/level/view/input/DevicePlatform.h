#pragma once

#include "engine/core/Geometry.h"
#include "level/engine/session/CellPositionInputEvent.h"

/// Provides the state and position of a touch or the mouse.
class DevicePlatform {
 public:
  virtual ~DevicePlatform() = default;
  virtual TouchState GetTouchState() const = 0;
  /// In screen coordinates.
  virtual Vec2 GetTouchPosition() const = 0;
  virtual bool HasTouchPosition() const = 0;
};

/// The mouse, while its button is pressed. Touches on canvases are excluded.
class DesktopPlatform : public DevicePlatform {
 public:
  TouchState GetTouchState() const override;
  /// Last known position while the button isn't pressed.
  Vec2 GetTouchPosition() const override;
  bool HasTouchPosition() const override;

 private:
  mutable Vec2 _lastPosition;
};
