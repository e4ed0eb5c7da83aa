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

/// Draws one part of a skeleton on a layer of its own. Made by `SkeletonParts`; hide it by its object.
class SkeletonPartRenderer : public Renderer {
 public:
  static constexpr const char* ClassName = "SkeletonPartRenderer";
  Handle<SkeletonRenderer> Skeleton;
  int Part = 0;
  void Draw(DrawList& list) override;
};

/// Beside a skeleton renderer: draws the rig's parts by renderers of their own, from back to front, on
/// objects below it.
class SkeletonParts : public Component {
 public:
  static constexpr const char* ClassName = "SkeletonParts";
  /// As many as the present rig has parts.
  const std::vector<Handle<SkeletonPartRenderer>>& Renderers();

 protected:
  void OnLateFrame() override { Renderers(); }

 private:
  std::vector<Handle<SkeletonPartRenderer>> _renderers;
};

/// Keeps its object on a bone. Without a skeleton or a bone of that name it leaves the object alone.
class BoneFollower : public Component {
 public:
  static constexpr const char* ClassName = "BoneFollower";
  Handle<SkeletonPlayer> Skeleton;
  std::string Bone;
  bool FollowsRotation = true;
  /// The bone's own scale becomes the object's local scale.
  bool FollowsScale = false;

  void Describe(Fields& fields) override;
  /// At once, for one that has just been bound.
  void Follow();

 protected:
  void OnLateFrame() override { Follow(); }
};
