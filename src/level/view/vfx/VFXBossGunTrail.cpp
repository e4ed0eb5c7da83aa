/*
 * Two boss effects that need their own type of input. With any other input they do no more than
 * the base Setup and don't play.
 */
#include "level/view/vfx/VFXBossGunTrail.h"

#include "engine/core/Engine.h"
#include "level/view/vfx/VFXContent.h"

void VFXBossGunTrail::Setup(const VFXInputPtr& input) {
  VFXView::Setup(input);
  const auto* trail = dynamic_cast<const VFXBossGunTrailInput*>(input.get());
  if (!trail || Particles.empty()) return;
  DoesStayAlive = true;
  Play();
  // For a TrailDuration of 2 this gives 1.7 seconds. The rate stays full for the first 0.17, then
  // falls evenly to 0 over 1.53, just as the effect is destroyed.
  const float duration = 0.85f * trail->TrailDuration;
  StartRoutine(FadeEmission(duration));
  Delay([this] { ForceDestroy(); }, duration);
}

Routine VFXBossGunTrail::FadeEmission(float duration) {
  constexpr float fullRate = 45;
  const double start = GetEngine().Time().Now + 0.1 * duration;
  for (float rate = fullRate; rate > 0; co_await NextFrame()) {
    // Negative until the fade starts; the clamp below turns that into the full rate.
    const float share = static_cast<float>(GetEngine().Time().Now - start) / (0.9f * duration);
    rate = fullRate * (1 - std::clamp(share, 0.f, 1.f));
    for (ParticleSystem* particles : Particles) particles->Rate = rate;
  }
}

void VFXHitTheBoss::Setup(const VFXInputPtr& input) {
  VFXView::Setup(input);
  const auto* hit = dynamic_cast<const VFXBossHitInput*>(input.get());
  if (!hit || !hit->Element) return;
  const Color tint = VFXContent::Instance()->GetVFXColorForCellElement(*hit->Element);
  for (ParticleSystem* particles : Particles) particles->StartColor = tint;
  Play();
}
