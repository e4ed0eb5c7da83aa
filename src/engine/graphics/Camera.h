#pragma once

#include "engine/core/EngineObject.h"
#include "engine/core/Geometry.h"

/// Defines the visible part of the world. The first running camera is the main camera.
class Camera : public Component {
 public:
  static constexpr const char* ClassName = "Camera";
  /// Half of the visible height, in world units. Screens narrower than 9:16 show more.
  float HalfHeight = 4.8f;
  Color Background{0, 0, 0, 1};

  void Describe(Fields& fields) override;

  /// Returns null if no camera is running.
  static Camera* Main();

  /// Width divided by height.
  float Aspect() const;
  /// Transforms world coordinates to screen coordinates, which start at the lower left.
  Affine WorldToScreen() const;
  Vec3 WorldToScreen(Vec3 world) const { return WorldToScreen().Apply(world.XY()); }
  Vec3 ScreenToWorld(Vec3 screen) const { return WorldToScreen().Inverse().Apply(screen.XY()); }

 protected:
  void OnEnable() override;
  void OnDisable() override;
};
