#pragma once

#include "engine/core/Handle.h"
#include "engine/graphics/Renderer.h"
#include "engine/skeleton/SkeletonPlayer.h"

class SkeletonParts;

/// A skeleton in the world.
class SkeletonRenderer : public Renderer, public SkeletonPlayer {
 public:
  static constexpr const char* ClassName = "SkeletonRenderer";

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;
  Affine SkeletonToWorld() const override;

 protected:
  void OnCreate() override { Initialize(); }
  void OnAnimate() override;

 private:
  friend class SkeletonPartRenderer;
};

/// Draws a part of a skeleton with its own sorting order. Created by `SkeletonParts`. Deactivate its object
/// to hide it.
class SkeletonPartRenderer : public Renderer {
 public:
  static constexpr const char* ClassName = "SkeletonPartRenderer";
  Handle<SkeletonRenderer> Skeleton;
  int Part = 0;
  void Draw(DrawList& list) override;
};

/// Draws the parts of the rig with separate renderers on child objects, from back to front. Requires a
/// skeleton renderer on the same object.
class SkeletonParts : public Component {
 public:
  static constexpr const char* ClassName = "SkeletonParts";
  /// Has an entry for each part of the current rig.
  const std::vector<Handle<SkeletonPartRenderer>>& Renderers();

 protected:
  void OnLateFrame() override { Renderers(); }

 private:
  std::vector<Handle<SkeletonPartRenderer>> _renderers;
};

/// Moves its object with a bone. Does nothing without a skeleton or a bone of this name.
class BoneFollower : public Component {
 public:
  static constexpr const char* ClassName = "BoneFollower";
  Handle<SkeletonPlayer> Skeleton;
  std::string Bone;
  bool FollowsRotation = true;
  /// Copies the bone's own scale to the object's local scale.
  bool FollowsScale = false;

  void Describe(Fields& fields) override;
  /// Updates the position immediately, for example after setting the bone.
  void Follow();

 protected:
  void OnLateFrame() override { Follow(); }
};
