/*
 * Converts the target's world rectangle into this object's own size and position, and does nothing
 * while the target is missing.
 */
#include "presentation/views/CoversRect.h"

void CoversRect::Follow(const RectTransform& target, float sizeFactor, float margin) {
  _target = target.Object().GetRect();
  _sizeFactor = sizeFactor;
  _margin = margin;
  Fit();
}

void CoversRect::Fit() {
  if (!_target) return;
  const Rect seen = _target->WorldRect();
  const Vec3 scale = GetTransform().WorldScale();
  if (scale.X == 0 || scale.Y == 0) return;
  RectTransform& own = Object().MakeRect();
  own.SetPivot({0.5f, 0.5f});
  // Dividing by the world scale gives local units: a width of 200 at scale 2, factor 1.5 and
  // margin 10 becomes 100 * 1.5 + 20 = 170.
  own.SetSize(Vec2{seen.Width / scale.X, seen.Height / scale.Y} * _sizeFactor + Vec2{_margin, _margin} * 2);
  GetTransform().SetPosition(seen.Center());
}
