#include "engine/widgets/DimmingPlane.h"

#include "engine/core/EngineObject.h"

std::vector<Rect> DimmingPlane::Holes() const {
  std::vector<Rect> holes;
  const Affine toOwn = GetTransform().ToWorld().Inverse();
  for (const PlaneHole* hole : Object().GetComponentsInChildren<PlaneHole>()) {
    if (!hole->GetRect()) continue;
    const Rect world = hole->GetRect()->WorldRect();
    const Vec2 low = toOwn.Apply({world.X, world.Y}), high = toOwn.Apply({world.Right(), world.Top()});
    holes.push_back({low.X, low.Y, high.X - low.X, high.Y - low.Y});
  }
  return holes;
}

void DimmingPlane::Draw(const UiPaint& paint) {
  paint.List.AddPlaneWithHoles(paint.Place, GetRect()->LocalRect(), Holes(), Tint(paint));
}

bool DimmingPlane::IsHit(Vec2 local) const {
  if (!UiElement::IsHit(local)) return false;
  const std::vector<Rect> holes = Holes();
  return std::none_of(holes.begin(), holes.end(), [&](const Rect& hole) { return hole.Contains(local); });
}
