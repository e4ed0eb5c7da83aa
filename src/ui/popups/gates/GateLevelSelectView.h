#pragma once

#include "engine/animation/Animator.h"

/// The mark of one of a gate's bosses: still behind the one before, waiting for the player, or beaten.
class GateLevelSelectView : public Component {
 public:
  static constexpr const char* ClassName = "GateLevelSelectView";
  using Action = std::function<void()>;
  static inline const int StateLocked = Animator::Hash("ANIM_ProgGate_LevelLocked");
  static inline const int StateUnlocked = Animator::Hash("ANIM_ProgGate_LevelUnlocked");
  /// The last boss.
  static inline const int StateBossUnlocked = Animator::Hash("ANIM_ProgGate_LevelUnlocked_Last");
  static inline const int StateComplete = Animator::Hash("ANIM_ProgGate_LevelComplete");

  Handle<Animator> Animate;

  void Describe(Fields& fields) override;
  /// Shows where it stands, at once. Levels count from 0.
  void Populate(int levelNumber, int currentLevelsDefeated);
  /// Immediate: only the state's last pose is seen. The action runs when the state has ended.
  void Play(int state, bool immediate, Action onComplete = nullptr);

 protected:
  void OnEnable() override;

 private:
  void HandleStateExit(int state);

  int _state = 0;
  Action _onCompletion;
  Subscription _exits;
};
