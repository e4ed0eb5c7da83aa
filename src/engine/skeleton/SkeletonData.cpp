/*
 * Turns the JSON text of a rig into `SkeletonData` and looks up its items by name. `Parse` lets a
 * `Reader` fill a new object in the order bones, slots, skins and animations, because later stages
 * resolve names to the numbers of earlier ones. Errors are thrown where they are found, and
 * `Parse` turns them into a log line and a null result, so a half-read rig isn't returned. `Ease`
 * shapes the way between two keys when the animations are sampled.
 */
#include "engine/skeleton/SkeletonData.h"

#include <nlohmann/json.hpp>

#include "framework/core/Log.h"

namespace {

const Logger logger("Skeleton");

using Json = nlohmann::ordered_json;

/// An error in a rig file. Caught by `Parse`.
struct RigError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

Easing ReadEasing(const std::string& word) {
  static const std::pair<const char*, Easing> words[] = {{"linear", Easing::Linear},
                                                         {"smooth", Easing::Smooth},
                                                         {"in", Easing::In},
                                                         {"out", Easing::Out},
                                                         {"step", Easing::Step}};
  for (const auto& [name, easing] : words) {
    if (word == name) return easing;
  }
  throw RigError("unknown ease \"" + word + "\"");
}

Color ParseColor(const std::string& text) {
  if (const auto color = Color::Parse(text)) return *color;
  throw RigError("\"" + text + "\" is no colour like \"#ff8800\"");
}

/// Reads a rig file and tracks the position for error messages.
class Reader {
 public:
  explicit Reader(SkeletonData& data) : _data(data) {}

  // `Each` doesn't remove its steps when an exception passes through, so after an error the path
  // still leads to the failing item. An unknown parent in the second bone of a list gives
  // "/Bones/1".
  std::string Place() const {
    std::string place;
    for (const std::string& step : _steps) place += "/" + step;
    return place.empty() ? "/" : place;
  }

  void Read(const Json& file) {
    CheckKeys(file, {"Bones", "Slots", "Skins", "Animations", "Mix"});
    _data.Mix = file.value("Mix", 0.0f);
    Each(file, "Bones", [&](const Json& bone) { ReadBone(bone); });
    if (_data.Bones.empty()) throw RigError("a rig needs a bone");
    int part = 0;
    Each(file, "Slots", [&](const Json& slot) { ReadSlot(slot, part); });
    Each(file, "Skins", [&](const Json& skin) { ReadSkin(skin); });
    Each(file, "Animations", [&](const Json& animation) { ReadAnimation(animation); });
  }

 private:
  /// Calls back for each item or member of the key's value, if the key exists.
  template <class Call>
  void Each(const Json& parent, const char* key, Call call) {
    const auto found = parent.find(key);
    // A missing key counts as an empty list, so a rig can do without slots, skins or animations.
    if (found == parent.end()) return;
    _steps.emplace_back(key);
    Each(*found, call);
    _steps.pop_back();
  }
  template <class Call>
  void Each(const Json& items, Call call) {
    if (!items.is_structured()) throw RigError("a list or an object is expected");
    size_t number = 0;
    for (auto item = items.begin(); item != items.end(); ++item, ++number) {
      _steps.push_back(items.is_object() ? item.key() : std::to_string(number));
      call(*item);
      _steps.pop_back();
    }
  }
  // Inside a callback of `Each`, this is the current member's name or the item's number. The
  // reference may end with the next change to `_steps`, so copy the name to keep it.
  const std::string& Key() const { return _steps.back(); }

  static void CheckKeys(const Json& object, std::initializer_list<std::string_view> known) {
    if (!object.is_object()) throw RigError("an object is expected");
    for (auto member = object.begin(); member != object.end(); ++member) {
      // Reports misspelt keys, which would otherwise be ignored without a message.
      if (std::find(known.begin(), known.end(), member.key()) == known.end()) {
        throw RigError("unknown key \"" + member.key() + "\"");
      }
    }
  }

  static BonePose ReadPose(const Json& object) {
    return {object.value("X", 0.0f), object.value("Y", 0.0f), object.value("Rotation", 0.0f),
            object.value("ScaleX", 1.0f), object.value("ScaleY", 1.0f)};
  }
  int NeedBone(const std::string& name) const {
    // While bones are being read, this finds only earlier ones. A parent thus has a lower number
    // than its child, which rules out cycles and which `Skeleton::SetPose` relies on.
    const int bone = _data.FindBone(name);
    if (bone < 0) throw RigError("no bone \"" + name + "\" before this place");
    return bone;
  }
  int NeedSlot(const std::string& name) const {
    const int slot = _data.FindSlot(name);
    if (slot < 0) throw RigError("no slot \"" + name + "\"");
    return slot;
  }

