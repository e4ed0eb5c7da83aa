#include "engine/graphics/Camera.h"

#include "engine/core/Engine.h"

namespace {
std::vector<Camera*>& Running() {
  static std::vector<Camera*> cameras;
  return cameras;
}
}  // namespace

void Camera::Describe(Fields& fields) {
  fields("HalfHeight", HalfHeight);
  fields("Background", Background);
}

Camera* Camera::Main() {
  return Running().empty() ? nullptr : Running().front();
}

float Camera::Aspect() const {
  const Vec2 screen = GetEngine().ScreenSize();
  return screen.Y > 0 ? screen.X / screen.Y : 1;
}

Affine Camera::WorldToScreen() const {
  const Vec2 screen = GetEngine().ScreenSize();
  const float points = screen.Y / (2 * std::max(HalfHeight, 1e-4f));
  const Transform& own = GetTransform();
  return Affine::Of(screen / 2, 0, {points, points}) *
         Affine::Of(own.Position().XY(), own.Rotation(), {1, 1}).Inverse();
}

Rect Camera::SeenWorld() const {
  const Affine toWorld = WorldToScreen().Inverse();
  const Vec2 screen = GetEngine().ScreenSize();
  Vec2 low = toWorld.Apply({}), high = low;
  for (const Vec2 corner : {Vec2{screen.X, 0}, Vec2{0, screen.Y}, screen}) {
    const Vec2 world = toWorld.Apply(corner);
    low = {std::min(low.X, world.X), std::min(low.Y, world.Y)};
    high = {std::max(high.X, world.X), std::max(high.Y, world.Y)};
  }
  return {low.X, low.Y, high.X - low.X, high.Y - low.Y};
}

void Camera::OnEnable() {
  Running().push_back(this);
}
void Camera::OnDisable() {
  std::erase(Running(), this);
}
