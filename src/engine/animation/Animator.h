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

/// The states that an animator plays, read from "animators/<name>.json" and shared by all animators that use
/// it.
class AnimatorData : public Resource, public Describable {
 public:
  /// One property of one object over time. `Property` is "Position.X", "Scale", "Rotation", "Active" and the
  /// like, or a described member of a component: "Image.Color.A".
  struct Track : Describable {
    std::string Object;
    std::string Property;
    Curve Keys;
    void Describe(Fields& fields) override;
  };
  /// Tracks that apply fully at one value of the state's parameter, blended with their neighbours between.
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
    /// Played when this one has ended; empty: the last pose stays. The end counts as an exit in both cases.
    std::string Next;
    std::vector<Track> Tracks;
    std::string BlendParameter;
    std::vector<BlendPoint> Blend;
    void Describe(Fields& fields) override;
  };

  std::string DefaultState;
  std::vector<State> States;

  /// Null, with a logged line, when the text can't be read at all.
  static std::shared_ptr<AnimatorData> Parse(const std::string& file, const std::string& text);

  const State* Find(int hash) const;
  void Describe(Fields& fields) override;
};

/// Plays states over the properties of its object and the objects below it. The default state starts over on
/// every showing, with its first frame applied at once, unless the animator keeps its state.
class Animator : public Component {
 public:
  static constexpr const char* ClassName = "Animator";

  std::shared_ptr<AnimatorData> Data;
  float Speed = 1;
  /// Goes on while the game's time stands still.
  bool IsUnscaled = false;
  /// What was played last, also while it was hidden, is seen again at every showing, with its end reached.
  bool KeepsState = false;

  /// The number by which a state or parameter is known.
  static int Hash(std::string_view name);

  /// From a point of its length, 0 to 1. The running state exits first. Also legal inside `StateExit`, also
  /// for the same state. There is one layer, 0. An unknown state logs a warning and changes nothing.
  void Play(int state, int layer = 0, float normalizedTime = 0);
  void Play(std::string_view state) { Play(Hash(state)); }
  bool HasState(int state) const;
  /// 0 when there is none.
  int CurrentState() const { return _state ? Hash(_state->Name) : 0; }
  void SetFloat(std::string_view parameter, float value) { _parameters.Set(Hash(parameter), value); }
  float GetFloat(std::string_view parameter) const { return _parameters.Get(Hash(parameter)); }

  /// With the state's hash. Exit comes at the state's end or when another state cuts in.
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
  /// Keeps the state alive when `Data` is exchanged.
  std::shared_ptr<AnimatorData> _playing;
  std::vector<Binding> _bindings;
  float _time = 0;
  bool _hasEnded = false;
  int64_t _enteredInFrame = -1;
  uint32_t _plays = 0;
  /// Played last; 0 for none.
  int _kept = 0;
  OrderedMap<int, float> _parameters;
};
