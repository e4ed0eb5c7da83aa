/*
 * Shows the boss's health as a label with a fast bar, and as a slower bar driven by a routine. The
 * maximum health must be set first, since both bars show a share of it, and the slow bar also
 * needs the full width measured on creation. Animator states for hits and stuns are played
 * separately and don't change any values.
 */
#include "level/view/boss/BossHealthView.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "framework/values/NormalNumberFormatter.h"

void BossHealthView::Describe(Fields& fields) {
  fields("BossUIAnimator", BossUIAnimator, FieldRule::Required);
  fields("EnterAnimationName", EnterAnimationName);
  fields("HitAnimationName", HitAnimationName);
  fields("HitToStunAnimationName", HitToStunAnimationName);
  fields("StunToIdleAnimationName", StunToIdleAnimationName);
  fields("HealthFill", HealthFill, FieldRule::Required);
  fields("StunBarContainer", StunBarContainer);
  fields("HealthLbl", HealthLbl, FieldRule::Required);
  fields("ExampleStagePoint", ExampleStagePoint);
  fields("RoundHealthBarAnimationTime", RoundHealthBarAnimationTime);
  fields("RoundHealthAnimationCurve", RoundHealthAnimationCurve);
  fields("RoundHealthBar", RoundHealthBar, FieldRule::Required);
}

void BossHealthView::OnCreate() {
  // The designed width counts as full health. It is stored once, because the animation overwrites
  // the bar's size.
  _roundHealthBarSize = RoundHealthBar->GetRect()->Size().X;
}

void BossHealthView::InitializeWithMaxHealth(int health) {
  // LastHealth must be set before UpdateHealth, which would otherwise reject the first value as a
  // rise.
  _maxHealth = LastHealth = health;
  UpdateHealth(health);
  UpdateRoundHealth(health, nullptr);
}

void BossHealthView::UpdateHealth(int health) {
  if (_maxHealth <= 0 || health > LastHealth) return;
  LastHealth = health;
  HealthLbl->Text = SpaceNumberFormatter::DisplayInt(health, "n0");
  // With a maximum of 200, a health of 50 fills 0.25 of the bar.
  HealthFill->FillAmount = static_cast<float>(health) / static_cast<float>(_maxHealth);
}

void BossHealthView::UpdateRoundHealth(int newHealth, Action completion) {
  const float share = _maxHealth > 0 ? static_cast<float>(newHealth) / static_cast<float>(_maxHealth) : 0;
  const float width = _roundHealthBarSize * share;
  // Ignores repeated reports of a change, because restarting the animation would slow the bar down.
  if (_roundHealth.IsRunning() && width == _roundHealthTarget) return;
  // A new target replaces the running animation, which then doesn't reach its completion. The new
  // one starts from the bar's current width, so the bar doesn't jump.
  _roundHealth.Stop();
  _roundHealthTarget = width;
  _roundHealth = StartRoutine(AnimateRoundHealth(width, std::move(completion)));
}

Routine BossHealthView::AnimateRoundHealth(float toWidth, Action completion) {
  RectTransform& bar = *RoundHealthBar->GetRect();
  const Vec2 from = bar.Size();
  const double start = GetEngine().Time().Now;
  for (float share = 0; share < 1;) {
    share = std::min(1.f, static_cast<float>(GetEngine().Time().Now - start) / RoundHealthBarAnimationTime);
    // The last step uses exactly 1 instead of the curve, so the bar ends on its target even if the
    // curve doesn't.
    const float done = share < 1 ? RoundHealthAnimationCurve.Evaluate(share) : 1;
    bar.SetSize({from.X + (toWidth - from.X) * done, from.Y});
    if (share < 1) co_await NextFrame();
  }
  if (completion) completion();
}

void BossHealthView::AddStunBars(const std::vector<float>& stages) {
  if (!StunBarContainer || !ExampleStagePoint) return;
  const float width = StunBarContainer->GetRect()->Size().X;
  for (const float stage : stages) {
    EngineObject& point = GetEngine().Clone(*ExampleStagePoint, StunBarContainer.Get());
    // Stages are shares of the bar, and positions are offsets from its middle: in a bar 400 wide,
    // 0.25 gives (0.25 - 0.5) * 400 = -100.
    point.GetRect()->SetAnchoredPosition({(stage - 0.5f) * width, 0});
    point.SetActive(true);
  }
}

void BossHealthView::PlayBossIsStunnedAnimation(bool isStunned) {
  _isStunned = isStunned;
  BossUIAnimator->Play(isStunned ? HitToStunAnimationName : StunToIdleAnimationName);
}
