#pragma once

#include "engine/core/EngineObject.h"
#include "engine/core/Geometry.h"

/// Shows the part of the world around its object on the whole screen. The first one that runs is the main
/// camera.
class Camera : public Component {
 public:
  static constexpr const char* ClassName = "Camera";
  /// Half the height that is seen, in world units. Screens slimmer than 9 to 16 see more.
  float HalfHeight = 4.8f;
  Color Background{0, 0, 0, 1};

  void Describe(Fields& fields) override;

  /// Null when no camera runs.
  static Camera* Main();

  /// Width to height of the screen.
  float Aspect() const;
  /// From the world to screen points, counted from the lower left.
  Affine WorldToScreen() const;
  Vec3 WorldToScreen(Vec3 world) const { return WorldToScreen().Apply(world.XY()); }
  Vec3 ScreenToWorld(Vec3 screen) const { return WorldToScreen().Inverse().Apply(screen.XY()); }

 protected:
  void OnEnable() override;
  void OnDisable() override;
};
