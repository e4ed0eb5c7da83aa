/*
 * Plays keyframed states by writing curve values into transforms and into described members of
 * components. Entering a state first resolves its tracks to bindings, then applies the pose at the
 * start time and finally sends StateEnter. In later frames OnAnimate advances the time, applies
 * the pose and, at the end of a state that doesn't loop, sends StateExit and follows Next. Writing
 * a value or sending a signal can run handlers that call Play or hide the object, so loops and
 * later steps compare `_plays` with an earlier copy or check `_state` before they go on.
 */
#include "engine/animation/Animator.h"

#include <map>

#include "engine/core/Engine.h"
#include "engine/resources/SettingsReader.h"
#include "framework/core/Log.h"
#include "framework/core/Text.h"

namespace {

const Logger logger("Animator");

/// Writes a number to a described member of a component, such as "Tint.A" or "FillAmount".
class MemberWriter : public Fields {
 public:
  // Keeps a reference to the path, which must therefore outlive the writer.
  MemberWriter(const std::vector<std::string>& path, float value) : _path(path), _value(value) {}
  // Becomes true once a value has been stored. Bind uses this to find out whether a property
  // exists.
  bool IsFound = false;

  // Makes Describe treat this visitor as a source of data, so that members are overwritten rather
  // than saved.
  bool IsReading() const override { return true; }
  using Fields::Visit;
  void Visit(bool& value) override { Set(value, _value > 0.5f); }
  // Rounds to the nearest whole number, halves away from zero: 2.5 becomes 3 and -2.5 becomes -3.
  void Visit(int32_t& value) override { Set(value, static_cast<int32_t>(std::lround(_value))); }
  void Visit(int64_t& value) override { Set(value, static_cast<int64_t>(std::lround(_value))); }
  void Visit(float& value) override { Set(value, _value); }
  void Visit(double& value) override { Set(value, double{_value}); }
  // Texts are left unchanged. IsFound then stays false, and Bind reports the track.
  void Visit(std::string&) override {}
  void Visit(AnyValue&) override {}
  void Visit(Describable& value) override { value.Describe(*this); }
  // Colours and vectors arrive as links, so their parts are matched here instead of in EnterField.
  // For the path {"Color", "A"}, EnterField has already consumed "Color", and SetPart looks for
  // "A".
  void VisitLink(FieldLink& link) override {
    if (auto* color = dynamic_cast<ValueLink<Color>*>(&link)) {
      SetPart(
          {{"R", &color->Value.R}, {"G", &color->Value.G}, {"B", &color->Value.B}, {"A", &color->Value.A}});
    } else if (auto* v2 = dynamic_cast<ValueLink<Vec2>*>(&link)) {
      SetPart({{"X", &v2->Value.X}, {"Y", &v2->Value.Y}});
    } else if (auto* v3 = dynamic_cast<ValueLink<Vec3>*>(&link)) {
      SetPart({{"X", &v3->Value.X}, {"Y", &v3->Value.Y}, {"Z", &v3->Value.Z}});
    }
  }

 protected:
  // Refuses every field that isn't the next part of the path, so the other members keep their
  // values. A path that has already been used up refuses all further fields.
  bool EnterField(std::string_view key, FieldRule, bool) override {
    if (_depth >= _path.size() || _path[_depth] != key) return false;
    ++_depth;
    return true;
  }
  void LeaveField() override { --_depth; }
  // Lists and maps can't be animated. A track for one of them is an error and empties it.
  size_t BeginList(size_t) override { return 0; }
  void EnterItem(size_t) override {}
  void LeaveItem() override {}
  void EndList() override {}
  std::vector<std::string> BeginMap() override { return {}; }
  void EndMap() override {}
  bool IsNoneHere() const override { return false; }
  void WriteNone() override {}
  std::shared_ptr<Describable> ReadObject(const DeclaredClass&) override { return nullptr; }
  // The curve's value is the index of the enum value, rounded. Outside 0 to count - 1 the member
  // stays as it is: with three values, 2.6 rounds to 3 and is ignored.
  void VisitEnum(int32_t& value, const char* const*, size_t count) override {
    const int32_t index = static_cast<int32_t>(std::lround(_value));
    if (index >= 0 && static_cast<size_t>(index) < count) Set(value, index);
  }

