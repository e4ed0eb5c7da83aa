#pragma once

#include "engine/skeleton/SkeletonData.h"

/// The same as a map from the bone to its parent.
Affine ToAffine(const BonePose& pose);

/// The pose that animations make: values only, so that two can be blended.
struct SkeletonPose {
  struct Slot {
    ::Color Color;
    std::string Drawing;
  };
  std::vector<BonePose> Bones;
  std::vector<Slot> Slots;
  std::vector<int> Order;  // slot numbers from back to front

  void Reset(const SkeletonData& data);
  /// Lays an animation over the pose: what it has no keys for stays.
  void Add(const SkeletonData& data, const SkeletonAnimation& animation, float time);
  /// Goes back towards an earlier pose: 0 is this pose, 1 the earlier one. Drawings and order don't blend.
  void BlendFrom(const SkeletonPose& earlier, float part);
};

/// One rig on the screen: its pose, skin and colours. Owned by the component that draws it.
class Skeleton {
 public:
  explicit Skeleton(std::shared_ptr<const SkeletonData> data);

  const SkeletonData& Data() const { return *_data; }
  const std::shared_ptr<const SkeletonData>& SharedData() const { return _data; }

  /// False and unchanged when the rig has no such skin; "" is the default skin.
  bool SetSkin(const std::string& name);
  const std::string& Skin() const { return _skin; }
  void SetToSetupPose();
  /// Every pose starts with the slots' own colours: what code did to `SlotTint` is gone.
  void RestoreSlotTints();
  /// A tint by code on top of the slot's colour; null when there is no such slot.
  ::Color* SlotTint(std::string_view slot);

  void SetPose(const SkeletonPose& pose);
  const SkeletonPose& Pose() const { return _pose; }
  const Affine& Bone(int bone) const { return _matrices[bone]; }

  /// One thing to draw. `Place` is the drawing's place, the joint at its origin.
  struct Piece {
    const Drawing* Shown;
    Affine Place;
    ::Color Color;
    int Slot;
  };
  /// What is visible, from back to front; one part only when it is not -1.
  void Pieces(std::vector<Piece>& out, int part = -1) const;

  /// Times everything that is drawn.
  ::Color Color;
  /// Mirrored about the vertical line through its origin.
  bool IsMirrored = false;

 private:
  const Drawing* Find(int slot, const std::string& drawing) const;
  std::shared_ptr<const SkeletonData> _data;
  std::string _skin;
  SkeletonPose _pose;
  std::vector<::Color> _tints;
  std::vector<Affine> _matrices;
};
