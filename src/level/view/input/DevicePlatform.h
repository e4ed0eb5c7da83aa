#pragma once

#include "engine/core/Geometry.h"
#include "level/engine/session/CellPositionInputEvent.h"

/// How the level reads the player's finger on this kind of device.
class DevicePlatform {
 public:
  virtual ~DevicePlatform() = default;
  virtual TouchState GetTouchState() const = 0;
  /// In screen points.
  virtual Vec2 GetTouchPosition() const = 0;
  virtual bool HasTouchPosition() const = 0;
};

/// The mouse, while its button is down. Touches that a canvas has taken are not seen here.
class DesktopPlatform : public DevicePlatform {
 public:
  TouchState GetTouchState() const override;
  /// The last known one while nothing is held.
  Vec2 GetTouchPosition() const override;
  bool HasTouchPosition() const override;

 private:
  mutable Vec2 _lastPosition;
};
