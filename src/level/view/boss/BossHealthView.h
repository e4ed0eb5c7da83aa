#pragma once

#include "engine/animation/Animator.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"

/// The boss's health: a bar that falls with each hit, a slower one behind it that follows at the end of the
/// round, and marks where the next stages begin.
class BossHealthView : public Component {
 public:
  static constexpr const char* ClassName = "BossHealthView";
  using Action = std::function<void()>;

  void Describe(Fields& fields) override;
  void InitializeWithMaxHealth(int health);
  /// Ignores higher values, so the bar never rises.
  void UpdateHealth(int health);
  /// The completion runs when the slow bar has reached the new value. Does nothing if the bar is already
  /// moving there.
  void UpdateRoundHealth(int newHealth, Action completion);
  void AddStunBars(const std::vector<float>& stages);
  void PlayEnterAnimation() { BossUIAnimator->Play(EnterAnimationName); }
  void PlayHitAnimation() { BossUIAnimator->Play(_isStunned ? HitToStunAnimationName : HitAnimationName); }
  void PlayBossIsStunnedAnimation(bool isStunned);
  void PlayBossHasLostAnimation() { BossUIAnimator->Play(HitToStunAnimationName); }

  Handle<Animator> BossUIAnimator;
  std::string EnterAnimationName = "ANIM_HealthBar_0_Fill";
  std::string HitAnimationName = "ANIM_BossUI_2_Hit";
  std::string HitToStunAnimationName = "ANIM_BossUI_3_Hit-Stun";
  std::string StunToIdleAnimationName = "ANIM_BossUI_5_Stun-Idle";
  Handle<UiImage> HealthFill;
  Handle<EngineObject> StunBarContainer;
  Handle<Label> HealthLbl;
  /// Inactive template of the marks.
  Handle<EngineObject> ExampleStagePoint;
  float RoundHealthBarAnimationTime = 0.85f;
  Curve RoundHealthAnimationCurve = Curve::EaseInOut(0, 0, 1, 1);
  Handle<UiImage> RoundHealthBar;
  /// Lowest value shown so far.
  int LastHealth = 0;

 protected:
  void OnCreate() override;

 private:
  Routine AnimateRoundHealth(float toWidth, Action completion);

  int _maxHealth = 0;
  float _roundHealthBarSize = 0;
  float _roundHealthTarget = 0;
  bool _isStunned = false;
  RunningRoutine _roundHealth;
};
