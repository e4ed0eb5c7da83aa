/*
 * Computes world transforms lazily from local values and parents. A setter marks the transform and
 * its descendants as outdated, and `ToWorld` rebuilds the matrix when it is next read. With a
 * `RectTransform`, X and Y come from its anchors and the parent's rectangle, while Z stays in the
 * `Transform`. Changes to a rectangle therefore go through `Transform::Changed`, too, which also
 * makes children recompute their anchored positions.
 */
#include "engine/core/Transform.h"

#include "engine/core/EngineObject.h"

Vec3 Transform::LocalPosition() const {
  if (!_object._rect) return _position;
  return {_object._rect->AnchorPoint() + _object._rect->_anchoredPosition, _position.Z};
}

void Transform::SetLocalPosition(Vec3 position) {
  _position = position;
  // Stores the offset that makes `LocalPosition` return the same X and Y, given the present
  // anchors and parent size.
  if (_object._rect) _object._rect->_anchoredPosition = position.XY() - _object._rect->AnchorPoint();
  Changed();
}

void Transform::SetLocalRotation(float degrees) {
  _rotation = degrees;
  Changed();
}

void Transform::SetLocalScale(Vec3 scale) {
  _scale = scale;
  Changed();
}

// Descendants of an outdated transform are outdated, too, so the recursion can stop there.
void Transform::Changed() {
  if (!_isCurrent) return;
  _isCurrent = false;
  ++_version;
  for (EngineObject* child : _object._children) child->_transform.Changed();
}

const Affine& Transform::ToWorld() const {
  if (_isCurrent) return _toWorld;
  const Affine local = Affine::Of(LocalPosition().XY(), _rotation, _scale.XY());
  // The parent is brought up to date first. A current transform thus has only current ancestors,
  // which `Changed` relies on when it stops at an outdated one.
  _toWorld = _object._parent ? _object._parent->_transform.ToWorld() * local : local;
  _isCurrent = true;
  return _toWorld;
}

uint32_t Transform::Version() const {
  // `Changed` counts only if the matrix was current. Two moves without a read between them add
  // one; reading here ensures that the next move is counted again.
  ToWorld();
  return _version;
}

Vec3 Transform::Position() const {
  // Z is a plain sum over the ancestors, untouched by rotation and scale: 2 in the parent and 1
  // here give 3.
  float z = 0;
  for (const EngineObject* object = &_object; object; object = object->_parent)
    z += object->_transform._position.Z;
  const Affine& world = ToWorld();
  return {world.X, world.Y, z};
}

void Transform::SetPosition(Vec3 world) {
  if (!_object._parent) return SetLocalPosition(world);
  const Transform& parent = _object._parent->_transform;
  SetLocalPosition({parent.ToWorld().Inverse().Apply(world.XY()), world.Z - parent.Position().Z});
}

float Transform::Rotation() const {
  return _rotation + (_object._parent ? _object._parent->_transform.Rotation() : 0);
}

void Transform::SetRotation(float degrees) {
  // With the parent at 30 degrees, a world rotation of 90 is stored as 60.
  SetLocalRotation(degrees - (_object._parent ? _object._parent->_transform.Rotation() : 0));
}

Vec3 Transform::WorldScale() const {
  if (!_object._parent) return _scale;
  const Vec3 parent = _object._parent->_transform.WorldScale();
  return {parent.X * _scale.X, parent.Y * _scale.Y, parent.Z * _scale.Z};
}

Vec3 Transform::TransformPoint(Vec3 local) const {
  return {ToWorld().Apply(local.XY()), Position().Z + local.Z};
}

Vec3 Transform::InverseTransformPoint(Vec3 world) const {
  return {ToWorld().Inverse().Apply(world.XY()), world.Z - Position().Z};
}

void RectTransform::Changed() {
  _object._transform.Changed();
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  _anchorMin = min;
  _anchorMax = max;
  Changed();
}

void RectTransform::SetPivot(Vec2 pivot) {
  _pivot = pivot;
  Changed();
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
  _anchoredPosition = position;
  Changed();
}

void RectTransform::SetSizeDelta(Vec2 size) {
  _sizeDelta = size;
  Changed();
}

Vec2 RectTransform::ParentSize() const {
  const RectTransform* parent = _object._parent ? _object._parent->GetRect() : nullptr;
  return parent ? parent->Size() : Vec2();
}

Vec2 RectTransform::Size() const {
  if (_anchorMin == _anchorMax) return _sizeDelta;
  // Anchors from 0 to 1 in a parent 800 wide with a delta of -20 give a width of 780. `SetSize`
  // solves this for the delta, so the size still follows the parent afterwards.
  return _sizeDelta + (_anchorMax - _anchorMin) * ParentSize();
}

void RectTransform::SetSize(Vec2 size) {
  SetSizeDelta(size - (_anchorMax - _anchorMin) * ParentSize());
}

Vec2 RectTransform::AnchorPoint() const {
  const RectTransform* parent = _object._parent ? _object._parent->GetRect() : nullptr;
  if (!parent) return {};
  const Vec2 share = _anchorMin + (_anchorMax - _anchorMin) * _pivot;
  // Measured from the parent's pivot, the origin of its local space. For a share of 0.25, a parent
  // pivot of 0.5 and a width of 800, X is -200.
  return (share - parent->_pivot) * parent->Size();
}

Rect RectTransform::LocalRect() const {
  const Vec2 size = Size();
  return {-_pivot.X * size.X, -_pivot.Y * size.Y, size.X, size.Y};
}

Rect RectTransform::WorldRect() const {
  const Affine& world = _object._transform.ToWorld();
  const Rect local = LocalRect();
  // Rotation or mirroring can make any corner the outermost one, so all four are compared.
  Vec2 low = world.Apply({local.X, local.Y}), high = low;
  for (Vec2 corner :
       {Vec2{local.Right(), local.Y}, Vec2{local.X, local.Top()}, Vec2{local.Right(), local.Top()}}) {
    const Vec2 point = world.Apply(corner);
    low = {std::min(low.X, point.X), std::min(low.Y, point.Y)};
    high = {std::max(high.X, point.X), std::max(high.Y, point.Y)};
  }
  return {low.X, low.Y, high.X - low.X, high.Y - low.Y};
}

bool RectTransform::ContainsWorldPoint(Vec2 world) const {
  const Affine& toWorld = _object._transform.ToWorld();
  if (!toWorld.IsInvertible()) return false;
  // Testing in local space is exact for rotated rectangles, too, unlike a test against
  // `WorldRect`.
  return LocalRect().Contains(toWorld.Inverse().Apply(world));
}
