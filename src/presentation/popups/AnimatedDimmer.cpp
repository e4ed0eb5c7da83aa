/*
 * Fades a plane in and out and opens or closes holes in it, one step per frame. `StartFade`
 * records the current alpha, a direction and one completion; `OnFrame` interpolates from there,
 * and `EndFade` sets the final state and runs the completion. New holes open and removed ones
 * shrink at the pace of `VignetteFadeTime`.
 */
#include "presentation/popups/AnimatedDimmer.h"

#include "engine/core/Engine.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/views/CoversRect.h"

void AnimatedDimmer::Describe(Fields& fields) {
  fields("Plane", Plane);
  fields("ExampleCutout", ExampleCutout);
}

void AnimatedDimmer::Prepare(float fadeTime) {
  // Must be read before `RemoveVignette` sets it to 0. Calling this again on a hidden plane would
  // store 0 as the target.
  if (Plane) VignetteAlpha = Plane->Color.A;
  VignetteFadeTime = fadeTime;
  RemoveVignette();
}

bool AnimatedDimmer::IsActive() const {
  return _fade == Fade::In || (Plane && Plane->Object().IsActive() && _fade != Fade::Out);
}

void AnimatedDimmer::ChangeVignetteToState(bool isActive) {
  if (!Plane) return;
  Plane->Object().SetActive(isActive);
  Plane->Color.A = 0;
}

void AnimatedDimmer::AnimateVignetteIn(Action completion) {
  if (IsActive()) return SafeInvoke(completion);
  // Comes first, because it sets the alpha to 0 and `StartFade` takes the current alpha as its
  // starting point.
  ChangeVignetteToState(true);
  StartFade(Fade::In, std::move(completion));
}

void AnimatedDimmer::AnimateVignetteOut(Action completion) {
  if (!IsActive()) return SafeInvoke(completion);
  StartFade(Fade::Out, std::move(completion));
}

void AnimatedDimmer::StartFade(Fade fade, Action completion) {
  const Action interrupted = std::exchange(_completion, std::move(completion));
  _fade = fade;
  _fromAlpha = Plane ? Plane->Color.A : 0;
  _elapsed = 0;
  // An inactive dimmer isn't updated, so its fade ends immediately.
  if (!Plane || !IsRunning()) EndFade();
  // Runs last, so that a callback that starts another fade finds this one fully set up.
  SafeInvoke(interrupted);
}

void AnimatedDimmer::OnFrame() {
  StepHoles();
  if (_fade == Fade::None) return;
  _elapsed += GetEngine().Time().Delta;
  // Also catches a fade time of 0 before the division below. Halfway through a fade from 0 to 0.8,
  // the alpha is 0.4.
  if (!Plane || _elapsed >= VignetteFadeTime) return EndFade();
  Plane->Color.A = Lerp(_fromAlpha, _fade == Fade::In ? VignetteAlpha : 0, _elapsed / VignetteFadeTime);
}

void AnimatedDimmer::EndFade() {
  const bool isUp = std::exchange(_fade, Fade::None) == Fade::In;
  ChangeVignetteToState(isUp);
  // Needed after `ChangeVignetteToState`, which leaves the alpha at 0 even when it activates the
  // plane.
  if (isUp && Plane) Plane->Color.A = VignetteAlpha;
  SafeInvoke(std::exchange(_completion, nullptr));
}

EngineObject* AnimatedDimmer::MakeCutout() {
  if (!ExampleCutout || !Plane) return nullptr;
  EngineObject& hole = GetEngine().Clone(*ExampleCutout, &Plane->Object());
  hole.SetActive(true);
  // If the plane is already visible, a soft hole opens gradually.
  auto* opening = hole.GetComponent<PlaneHole>();
  if (opening && IsActive()) opening->Openness = 0;
  Cutouts.push_back(&hole);
  return &hole;
}

void AnimatedDimmer::PrepareVignetteCutout(Vec3 position, Vec2 size) {
  EngineObject* hole = MakeCutout();
  if (!hole) return;
  const Vec3 scale = hole->GetTransform().WorldScale();
  // The size is converted to local units: a world width of 200 at scale 2 becomes 100.
  hole->MakeRect().SetSize({size.X / scale.X, size.Y / scale.Y});
  hole->GetTransform().SetPosition({position.X, position.Y, 0});
}

void AnimatedDimmer::PrepareVignetteCutout(const RectTransform& rect, float sizeFactor) {
  EngineObject* hole = MakeCutout();
  if (!hole) return;
  // Enlarges the hole, so that most of its soft edge is outside the rectangle.
  const auto* plane = dynamic_cast<const DimmingPlane*>(Plane.Get());
  hole->AddComponent<CoversRect>().Follow(rect, sizeFactor, plane ? plane->Softness * 0.7f : 0);
}

void AnimatedDimmer::RemoveVignetteCutouts() {
  // Closing gradually needs `OnFrame` and a visible plane. Otherwise the holes are destroyed at
  // once.
  const bool isSeen = IsRunning() && Plane && Plane->Object().IsActive();
  for (const auto& object : std::exchange(Cutouts, {})) {
    auto* hole = object && isSeen ? object->GetComponent<PlaneHole>() : nullptr;
    if (hole) {
      hole->LetsTouchesThrough = false;
      _closingHoles.push_back(hole);
    } else if (object) {
      object->Destroy();
    }
  }
}

void AnimatedDimmer::StepHoles() {
  // Share of a full opening in this frame: 0.03 s of 0.3 s gives 0.1. Without a fade time, one
  // frame is enough.
  const float step = VignetteFadeTime > 0 ? GetEngine().Time().Delta / VignetteFadeTime : 1;
  for (const auto& object : Cutouts) {
    auto* hole = object ? object->GetComponent<PlaneHole>() : nullptr;
    if (hole) hole->Openness = std::min(1.0f, hole->Openness + step);
  }
  std::erase_if(_closingHoles, [step](const Handle<PlaneHole>& hole) {
    if (hole && (hole->Openness -= step) > 0) return false;
    if (hole) hole->Object().Destroy();
    return true;
  });
}
