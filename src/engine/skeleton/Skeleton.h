#pragma once

#include "engine/skeleton/SkeletonData.h"

/// Returns the pose as a transformation from the bone to its parent.
Affine ToAffine(const BonePose& pose);

/// Values of a pose, which can be blended.
struct SkeletonPose {
  struct Slot {
    ::Color Color;
    std::string Drawing;
  };
  std::vector<BonePose> Bones;
  std::vector<Slot> Slots;
  std::vector<int> Order;  // slot numbers from back to front

  void Reset(const SkeletonData& data);
  /// Applies an animation. Values without keys don't change.
  void Add(const SkeletonData& data, const SkeletonAnimation& animation, float time);
  /// Blends with an earlier pose: 0 keeps this pose, 1 gives the earlier one. Drawings and order aren't
  /// blended.
  void BlendFrom(const SkeletonPose& earlier, float part);
};

/// An instance of a rig, with its pose, skin and colours. Owned by its `SkeletonPlayer`.
class Skeleton {
 public:
  explicit Skeleton(std::shared_ptr<const SkeletonData> data);

  const SkeletonData& Data() const { return *_data; }
  const std::shared_ptr<const SkeletonData>& SharedData() const { return _data; }

  /// Returns false if the rig lacks the skin. An empty name selects the default skin.
  bool SetSkin(const std::string& name);
  const std::string& Skin() const { return _skin; }
  void SetToSetupPose();
  /// Resets all tints set through `SlotTint`. Called at the start of each animation on track 0.
  void RestoreSlotTints();
  /// Returns a tint to be multiplied with the slot's colour, or null if there is no such slot.
  ::Color* SlotTint(std::string_view slot);

  void SetPose(const SkeletonPose& pose);
  const SkeletonPose& Pose() const { return _pose; }
  const Affine& Bone(int bone) const { return _matrices[bone]; }

  /// A visible drawing. `Place` is its transformation, with the joint at the origin.
  struct Piece {
    const Drawing* Shown;
    Affine Place;
    ::Color Color;
    int Slot;
  };
  /// Returns the visible drawings from back to front. part: -1 for all parts.
  void Pieces(std::vector<Piece>& out, int part = -1) const;

  /// Multiplied with all colours.
  ::Color Color;
  /// Mirrors horizontally around the origin.
  bool IsMirrored = false;

 private:
  const Drawing* Find(int slot, const std::string& drawing) const;
  std::shared_ptr<const SkeletonData> _data;
  std::string _skin;
  SkeletonPose _pose;
  std::vector<::Color> _tints;
  std::vector<Affine> _matrices;
};