  void ReadBone(const Json& json) {
    CheckKeys(json, {"Name", "Parent", "X", "Y", "Rotation", "ScaleX", "ScaleY"});
    BoneData bone;
    bone.Name = json.at("Name");
    if (_data.FindBone(bone.Name) >= 0) throw RigError("a second bone \"" + bone.Name + "\"");
    if (json.contains("Parent")) bone.Parent = NeedBone(json["Parent"]);
    bone.Setup = ReadPose(json);
    _data.Bones.push_back(std::move(bone));
  }

  void ReadSlot(const Json& json, int& part) {
    CheckKeys(json, {"Name", "Bone", "Drawing", "Color", "StartsPart"});
    SlotData slot;
    slot.Name = json.at("Name");
    if (_data.FindSlot(slot.Name) >= 0) throw RigError("a second slot \"" + slot.Name + "\"");
    slot.Bone = NeedBone(json.at("Bone"));
    slot.Drawing = json.value("Drawing", "");
    if (json.contains("Color")) slot.Color = ParseColor(json["Color"]);
    // The first slot belongs to part 0 whether or not it starts a part. With `StartsPart` at slots
    // 0 and 2 of four, the parts are 0, 0, 1, 1.
    if (json.value("StartsPart", false) && !_data.Slots.empty()) ++part;
    slot.Part = part;
    _data.Slots.push_back(std::move(slot));
  }

  void ReadSkin(const Json& json) {
    // One map for each slot, even if the skin leaves it out, because `Skeleton::Find` indexes by
    // slot number.
    std::vector<OrderedMap<std::string, Drawing>> slots(_data.Slots.size());
    const std::string skin = Key();
    Each(json, [&](const Json& slot) {
      auto& drawings = slots[NeedSlot(Key())];
      Each(slot, [&](const Json& drawing) {
        CheckKeys(drawing, {"Sprite", "Joint", "X", "Y", "Rotation", "ScaleX", "ScaleY"});
        Drawing made;
        made.Sprite = drawing.at("Sprite");
        made.Place = ReadPose(drawing);
        if (drawing.contains("Joint")) made.Joint = Vec2{drawing["Joint"].at(0), drawing["Joint"].at(1)};
        drawings.Set(Key(), std::move(made));
      });
    });
    _data.Skins.Set(skin, std::move(slots));
  }

  /// Reads a timeline. `read` converts a key's items after the time; `count` is their number.
  template <class T, class ReadValue>
  void ReadTimeline(const Json& parent, const char* name, size_t count, Timeline<T>& timeline,
                    ReadValue read) {
    Each(parent, name, [&](const Json& key) {
      // The easing is optional. For "Move", with a count of 2, a key is [time, x, y] or [time, x,
      // y, ease], so three or four items.
      if (!key.is_array() || key.size() < count + 1 || key.size() > count + 2) {
        throw RigError("a key has a time and " + std::to_string(count) + " values");
      }
      const float time = key[0];
      // `Timeline::Find` stops at the first later key, so the order matters. Equal times are
      // allowed and make the value jump, since the last of them counts.
      if (time < 0 || (!timeline.Keys.empty() && time < timeline.Keys.back().Time)) {
        throw RigError("the times of keys must rise from 0");
      }
      timeline.Keys.push_back({time, read(key), key.size() > count + 1 ? ReadEasing(key[count + 1]) : _ease});
      _length = std::max(_length, time);
    });
  }