 private:
  template <class T>
  void Set(T& member, T value) {
    member = value;
    IsFound = true;
  }
  void SetPart(std::initializer_list<std::pair<const char*, float*>> parts) {
    for (const auto& [name, member] : parts) {
      if (_depth < _path.size() && _path[_depth] == name) Set(*member, _value);
    }
  }
  const std::vector<std::string>& _path;
  float _value;
  // Index of the next part of the path to match. EnterField and LeaveField must stay balanced, or
  // siblings would be compared with the wrong part.
  size_t _depth = 0;
};

using Place = void (*)(EngineObject&, float);

/// Properties common to all objects.
const std::map<std::string, Place, std::less<>>& Places() {
  // Reads the whole vector, changes one axis and writes it back, so that tracks for X and Y of the
  // same object don't reset each other.
  const auto position = [](EngineObject& object, auto change) {
    Vec3 at = object.GetTransform().LocalPosition();
    change(at);
    object.GetTransform().SetLocalPosition(at);
  };
  const auto scale = [](EngineObject& object, auto change) {
    Vec3 size = object.GetTransform().LocalScale();
    change(size);
    object.GetTransform().SetLocalScale(size);
  };
  const auto anchored = [](EngineObject& object, auto change) {
    RectTransform& rect = object.MakeRect();
    Vec2 at = rect.AnchoredPosition();
    change(at);
    rect.SetAnchoredPosition(at);
  };
  const auto size = [](EngineObject& object, auto change) {
    RectTransform& rect = object.MakeRect();
    Vec2 delta = rect.SizeDelta();
    change(delta);
    rect.SetSizeDelta(delta);
  };
  // The entries must convert to plain function pointers and so can't capture the helpers above.
  // They create a new instance from the helper's type instead, which works because the helpers
  // capture nothing.
  static const std::map<std::string, Place, std::less<>> places{
      {"Position.X", [](EngineObject& o, float v) { decltype(position){}(o, [v](Vec3& at) { at.X = v; }); }},
      {"Position.Y", [](EngineObject& o, float v) { decltype(position){}(o, [v](Vec3& at) { at.Y = v; }); }},
      {"Position.Z", [](EngineObject& o, float v) { decltype(position){}(o, [v](Vec3& at) { at.Z = v; }); }},
      {"Scale", [](EngineObject& o, float v) { o.GetTransform().SetLocalScale(v); }},
      {"Scale.X", [](EngineObject& o, float v) { decltype(scale){}(o, [v](Vec3& s) { s.X = v; }); }},
      {"Scale.Y", [](EngineObject& o, float v) { decltype(scale){}(o, [v](Vec3& s) { s.Y = v; }); }},
      {"Rotation", [](EngineObject& o, float v) { o.GetTransform().SetLocalRotation(v); }},
      {"AnchoredPosition.X",
       [](EngineObject& o, float v) { decltype(anchored){}(o, [v](Vec2& at) { at.X = v; }); }},
      {"AnchoredPosition.Y",
       [](EngineObject& o, float v) { decltype(anchored){}(o, [v](Vec2& at) { at.Y = v; }); }},
      {"Size.X", [](EngineObject& o, float v) { decltype(size){}(o, [v](Vec2& s) { s.X = v; }); }},
      {"Size.Y", [](EngineObject& o, float v) { decltype(size){}(o, [v](Vec2& s) { s.Y = v; }); }},
      {"Active", [](EngineObject& o, float v) { o.SetActive(v > 0.5f); }},
  };
  return places;
}

}  // namespace

