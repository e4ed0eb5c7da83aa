#pragma once

#include "engine/animation/Animator.h"

/// Icon of one of a gate's bosses: locked, available, or done (beaten or skipped).
class GateLevelSelectView : public Component {
 public:
  static constexpr const char* ClassName = "GateLevelSelectView";
  using Action = std::function<void()>;
  static inline const int StateLocked = Animator::Hash("ANIM_ProgGate_LevelLocked");
  static inline const int StateUnlocked = Animator::Hash("ANIM_ProgGate_LevelUnlocked");
  /// Used for the last boss.
  static inline const int StateBossUnlocked = Animator::Hash("ANIM_ProgGate_LevelUnlocked_Last");
  static inline const int StateComplete = Animator::Hash("ANIM_ProgGate_LevelComplete");

  Handle<Animator> Animate;

  void Describe(Fields& fields) override;
  /// Shows the current state without the transition to it. Levels start at 0.
  void Populate(int levelNumber, int currentLevelsDefeated);
  /// immediate: skips to the end of the state. onComplete runs when the state ends, unless another call of
  /// Play replaces it.
  void Play(int state, bool immediate, Action onComplete = nullptr);

 protected:
  void OnEnable() override;

 private:
  void HandleStateExit(int state);

  int _state = 0;
  Action _onCompletion;
  Subscription _exits;
};
