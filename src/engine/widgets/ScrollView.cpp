/*
 * Moves the content inside the view by touch, by wheel or to a given position. A drag moves it at
 * once, while turns of the wheel and the speed left after a drag are worked off in `OnLateFrame`.
 * All of them calculate with the offset between the lower left corners, which runs from minus the
 * hidden size to 0, and pass it to `MoveTo`. `Tell` then reports the result if it differs from the
 * last report. A press or a set position cancels movement that is still under way.
 */
#include "engine/widgets/ScrollView.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"

namespace {

/// Distance per notch of the wheel, and speed of the smooth movement to the new position.
constexpr float PixelsPerNotch = 110, ScrollSpeed = 14;
/// Fraction of the speed that remains after one second of free scrolling.
constexpr float Roll = 0.08f;

// With 300 hidden, the offset stays between -300 and 0. A negative hidden size, when the content
// is smaller than the view, leaves only 0.
float Limit(float offset, float hidden) {
  return std::clamp(offset, -std::max(0.0f, hidden), 0.0f);
}

}  // namespace

Vec2 ScrollView::Hidden() const {
  const Vec2 scale = Content->Object().GetTransform().LocalScale().XY();
  return Content->Size() * scale - GetRect()->Size();
}

Vec2 ScrollView::Offset() const {
  const Rect content = Content->LocalRect();
  // Goes through world space, so frames between the view and the content, and their scales, are
  // included.
  const Vec2 corner =
      GetTransform()
          .InverseTransformPoint(Content->Object().GetTransform().TransformPoint({content.X, content.Y}))
          .XY();
  const Rect own = GetRect()->LocalRect();
  return {corner.X - own.X, corner.Y - own.Y};
}

void ScrollView::MoveTo(Vec2 offset) {
  // Converts the movement to the space of the content's parent, which may be a frame between the view and the
  // content.
  const Vec2 way = offset - Offset();
  if (way == Vec2{}) return;
  const EngineObject* parent = Content->Object().Parent();
  const Vec2 world = GetTransform().ToWorld().ApplyDirection(way);
  const Vec2 local = parent ? parent->GetTransform().ToWorld().Inverse().ApplyDirection(world) : world;
  Content->SetAnchoredPosition(Content->AnchoredPosition() + local);
}

Vec2 ScrollView::NormalizedPosition() const {
  if (!Content) return {0, 1};
  const Vec2 hidden = Hidden(), offset = Offset();
  // With 600 hidden, an offset of -600 aligns the upper edges and gives 1, and an offset of 0
  // gives 0. The checks also prevent a division by 0.
  return {hidden.X > 0 ? -offset.X / hidden.X : 0, hidden.Y > 0 ? -offset.Y / hidden.Y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  if (!Content) return;
  const Vec2 hidden = Hidden();
  Vec2 offset = Offset();
  if (hidden.X > 0) offset.X = -position.X * hidden.X;
  if (hidden.Y > 0) offset.Y = -position.Y * hidden.Y;
  // Otherwise the next late frame would carry the content away from the position set here.
  _speed = _toRoll = {};
  MoveTo(offset);
  Tell();
}

void ScrollView::Tell() {
  const Vec2 position = NormalizedPosition(), hidden = Hidden();
  if (position == _reportedPosition && hidden == _reportedHidden) return;
  // Stored before the signal is sent, so that a listener which moves the view, and thus calls
  // `Tell` again, doesn't cause the same report twice.
  _reportedPosition = position;
  _reportedHidden = hidden;
  Changed(position);
}

bool ScrollView::Turn(Vec2 notches) {
  if (!Content || _isHeld) return false;
  // Vertical wheels also scroll horizontal views.
  if (!IsVertical && notches.X == 0) notches.X = -notches.Y;
  const Vec2 hidden = Hidden();
  const Vec2 way{IsHorizontal && hidden.X > 0 ? -notches.X * PixelsPerNotch : 0,
                 IsVertical && hidden.Y > 0 ? -notches.Y * PixelsPerNotch : 0};
  if (way == Vec2{}) return false;
  _speed = {};
  // Added to the rest of earlier turns, so quick notches add up. `OnLateFrame` limits the movement
  // at the edges.
  _toRoll += way;
  return true;
}

void ScrollView::OnPress(const UiTouch&) {
  _isHeld = true;
  _speed = _dragged = _toRoll = {};
}

void ScrollView::OnDrag(const UiTouch& touch) {
  if (!Content) return;
  Vec2 way = GetTransform().ToWorld().Inverse().ApplyDirection(touch.Delta);
  const Vec2 hidden = Hidden(), offset = Offset();
  // Keeps only the part of the movement that the edges permit: at an offset of -10, a drag by 30
  // moves the content by 10. `_dragged` gets this part too, so pulling against an edge builds up
  // no speed.
  way.X = IsHorizontal && hidden.X > 0 ? Limit(offset.X + way.X, hidden.X) - offset.X : 0;
  way.Y = IsVertical && hidden.Y > 0 ? Limit(offset.Y + way.Y, hidden.Y) - offset.Y : 0;
  _dragged += way;
  MoveTo(offset + way);
  Tell();
}

void ScrollView::OnRelease(const UiTouch&, bool) {
  _isHeld = false;
}

bool ScrollView::WantsDrag(Vec2 way) const {
  // An exact diagonal counts as vertical.
  const bool isUpright = std::abs(way.Y) >= std::abs(way.X);
  return isUpright ? IsVertical : IsHorizontal;
}

void ScrollView::OnLateFrame() {
  if (!Content) return;
  const float seconds = GetEngine().Time().UnscaledDelta;
  if (_isHeld) {
    // Average speed of the last moments. Falls to 0 while the finger rests.
    if (seconds > 0) _speed = Lerp(_speed, _dragged / seconds, std::min(1.0f, seconds * 12));
    _dragged = {};
  } else {
    const Vec2 hidden = Hidden(), offset = Offset();
    // Each frame covers a share of the remaining distance, about 23% at 60 frames per second. The
    // last bit below 1 is taken whole, since shares alone would never reach the end.
    const Vec2 rolled = _toRoll.Length() < 1 ? _toRoll : _toRoll * std::min(1.0f, seconds * ScrollSpeed);
    _toRoll = _toRoll - rolled;
    Vec2 next = offset + _speed * seconds + rolled;
    if (hidden.X > 0) {
      next.X = Limit(next.X, hidden.X);
    } else if (IsHorizontal) {
      next.X = 0;
    }
    if (hidden.Y > 0) {
      next.Y = Limit(next.Y, hidden.Y);
    } else if (IsVertical) {
      // Aligns short content with the upper edge. With a view of 400 and a content height of 250,
      // the hidden size is -150, so the lower edge is placed at 150.
      next.Y = -hidden.Y;
    }
    // The power makes the slowdown independent of the frame rate: after half a second, about 28%
    // of the speed is left, in however many frames. The limit below ends the movement, as the
    // factor alone never reaches 0.
    _speed = _speed * std::pow(Roll, seconds);
    if (_speed.Length() < 5) _speed = {};
    MoveTo(next);
  }
  Tell();
}

void ScrollView::OnDisable() {
  _isHeld = false;
  _speed = _toRoll = {};
}

void ScrollView::Describe(Fields& fields) {
  UiElement::Describe(fields);
  fields("Content", Content);
  fields("IsVertical", IsVertical);
  fields("IsHorizontal", IsHorizontal);
}
