/*
 * Tests whether a world position lies in a box that follows its object's transform, and keeps the
 * box in the input's list while it is enabled.
 */
#include "engine/platform/BoxCollider.h"

#include "engine/core/Engine.h"
#include "engine/platform/Input.h"

void BoxCollider::Describe(Fields& fields) {
  fields("Size", Size);
  fields("Offset", Offset);
}

bool BoxCollider::Contains(Vec2 world) const {
  const Affine& toWorld = GetTransform().ToWorld();
  if (!toWorld.IsInvertible()) return false;
  // Compares in local space, so rotation and scale need no extra work. The border counts as
  // inside.
  const Vec2 local = toWorld.Inverse().Apply(world) - Offset;
  return std::abs(local.X) <= Size.X / 2 && std::abs(local.Y) <= Size.Y / 2;
}

void BoxCollider::OnEnable() {
  GetEngine().GetInput()._colliders.push_back(this);
}
void BoxCollider::OnDisable() {
  std::erase(GetEngine().GetInput()._colliders, this);
}