  void ReadAnimation(const Json& json) {
    CheckKeys(json, {"Length", "Ease", "Bones", "Slots", "Order", "Events"});
    SkeletonAnimation animation;
    animation.Name = Key();
    // Has to be set before the timelines are read, as keys without an easing of their own use it.
    _ease = ReadEasing(json.value("Ease", "linear"));
    _length = 0;
    const auto readPair = [](const Json& key) { return Vec2{key[1], key[2]}; };
    Each(json, "Bones", [&](const Json& bone) {
      CheckKeys(bone, {"Rotate", "Move", "Scale"});
      SkeletonAnimation::BoneTimelines lines{NeedBone(Key()), {}, {}, {}};
      ReadTimeline(bone, "Rotate", 1, lines.Rotate, [](const Json& key) { return key[1].get<float>(); });
      ReadTimeline(bone, "Move", 2, lines.Move, readPair);
      ReadTimeline(bone, "Scale", 2, lines.Scale, readPair);
      animation.Bones.push_back(std::move(lines));
    });
    Each(json, "Slots", [&](const Json& slot) {
      CheckKeys(slot, {"Color", "Drawing"});
      SkeletonAnimation::SlotTimelines lines{NeedSlot(Key()), {}, {}};
      ReadTimeline(slot, "Color", 1, lines.Color, [](const Json& key) { return ParseColor(key[1]); });
      ReadTimeline(slot, "Drawing", 1, lines.Drawing,
                   [](const Json& key) { return key[1].get<std::string>(); });
      animation.Slots.push_back(std::move(lines));
    });
    ReadTimeline(json, "Order", 1, animation.Order, [&](const Json& key) { return ReadOrder(key[1]); });
    Each(json, "Events", [&](const Json& event) {
      animation.Events.push_back({event.at(0), event.at(1), event.size() > 2 ? event[2] : ""});
      _length = std::max(_length, animation.Events.back().Time);
    });
    // Events may stand in the file in any order. Those with equal times keep their order from the
    // file.
    std::stable_sort(animation.Events.begin(), animation.Events.end(),
                     [](const auto& one, const auto& other) { return one.Time < other.Time; });
    // Without "Length", the animation ends at its latest key or event. A given value wins even if
    // it is shorter, and a negative one becomes 0.
    animation.Length = std::max(0.0f, json.value("Length", _length));
    _data.Animations.push_back(std::move(animation));
  }

  std::vector<int> ReadOrder(const Json& steps) {
    std::vector<int> order(_data.Slots.size());
    for (size_t i = 0; i < order.size(); ++i) order[i] = static_cast<int>(i);
    if (!steps.is_object()) throw RigError("the steps of slots are expected, like {\"arm\": 2}");
    for (auto step = steps.begin(); step != steps.end(); ++step) {
      const int slot = NeedSlot(step.key());
      order.erase(std::find(order.begin(), order.end(), slot));
      // The target counts from the slot's own number, not from its current place, and is limited
      // to the ends. With four slots, a step of 2 for slot 1 leaves 0, 2, 3 after the removal and
      // inserts at 3, which gives 0, 2, 3, 1. Steps are applied in file order, so a later one can
      // shift slots that were already placed.
      const int place = std::clamp(slot + step->get<int>(), 0, static_cast<int>(order.size()));
      order.insert(order.begin() + place, slot);
    }
    return order;
  }

  SkeletonData& _data;
  std::vector<std::string> _steps;
  Easing _ease = Easing::Linear;
  float _length = 0;
};

template <class T>
int FindNamed(const std::vector<T>& items, std::string_view name) {
  for (size_t i = 0; i < items.size(); ++i) {
    if (items[i].Name == name) return static_cast<int>(i);
  }
  return -1;
}

}  // namespace

// Maps the linear progress from 0 to 1 between two keys. At 0.25, `Smooth` gives 0.15625, `In`
// 0.0625 and `Out` 0.4375. `Step` stays at 0, so the earlier value holds until `Sample` reaches
// the next key.
float Ease(Easing easing, float part) {
  switch (easing) {
    case Easing::Smooth:
      return part * part * (3 - 2 * part);
    case Easing::In:
      return part * part;
    case Easing::Out:
      return part * (2 - part);
    case Easing::Step:
      return 0;
    default:
      return part;
  }
}

std::shared_ptr<SkeletonData> SkeletonData::Parse(const std::string& text, const std::string& name) {
  auto data = std::make_shared<SkeletonData>();
  data->Name = name;
  Reader reader(*data);
  try {
    // Invalid JSON throws before a step is recorded, so its place is logged as "/". Values of a
    // wrong type throw from the JSON library and are caught here too.
    reader.Read(Json::parse(text));
  } catch (const std::exception& error) {
    logger.Error("{0}: {1}: {2}", name, reader.Place(), error.what());
    return nullptr;
  }
  return data;
}

const SkeletonAnimation* SkeletonData::FindAnimation(std::string_view name) const {
  const int found = FindNamed(Animations, name);
  // Points into `Animations`, so it is valid only as long as the rig exists.
  return found < 0 ? nullptr : &Animations[found];
}
int SkeletonData::FindBone(std::string_view name) const {
  return FindNamed(Bones, name);
}
int SkeletonData::FindSlot(std::string_view name) const {
  return FindNamed(Slots, name);
}
