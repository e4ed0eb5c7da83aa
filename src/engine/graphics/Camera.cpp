/*
 * Keeps the enabled cameras in the order in which they were enabled, and maps world coordinates to
 * the screen with the camera's position in the centre.
 */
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
  // Screens narrower than 9:16 show everything smaller, so that the sides aren't cropped.
  const float slimmest = 0.5625f;
  // Pixels per world unit. With a half height of 4.8, a 1600x900 screen gives 900 / 9.6 = 93.75,
  // and a 450x900 one 800 / 9.6 = 83.3.
  const float points = std::min(screen.Y, screen.X / slimmest) / (2 * std::max(HalfHeight, 1e-4f));
  const Transform& own = GetTransform();
  return Affine::Of(screen / 2, 0, {points, points}) *
         Affine::Of(own.Position().XY(), own.Rotation(), {1, 1}).Inverse();
}

void Camera::OnEnable() {
  Running().push_back(this);
}
void Camera::OnDisable() {
  std::erase(Running(), this);
}
