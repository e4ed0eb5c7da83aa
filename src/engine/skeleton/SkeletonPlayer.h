#pragma once

#include "engine/core/Component.h"
#include "engine/graphics/DrawList.h"
#include "engine/skeleton/AnimationState.h"

/// What the world's and the canvases' skeletons have in common: a rig, its pose and what plays on it.
class SkeletonPlayer {
 public:
  virtual ~SkeletonPlayer() = default;

  std::shared_ptr<SkeletonData> Rig;
  std::string InitialSkin;
  /// Plays from the start, when there is one.
  std::string StartingAnimation;
  bool IsLooping = true;
  /// 0 stands still. May change while it plays.
  float TimeScale = 1;
  /// Neither moves nor shows while this is off; for views that wait in a pool.
  bool IsValid = true;

  /// Makes the skeleton for the rig, skin and starting animation. One that has a skeleton keeps it unless
  /// told to overwrite.
  void Initialize(bool overwrites = false);
  /// Null without a rig.
  Skeleton* GetSkeleton() const { return _skeleton.get(); }
  AnimationState* GetState() const { return _state.get(); }
  /// For those who may outlive the skeleton: it ends with it.
  std::weak_ptr<AnimationState> ShareState() const { return _state; }

  /// From the skeleton's lengths to the world.
  virtual Affine SkeletonToWorld() const = 0;
  /// The bone's place in the world; the origin of the skeleton for -1.
  Affine BoneToWorld(int bone) const;

 protected:
  void DescribePlayer(Fields& fields);
  void Advance(float seconds);
  /// In the space of the list joined with the given one; -1 draws all parts.
  void DrawPieces(DrawList& list, DrawPlace place, const Affine& space, Color tint, int part) const;

 private:
  std::unique_ptr<Skeleton> _skeleton;
  std::shared_ptr<AnimationState> _state;
  mutable std::vector<Skeleton::Piece> _pieces;
};
