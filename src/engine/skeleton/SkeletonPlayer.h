#pragma once

#include "engine/core/Component.h"
#include "engine/graphics/DrawList.h"
#include "engine/skeleton/AnimationState.h"

/// Common base of skeletons in the world and on canvases: the rig, its pose and its animations.
class SkeletonPlayer {
 public:
  virtual ~SkeletonPlayer() = default;

  std::shared_ptr<SkeletonData> Rig;
  std::string InitialSkin;
  /// Played at the start, if set.
  std::string StartingAnimation;
  bool IsLooping = true;
  /// Speed; 0 stops. Can be changed during playback.
  float TimeScale = 1;
  /// If false, the skeleton is neither updated nor drawn. For pooled views.
  bool IsValid = true;

  /// Creates the skeleton with its rig, skin and starting animation. An existing skeleton is only replaced if
  /// the rig has changed or `overwrites` is set.
  void Initialize(bool overwrites = false);
  /// Null until `Initialize` was called with a rig.
  Skeleton* GetSkeleton() const { return _skeleton.get(); }
  AnimationState* GetState() const { return _state.get(); }
  /// For code that may outlive the skeleton.
  std::weak_ptr<AnimationState> ShareState() const { return _state; }

  /// Transforms from the skeleton's space to the world.
  virtual Affine SkeletonToWorld() const = 0;
  /// Transforms from the bone's space to the world. bone: -1 stands for the skeleton itself.
  Affine BoneToWorld(int bone) const;

 protected:
  void DescribePlayer(Fields& fields);
  void Advance(float seconds);
  /// space: transforms from the skeleton's space to the list's current space. part: -1 for all parts.
  void DrawPieces(DrawList& list, DrawPlace place, const Affine& space, Color tint, int part) const;

 private:
  std::shared_ptr<Skeleton> _skeleton;
  /// Shares its ownership with `_skeleton`, so the skeleton exists as long as the state.
  std::shared_ptr<AnimationState> _state;
  mutable std::vector<Skeleton::Piece> _pieces;
};