/// A track of the current state, with the object or component that it animates.
struct Animator::Binding {
  // Points into the state's own list of tracks, so a binding must not be used after that state's
  // data is gone.
  const AnimatorData::Track* Track;
  Handle<EngineObject> Object;
  // Set for the properties in Places(). If null, the value goes to `Member` of `Target` through a
  // MemberWriter.
  Place Write = nullptr;
  Handle<Component> Target;
  // Path below the component's class name: {"Color", "A"} for "Image.Color.A".
  std::vector<std::string> Member;
  /// Index in `State::Blend`, or -1 for the state's own tracks.
  int BlendPoint = -1;
};

void AnimatorData::Track::Describe(Fields& fields) {
  fields("Object", Object);
  fields("Property", Property, FieldRule::Required);
  fields("Keys", Keys, FieldRule::Required);
}

void AnimatorData::BlendPoint::Describe(Fields& fields) {
  fields("Value", Value);
  fields("Tracks", Tracks);
}

void AnimatorData::State::Describe(Fields& fields) {
  fields("Name", Name, FieldRule::Required);
  fields("Length", Length, FieldRule::Required);
  fields("Speed", Speed);
  fields("IsLooping", IsLooping);
  fields("Next", Next);
  fields("Tracks", Tracks);
  fields("BlendParameter", BlendParameter);
  fields("Blend", Blend);
}

void AnimatorData::Describe(Fields& fields) {
  // The key in the data is "Default", unlike the name of the member.
  fields("Default", DefaultState);
  fields("States", States);
}

std::shared_ptr<AnimatorData> AnimatorData::Parse(const std::string& file, const std::string& text) {
  auto data = std::make_shared<AnimatorData>();
  if (!ReadSettings(file, text, *data)) return nullptr;
  // Without a default, the first state in the file is used. If there are no states either, the
  // name stays empty, and `check` skips it.
  if (data->DefaultState.empty() && !data->States.empty()) data->DefaultState = data->States.front().Name;
  // Wrong names are logged here, but the data is still returned. An unknown default starts nothing
  // in OnEnable, and an unknown Next leaves the animator at its last pose.
  const auto check = [&](const std::string& state) {
    if (!state.empty() && !data->Find(Animator::Hash(state)))
      logger.Error("{}: there is no state '{}'", file, state);
  };
  check(data->DefaultState);
  for (State& state : data->States) {
    check(state.Next);
    // Apply walks the points upwards to find the neighbours of a value, so they must be in
    // ascending order whatever their order in the file.
    std::sort(state.Blend.begin(), state.Blend.end(),
              [](const BlendPoint& a, const BlendPoint& b) { return a.Value < b.Value; });
  }
  return data;
}

// Compares hashes in the order of the file, so the first of several states with the same name is
// found. The pointer is valid only as long as `States` isn't changed.
const AnimatorData::State* AnimatorData::Find(int hash) const {
  for (const State& state : States) {
    if (Animator::Hash(state.Name) == hash) return &state;
  }
  return nullptr;
}

Animator::Animator() = default;
Animator::~Animator() = default;

// 32-bit FNV-1a. The cast to unsigned char keeps letters outside ASCII from being sign-extended,
// which would make the result depend on the platform. The multiplication wraps around, so results
// can be negative: an empty name gives -2128831035.
int Animator::Hash(std::string_view name) {
  uint32_t hash = 2166136261u;
  for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
  return static_cast<int>(hash);
}

void Animator::Describe(Fields& fields) {
  fields("Data", Data, FieldRule::Required);
  fields("Speed", Speed);
  fields("IsUnscaled", IsUnscaled);
  fields("KeepsState", KeepsState);
}

bool Animator::HasState(int state) const {
  return Data && Data->Find(state);
}

