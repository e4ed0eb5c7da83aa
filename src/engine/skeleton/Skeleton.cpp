/*
 * Computes poses of a rig and turns them into drawings ready to be shown. A `SkeletonPose` is
 * filled by `Reset`, changed by `Add` and blended by `BlendFrom`; `SetPose` stores it in the
 * skeleton and derives the bone matrices, which `Pieces` combines with skin, tints and mirroring.
 * Bones and slots are indexed by the rig's numbers, so a pose must have been reset with the same
 * rig before the other steps use it.
 */
#include "engine/skeleton/Skeleton.h"

namespace {

/// Interpolates between two angles in the shorter direction.
float LerpAngle(float from, float to, float part) {
  // `std::remainder` gives a difference from -180 to 180: from 350 to 10 it is 20 instead of -340,
  // so half the way is 360. The result isn't wrapped back into one turn.
  return from + std::remainder(to - from, 360.0f) * part;
}

template <class T>
T Sample(const Timeline<T>& timeline, float time) {
  // The timeline needs at least one key. The key after the found one is later than `time`, so the
  // division below can't be by zero, even if keys share a time.
  const size_t at = timeline.Find(time);
  const auto& key = timeline.Keys[at];
  if (at + 1 == timeline.Keys.size() || time <= key.Time) return key.Value;
  const auto& next = timeline.Keys[at + 1];
  return Lerp(key.Value, next.Value, Ease(key.Way, (time - key.Time) / (next.Time - key.Time)));
}

}  // namespace

Affine ToAffine(const BonePose& pose) {
  return Affine::Of({pose.X, pose.Y}, pose.Rotation, {pose.ScaleX, pose.ScaleY});
}

void SkeletonPose::Reset(const SkeletonData& data) {
  Bones.resize(data.Bones.size());
  for (size_t i = 0; i < Bones.size(); ++i) Bones[i] = data.Bones[i].Setup;
  Slots.resize(data.Slots.size());
  Order.resize(data.Slots.size());
  for (size_t i = 0; i < Slots.size(); ++i) {
    Slots[i].Color = data.Slots[i].Color;
    Slots[i].Drawing = data.Slots[i].Drawing;
    Order[i] = static_cast<int>(i);
  }
}

void SkeletonPose::Add(const SkeletonData& data, const SkeletonAnimation& animation, float time) {
  for (const auto& lines : animation.Bones) {
    BonePose& bone = Bones[lines.Bone];
    const BonePose& setup = data.Bones[lines.Bone].Setup;
    // Values are built from the setup pose, not from the current one, so an animation added later
    // replaces the earlier value instead of adding to it. A setup rotation of 30 and a key of 15
    // give 45.
    if (!lines.Rotate.Keys.empty()) bone.Rotation = setup.Rotation + Sample(lines.Rotate, time);
    if (!lines.Move.Keys.empty()) {
      const auto [x, y] = Sample(lines.Move, time);
      bone.X = setup.X + x;
      bone.Y = setup.Y + y;
    }
    if (!lines.Scale.Keys.empty()) {
      const auto [x, y] = Sample(lines.Scale, time);
      bone.ScaleX = setup.ScaleX * x;
      bone.ScaleY = setup.ScaleY * y;
    }
  }
  for (const auto& lines : animation.Slots) {
    Slot& slot = Slots[lines.Slot];
    if (!lines.Color.Keys.empty()) slot.Color = Sample(lines.Color, time);
    // Before the first key, drawings and the order don't change, while other values already have the first
    // key's value.
    const auto& drawings = lines.Drawing;
    if (!drawings.Keys.empty() && drawings.Keys[0].Time <= time) {
      slot.Drawing = drawings.Keys[drawings.Find(time)].Value;
    }
  }
  const auto& order = animation.Order;
  if (!order.Keys.empty() && order.Keys[0].Time <= time) Order = order.Keys[order.Find(time)].Value;
}

void SkeletonPose::BlendFrom(const SkeletonPose& earlier, float part) {
  for (size_t i = 0; i < Bones.size(); ++i) {
    BonePose& bone = Bones[i];
    const BonePose& from = earlier.Bones[i];
    bone = {Lerp(bone.X, from.X, part), Lerp(bone.Y, from.Y, part),
            LerpAngle(bone.Rotation, from.Rotation, part), Lerp(bone.ScaleX, from.ScaleX, part),
            Lerp(bone.ScaleY, from.ScaleY, part)};
  }
  for (size_t i = 0; i < Slots.size(); ++i)
    Slots[i].Color = Lerp(Slots[i].Color, earlier.Slots[i].Color, part);
}

Skeleton::Skeleton(std::shared_ptr<const SkeletonData> data)
    : _data(std::move(data)), _tints(_data->Slots.size(), ::Color{}) {
  SetToSetupPose();
}

bool Skeleton::SetSkin(const std::string& name) {
  if (!name.empty() && !_data->HasSkin(name)) return false;
  _skin = name;
  return true;
}

void Skeleton::SetToSetupPose() {
  SkeletonPose pose;
  pose.Reset(*_data);
  SetPose(pose);
  RestoreSlotTints();
}

void Skeleton::RestoreSlotTints() {
  std::fill(_tints.begin(), _tints.end(), ::Color{});
}

::Color* Skeleton::SlotTint(std::string_view slot) {
  const int found = _data->FindSlot(slot);
  // The pointer stays usable as long as the skeleton, because `_tints` keeps its size after
  // construction.
  return found < 0 ? nullptr : &_tints[found];
}

void Skeleton::SetPose(const SkeletonPose& pose) {
  _pose = pose;
  _matrices.resize(_pose.Bones.size());
  // One pass is enough: the rig reader accepts only parents that were already read, so the
  // parent's matrix is ready before its children need it.
  for (size_t i = 0; i < _matrices.size(); ++i) {
    const Affine local = ToAffine(_pose.Bones[i]);
    const int parent = _data->Bones[i].Parent;
    _matrices[i] = parent < 0 ? local : _matrices[parent] * local;
  }
}

const Drawing* Skeleton::Find(int slot, const std::string& drawing) const {
  if (drawing.empty()) return nullptr;
  static const std::string base = "default";
  // The chosen skin goes first and "default" fills in what it lacks, so a skin needs just the
  // drawings that differ.
  for (const std::string* name : {&_skin, &base}) {
    const auto* skin = _data->Skins.Find(*name);
    if (const Drawing* found = skin ? (*skin)[slot].Find(drawing) : nullptr) return found;
  }
  return nullptr;
}

void Skeleton::Pieces(std::vector<Piece>& out, int part) const {
  out.clear();
  for (const int slot : _pose.Order) {
    const SlotData& data = _data->Slots[slot];
    if (part >= 0 && data.Part != part) continue;
    const Drawing* drawing = Find(slot, _pose.Slots[slot].Drawing);
    if (!drawing) continue;
    const ::Color color = _pose.Slots[slot].Color * _tints[slot] * Color;
    if (color.A <= 0) continue;
    Affine place = _matrices[data.Bone] * ToAffine(drawing->Place);
    // Mirrors after the bones were applied. `_matrices` stay unmirrored, so
    // `SkeletonPlayer::BoneToWorld` has to mirror by itself.
    if (IsMirrored) place = Affine{-1, 0, 0, 1, 0, 0} * place;
    out.push_back({drawing, place, color, slot});
  }
}
