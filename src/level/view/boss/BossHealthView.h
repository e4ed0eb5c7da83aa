#pragma once

#include "engine/animation/Animator.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"

/// The boss's health: a bar that falls with each hit, below it one that follows when the round is over, and a
/// mark where each further stage begins.
class BossHealthView : public Component {
 public:
  static constexpr const char* ClassName = "BossHealthView";
  using Action = std::function<void()>;

  void Describe(Fields& fields) override;
  void InitializeWithMaxHealth(int health);
  /// The bar never rises.
  void UpdateHealth(int health);
  /// The completion runs when the slow bar has arrived.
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
  /// An inactive mark.
  Handle<EngineObject> ExampleStagePoint;
  float RoundHealthBarAnimationTime = 0.85f;
  Curve RoundHealthAnimationCurve = Curve::EaseInOut(0, 0, 1, 1);
  Handle<UiImage> RoundHealthBar;
  /// The lowest shown.
  int LastHealth = 0;

 protected:
  void OnCreate() override;

 private:
  Routine AnimateRoundHealth(float toWidth, Action completion);

  int _maxHealth = 0;
  float _roundHealthBarSize = 0;
  bool _isStunned = false;
  RunningRoutine _roundHealth;
};
