#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/Resource.h"
#include "framework/core/OrderedMap.h"
#include "framework/core/Signal.h"

/// States of an animator, read from "animators/<name>.json". Shared by all animators that use the file.
class AnimatorData : public Resource, public Describable {
 public:
  /// A property of an object over time. `Property` is for example "Position.X", "Scale", "Rotation" or
  /// "Active", or a described member of a component: "Image.Color.A".
  struct Track : Describable {
    std::string Object;
    std::string Property;
    Curve Keys;
    void Describe(Fields& fields) override;
  };
  /// Tracks for one value of the state's parameter. Interpolated between neighbouring points.
  struct BlendPoint : Describable {
    float Value = 0;
    std::vector<Track> Tracks;
    void Describe(Fields& fields) override;
  };
  struct State : Describable {
    std::string Name;
    float Length = 0;
    float Speed = 1;
    bool IsLooping = false;
    /// State to play at the end of this one. If empty, the last pose is kept. StateExit is sent in both
    /// cases.
    std::string Next;
    std::vector<Track> Tracks;
    std::string BlendParameter;
    std::vector<BlendPoint> Blend;
    void Describe(Fields& fields) override;
  };

  std::string DefaultState;
  std::vector<State> States;

  /// Returns null and logs an error if the text isn't valid JSON.
  static std::shared_ptr<AnimatorData> Parse(const std::string& file, const std::string& text);

  const State* Find(int hash) const;
  void Describe(Fields& fields) override;
};

/// Plays animation states on its object and the objects below it. Each time the object is shown, the default
/// state starts and its first frame is applied immediately. `KeepsState` changes this.
class Animator : public Component {
 public:
  static constexpr const char* ClassName = "Animator";

  std::shared_ptr<AnimatorData> Data;
  float Speed = 1;
  /// Independent of the game's time scale.
  bool IsUnscaled = false;
  /// When the object is shown, jumps to the end of the state last passed to `Play`. Looping states start at
  /// their beginning. `Play` can be called while the object is hidden.
  bool KeepsState = false;

  /// Returns the number that identifies a state or parameter.
  static int Hash(std::string_view name);

  /// normalizedTime: start position, from 0 to 1. Sends StateExit for the running state first. Can be called
  /// in a `StateExit` handler, also with the same state. There is only layer 0. Unknown states are logged and
  /// ignored.
  void Play(int state, int layer = 0, float normalizedTime = 0);
  void Play(std::string_view state) { Play(Hash(state)); }
  bool HasState(int state) const;
  /// Hash of the current state, or 0.
  int CurrentState() const { return _state ? Hash(_state->Name) : 0; }
  void SetFloat(std::string_view parameter, float value) { _parameters.Set(Hash(parameter), value); }
  float GetFloat(std::string_view parameter) const { return _parameters.Get(Hash(parameter)); }

  /// Both signals pass the hash of the state. StateExit is sent at the end of a state or when another one
  /// interrupts it.
  Signal<int> StateEnter;
  Signal<int> StateExit;

  void Describe(Fields& fields) override;

  Animator();
  ~Animator() override;

 protected:
  void OnEnable() override;
  void OnAnimate() override;
  void OnDisable() override;

 private:
  struct Binding;
  void Enter(const AnimatorData::State& state, float time);
  void Bind();
  void Apply();

  const AnimatorData::State* _state = nullptr;
  /// Keeps the state alive if `Data` is replaced.
  std::shared_ptr<AnimatorData> _playing;
  std::vector<Binding> _bindings;
  float _time = 0;
  bool _hasEnded = false;
  int64_t _enteredInFrame = -1;
  uint32_t _plays = 0;
  /// State last passed to `Play`, or 0.
  int _kept = 0;
  OrderedMap<int, float> _parameters;
};
