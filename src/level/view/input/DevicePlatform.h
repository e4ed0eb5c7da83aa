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

/// The first touch that no canvas handles: a finger, or the mouse while its button is pressed.
class DesktopPlatform : public DevicePlatform {
 public:
  TouchState GetTouchState() const override;
  /// Returns the last known position if there is no touch.
  Vec2 GetTouchPosition() const override;
  bool HasTouchPosition() const override;

 private:
  mutable Vec2 _lastPosition;
};