void Animator::OnEnable() {
  _state = nullptr;
  if (!Data) return;
  // Starting at the full length shows the final pose of a state that doesn't loop, while a looping
  // one wraps to 0 in Apply. Before the first Play, `_kept` is 0 and normally matches no state, so
  // the default is used.
  if (const auto* kept = KeepsState ? Data->Find(_kept) : nullptr) return Enter(*kept, kept->Length);
  if (const auto* first = Data->Find(Hash(Data->DefaultState))) Enter(*first, 0);
}

// Clearing both also stops an Apply that is still running further up the call stack, for example
// when one of its tracks deactivates this object.
void Animator::OnDisable() {
  _state = nullptr;
  _bindings.clear();
}

void Animator::Play(int state, int layer, float normalizedTime) {
  const AnimatorData::State* next = Data ? Data->Find(state) : nullptr;
  if (!next || layer != 0) {
    logger.Warn("{} has no state {} on layer {} to play", Object().Path(), state, layer);
    return;
  }
  // Stored before the check below, so that a hidden animator with KeepsState shows this state when
  // it is enabled.
  _kept = state;
  if (!IsRunning()) return;
  if (_state && !_hasEnded) {
    // Set before the signal, so that a handler calling Play doesn't send StateExit for the same
    // state again.
    _hasEnded = true;
    const uint32_t plays = ++_plays;
    StateExit(CurrentState());
    // If a handler has played another state, or has hidden or destroyed this object, the requested state
    // isn't played.
    if (plays != _plays || !IsRunning()) return;
  }
  // Converts the share of the length to a time: 0.5 in a state of length 2 starts at 1.
  Enter(*next, normalizedTime * next->Length);
}

void Animator::Enter(const AnimatorData::State& state, float time) {
  ++_plays;
  _playing = Data;
  _state = &state;
  _time = time;
  _hasEnded = false;
  // OnAnimate skips this frame, since Apply has already shown the start pose. Otherwise the state
  // would advance at once.
  _enteredInFrame = GetEngine().Time().FrameNumber;
  Bind();
  Apply();
  // Sent last, so that handlers see the first pose. If Apply has led to another state or to
  // hiding, this state isn't announced.
  if (_state == &state) StateEnter(Hash(state.Name));
}

// Looks up objects, components and members once per entered state, so that Apply needs no searches
// by name. A track that can't be resolved is logged and left out, and the remaining ones still
// play.
void Animator::Bind() {
  _bindings.clear();
  const auto bind = [this](const AnimatorData::Track& track, int point) {
    Binding binding{&track, Object().Find(track.Object), nullptr, {}, {}, point};
    const auto complain = [&](std::string_view what) {
      logger.Error("{}: state {}: {}", _playing->ResourceName, _state->Name, what);
    };
    if (!binding.Object) {
      return complain(fmt::format("{} has no object '{}'", Object().Path(), track.Object));
    }
    if (const auto place = Places().find(track.Property); place != Places().end()) {
      binding.Write = place->second;
    } else {
      // Splits "Image.Color.A" into the component "Image" and the path {"Color", "A"}. Without a
      // dot the path is empty, nothing can match and the track is reported.
      binding.Member = Split(track.Property, '.');
      const std::string className = binding.Member.front();
      binding.Member.erase(binding.Member.begin());
      binding.Target = binding.Object->FindComponent(className);
      bool isFound = false;
      if (binding.Target) {
        // Tests the path by really writing the value at time 0. Enter calls Apply right
        // afterwards, which sets the value for the actual start time.
        MemberWriter writer(binding.Member, track.Keys.Evaluate(0));
        binding.Target->Describe(writer);
        isFound = writer.IsFound;
      }
      if (!isFound) return complain(fmt::format("'{}' has no property {}", track.Object, track.Property));
    }
    _bindings.push_back(std::move(binding));
  };
  // The state's own tracks come first. Apply writes in this order, so a blend track wins over an
  // own track for the same property.
  for (const auto& track : _state->Tracks) bind(track, -1);
  for (size_t i = 0; i < _state->Blend.size(); ++i) {
    for (const auto& track : _state->Blend[i].Tracks) bind(track, static_cast<int>(i));
  }
}

