/*
 * Moves an animator parameter towards a target each frame, while score changes only set that
 * target.
 */
#include "level/view/hud/StarsHudView.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"

namespace {

constexpr float Tolerance = 0.0001f;
constexpr float Starts[] = {0, 0.33f, 0.66f};
constexpr float RangeToNextStar = 0.25f;

}  // namespace

void StarsHudView::Describe(Fields& fields) {
  fields("Animator", Animator, FieldRule::Required);
  fields("SpeedModifier", SpeedModifier);
}

void StarsHudView::AnimateStars(int stars, float fraction) {
  if (_targetThreshold >= 1 - Tolerance) return;
  // One star and a fraction of 0.5 give 0.33 + 0.25 * 0.5 = 0.455. A fraction of 1 gives 0.58,
  // still short of the 0.66 for two stars.
  _targetThreshold = stars >= 3 ? 1 : Starts[std::max(stars, 0)] + RangeToNextStar * fraction;
}

void StarsHudView::OnFrame() {
  const float blend = Animator->GetFloat(Blend);
  if (_targetThreshold - blend < Tolerance) return;
  Animator->SetFloat(Blend, std::min(_targetThreshold, blend + GetEngine().Time().Delta * SpeedModifier));
}
