#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/resources/Resource.h"
#include "framework/core/OrderedMap.h"

class Sprite;

/// Pose of a bone relative to its parent, or of a drawing relative to its bone.
struct BonePose {
  float X = 0, Y = 0;
  float Rotation = 0;  // degrees, counter-clockwise
  float ScaleX = 1, ScaleY = 1;
};

/// Interpolation between two keys.
enum class Easing { Linear, Smooth, In, Out, Step };
float Ease(Easing easing, float part);

/// Keys of a value over time.
template <class T>
struct Timeline {
  struct Key {
    float Time;
    T Value;
    Easing Way = Easing::Linear;
  };
  std::vector<Key> Keys;

  /// Returns the index of the last key at or before the time, or else 0.
  size_t Find(float time) const {
    size_t at = 0;
    while (at + 1 < Keys.size() && Keys[at + 1].Time <= time) ++at;
    return at;
  }
};

/// A sprite and its position on the bone.
struct Drawing {
  std::string Sprite;
  std::optional<Vec2> Joint;  // from the sprite's top left corner, y downwards
  BonePose Place;
  /// Loaded when it is first drawn.
  mutable std::shared_ptr<::Sprite> Picture;
};

struct BoneData {
  std::string Name;
  int Parent = -1;
  BonePose Setup;
};

struct SlotData {
  std::string Name;
  int Bone = 0;
  std::string Drawing;
  ::Color Color;
  int Part = 0;
};

/// An animation of a rig. Bone values are relative to the setup pose; colours and drawings replace those of
/// the setup pose.
struct SkeletonAnimation {
  struct BoneTimelines {
    int Bone;
    Timeline<float> Rotate;
    Timeline<Vec2> Move, Scale;
  };
  struct SlotTimelines {
    int Slot;
    Timeline<::Color> Color;
    Timeline<std::string> Drawing;
  };
  struct Event {
    float Time;
    std::string Name, Text;
  };

  std::string Name;
  float Length = 0;
  std::vector<BoneTimelines> Bones;
  std::vector<SlotTimelines> Slots;
  Timeline<std::vector<int>> Order;  // slot numbers from back to front
  std::vector<Event> Events;
};

/// A rig file (see docs/rigs.md). Immutable, and shared by all skeletons of the rig.
class SkeletonData : public Resource {
 public:
  /// Returns null if the text is invalid. Errors are logged with name and position.
  static std::shared_ptr<SkeletonData> Parse(const std::string& text, const std::string& name);

  const SkeletonAnimation* FindAnimation(std::string_view name) const;
  bool HasSkin(const std::string& name) const { return Skins.Contains(name); }
  int FindBone(std::string_view name) const;  // -1 if there is none
  int FindSlot(std::string_view name) const;
  int PartCount() const { return Slots.empty() ? 1 : Slots.back().Part + 1; }

  std::string Name;
  float Mix = 0;
  std::vector<BoneData> Bones;
  std::vector<SlotData> Slots;
  /// Drawings by skin, slot number and name.
  OrderedMap<std::string, std::vector<OrderedMap<std::string, Drawing>>> Skins;
  std::vector<SkeletonAnimation> Animations;
};