void Animator::Apply() {
  float time = _time;
  // `_time` itself keeps growing, and only the local copy is wrapped: 2.5 in a loop of length 2 is
  // shown as 0.5. A length of 0 would make fmod return NaN.
  if (_state->IsLooping && _state->Length > 0) time = std::fmod(time, _state->Length);
  const auto write = [](const Binding& binding, float value) {
    if (binding.Write) {
      if (binding.Object) binding.Write(*binding.Object, value);
    } else if (binding.Target) {
      MemberWriter writer(binding.Member, value);
      binding.Target->Describe(writer);
    }
  };

  // Indices of the blend points next to the parameter's value, and the weight of `high`.
  int low = 0, high = 0;
  float share = 0;
  if (const int count = static_cast<int>(_state->Blend.size())) {
    const float value = GetFloat(_state->BlendParameter);
    while (high + 1 < count && _state->Blend[high].Value < value) ++high;
    // With points at 0, 1 and 3, the value 2 gives low = 1, high = 2 and a share of 0.5. Below the
    // first or above the last point both indices are equal and the share is 0, so that point is
    // used unchanged.
    low = _state->Blend[high].Value >= value && high > 0 ? high - 1 : high;
    const float from = _state->Blend[low].Value, to = _state->Blend[high].Value;
    share = to > from ? Clamp01((value - from) / (to - from)) : 0;
  }

  // Activating an object runs handlers, which may play another state. The remaining tracks of the old state
  // are then skipped.
  const uint32_t plays = _plays;
  const std::vector<Binding>& bindings = _bindings;
  // Goes by index and checks the size each time, since a handler can clear or refill the bindings
  // during `write`. For the same reason `binding` isn't used after that call.
  for (size_t i = 0; i < bindings.size() && plays == _plays && _state; ++i) {
    const Binding& binding = bindings[i];
    float value = binding.Track->Keys.Evaluate(time);
    if (binding.BlendPoint >= 0) {
      if (binding.BlendPoint != low && binding.BlendPoint != high) continue;
      const int other = binding.BlendPoint == low ? high : low;
      // If the other point has no track for the same property, this point's value is written in
      // full.
      for (const auto& track : _state->Blend[other].Tracks) {
        if (track.Object != binding.Track->Object || track.Property != binding.Track->Property) continue;
        // Both points write the same result, so their order doesn't matter. With 10 at low, 20 at
        // high and a share of 0.25, low gives Lerp(10, 20, 0.25) and high gives Lerp(20, 10,
        // 0.75), both 12.5.
        value = Lerp(value, track.Keys.Evaluate(time), binding.BlendPoint == low ? share : 1 - share);
      }
    }
    write(binding, value);
  }
}

void Animator::OnAnimate() {
  if (!_state || _hasEnded || _enteredInFrame == GetEngine().Time().FrameNumber) return;
  const FrameTime& frame = GetEngine().Time();
  _time += (IsUnscaled ? frame.UnscaledDelta : frame.Delta) * Speed * _state->Speed;
  const bool isOver = !_state->IsLooping && _time >= _state->Length;
  // Clamped before Apply, so that the last pose is exactly the one at the end, however long the
  // frame was.
  if (isOver) _time = _state->Length;
  Apply();
  if (!isOver || !_state) return;

  _hasEnded = true;
  // Copied before the signal, because a handler may change `_state`.
  const std::string next = _state->Next;
  const uint32_t plays = ++_plays;
  StateExit(CurrentState());
  // Without a next state, `_state` stays set: CurrentState still returns the ended state, and
  // `_hasEnded` keeps OnAnimate idle.
  if (plays != _plays || !IsRunning() || next.empty()) return;
  if (const auto* follow = _playing->Find(Hash(next))) Enter(*follow, 0);
}
