#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Handle.h"

class EngineObject;
class RectTransform;

/// Position, rotation and scale of an object relative to its parent. Owned by its object. Objects of a UI
/// also have a `RectTransform`, which determines the position.
class Transform : public Tracked {
 public:
  explicit Transform(EngineObject& object) : _object(object) {}

  EngineObject& Object() const { return _object; }
  Vec3 LocalPosition() const;
  void SetLocalPosition(Vec3 position);
  /// Degrees, counter-clockwise.
  float LocalRotation() const { return _rotation; }
  void SetLocalRotation(float degrees);
  /// A negative scale mirrors.
  Vec3 LocalScale() const { return _scale; }
  void SetLocalScale(Vec3 scale);
  void SetLocalScale(float scale) { SetLocalScale({scale, scale, scale}); }

  Vec3 Position() const;
  void SetPosition(Vec3 world);
  float Rotation() const;
  void SetRotation(float degrees);
  /// Product of all scales up to the root, ignoring rotations.
  Vec3 WorldScale() const;

  /// Transforms from this object's space to the world.
  const Affine& ToWorld() const;
  Vec3 TransformPoint(Vec3 local) const;
  Vec3 InverseTransformPoint(Vec3 world) const;
  /// Incremented when `ToWorld` changes. A cheap way to detect movement.
  uint32_t Version() const;

 private:
  friend class EngineObject;
  friend class RectTransform;
  void Changed();

  EngineObject& _object;
  Vec3 _position;
  Vec3 _scale{1, 1, 1};
  float _rotation = 0;
  mutable Affine _toWorld;
  mutable bool _isCurrent = false;
  mutable uint32_t _version = 0;
};

/// Rectangle of a UI object, positioned by anchors relative to its parent's rectangle. The pivot is the
/// origin of local coordinates.
class RectTransform : public Tracked {
 public:
  explicit RectTransform(EngineObject& object) : _object(object) {}

  EngineObject& Object() const { return _object; }
  Vec2 AnchorMin() const { return _anchorMin; }
  Vec2 AnchorMax() const { return _anchorMax; }
  void SetAnchors(Vec2 min, Vec2 max);
  Vec2 Pivot() const { return _pivot; }
  void SetPivot(Vec2 pivot);
  /// Position of the pivot relative to the anchor. If the two anchors differ, the reference point lies
  /// between them, at the fraction given by the pivot: with pivot (0.5, 0.5) in the middle.
  Vec2 AnchoredPosition() const { return _anchoredPosition; }
  void SetAnchoredPosition(Vec2 position);
  /// Difference between the rectangle's size and the span of its anchors.
  Vec2 SizeDelta() const { return _sizeDelta; }
  void SetSizeDelta(Vec2 size);

  Vec2 Size() const;
  /// Sets the size delta so that the rectangle has this size.
  void SetSize(Vec2 size);
  Rect LocalRect() const;
  /// Axis-aligned bounding rectangle in world coordinates.
  Rect WorldRect() const;
  bool ContainsWorldPoint(Vec2 world) const;

 private:
  friend class EngineObject;
  friend class Transform;
  Vec2 AnchorPoint() const;
  Vec2 ParentSize() const;
  void Changed();

  EngineObject& _object;
  Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
  Vec2 _anchoredPosition, _sizeDelta{100, 100};
};
