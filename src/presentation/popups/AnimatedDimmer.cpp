#include "presentation/popups/AnimatedDimmer.h"

#include "engine/core/Engine.h"
#include "framework/core/SafeInvoke.h"

void AnimatedDimmer::Describe(Fields& fields) {
  fields("Plane", Plane);
  fields("ExampleCutout", ExampleCutout);
}

void AnimatedDimmer::Prepare(float fadeTime) {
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
  // Nobody would step it.
  if (!Plane || !IsRunning()) EndFade();
  SafeInvoke(interrupted);
}

void AnimatedDimmer::OnFrame() {
  if (_fade == Fade::None) return;
  _elapsed += GetEngine().Time().Delta;
  if (!Plane || _elapsed >= VignetteFadeTime) return EndFade();
  Plane->Color.A = Lerp(_fromAlpha, _fade == Fade::In ? VignetteAlpha : 0, _elapsed / VignetteFadeTime);
}

void AnimatedDimmer::EndFade() {
  const bool isUp = std::exchange(_fade, Fade::None) == Fade::In;
  ChangeVignetteToState(isUp);
  if (isUp && Plane) Plane->Color.A = VignetteAlpha;
  SafeInvoke(std::exchange(_completion, nullptr));
}

EngineObject* AnimatedDimmer::MakeCutout() {
  if (!ExampleCutout || !Plane) return nullptr;
  EngineObject& hole = GetEngine().Clone(*ExampleCutout, &Plane->Object());
  hole.SetActive(true);
  Cutouts.push_back(&hole);
  return &hole;
}

void AnimatedDimmer::PrepareVignetteCutout(Vec3 position, Vec2 size) {
  EngineObject* hole = MakeCutout();
  if (!hole) return;
  hole->MakeRect().SetSize(size);
  hole->GetTransform().SetPosition({position.X, position.Y, 0});
}

void AnimatedDimmer::PrepareVignetteCutout(const RectTransform& rect) {
  EngineObject* hole = MakeCutout();
  if (!hole) return;
  RectTransform& own = hole->MakeRect();
  own.SetPivot(rect.Pivot());
  own.SetSize(rect.Size());
  hole->GetTransform().SetPosition(rect.Object().GetTransform().Position());
}

void AnimatedDimmer::RemoveVignetteCutouts() {
  for (const auto& hole : Cutouts) {
    if (hole) hole->Destroy();
  }
  Cutouts.clear();
}
