/*
 * Controls the life of an effect: `Play` places it and calls `Setup`, and `OnLateFrame` ends it
 * once no extension runs and no particle lives. Derived effects can delay that end with
 * `DoesStayAlive` or call `ForceDestroy` themselves. `HoldPackage` ties the effect to the game by
 * making the package wait for a mark. The component lists filled in `OnCreate` are shared by
 * playing, pausing and cleaning.
 */
#include "level/view/vfx/VFXView.h"

#include "engine/core/Engine.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/profiles/ProfileParser.h"
#include "level/view/vfx/VFXContent.h"
#include "level/view/vfx/VFXViewExtension.h"

namespace {

Routine PlayExtension(std::shared_ptr<VFXViewExtension> extension, Handle<VFXView> view, VFXInputPtr input) {
  co_await Seconds(extension->DelayBeforeStart);
  // The effect may have been destroyed during the delay.
  if (!view) co_return;
  extension->Play(*view, input);
  extension->IsRunning = false;
}

Routine MoveItemAnimation(Handle<Transform> item, Vec3 target, float duration, VFXView::Action onCompletion,
                          float delayBeforeCompletion) {
  const double start = Engine::Current().Time().Now;
  const Vec3 from = item ? item->Position() : target;
  // If the item disappears, the movement stops but the completion still runs, so a mark in it
  // isn't lost.
  while (item) {
    const auto passed = static_cast<float>(Engine::Current().Time().Now - start);
    item->SetPosition(duration > 0 ? Lerp(from, target, passed / duration) : target);
    // A duration of 0 sets the target once and leaves without waiting for a frame.
    if (duration <= 0 || passed >= duration) break;
    co_await NextFrame();
  }
  if (delayBeforeCompletion > 0) co_await Seconds(delayBeforeCompletion);
  if (onCompletion) onCompletion();
}

}  // namespace

void VFXView::Describe(Fields& fields) {
  fields("DoesUsePool", DoesUsePool);
  fields("MinPooledObjects", MinPooledObjects);
  fields("MaxPooledObjects", MaxPooledObjects);
  fields("ExtensionData", ExtensionData);
}

void VFXView::OnCreate() {
  // Collected once, so children added later aren't played, paused or cleaned.
  Particles = Object().GetComponentsInChildren<ParticleSystem>();
  Animations = Object().GetComponentsInChildren<Animator>();
  SpriteRenderers = Object().GetComponentsInChildren<SpriteRenderer>();
}

void VFXView::Clean() {
  for (ParticleSystem* particles : Particles) particles->Clear();
  // The previous use may have ended while the effect was hidden.
  for (Animator* animator : Animations) animator->SetEnabled(true);
  for (SpriteRenderer* sprite : SpriteRenderers) sprite->Object().SetActive(true);
  for (const auto& extension : _extensions) extension->IsRunning = false;
  IsPlaying = DoesStayAlive = false;
}

void VFXView::Play(const VFXInputPtr& input, bool isSub) {
  if (input) {
    if (Transform* parent = input->Parent.Get()) Object().SetParent(&parent->Object(), true);
    // Set after the parent, so that the starting point holds as a world position whatever the
    // parent is.
    GetTransform().SetPosition(input->StartingPoint);
  }
  if (!isSub) Setup(input);
  // Overrides the false that `PauseAnimationBasedVFX` sets when called during `Setup`.
  // `DoesStayAlive` is what keeps a hidden effect from ending.
  IsPlaying = true;
}

void VFXView::Setup(const VFXInputPtr& input) {
  for (const auto& extension : GetExtensions()) {
    // Set before the routine starts, so an extension that still waits for its delay already keeps
    // the effect alive.
    extension->IsRunning = true;
    StartRoutine(PlayExtension(extension, this, input));
  }
}

const std::vector<std::shared_ptr<VFXViewExtension>>& VFXView::GetExtensions() {
  // Parses the data on the first call and reuses the extensions when the effect is played again.
  // Text that gives no extension is skipped.
  if (std::exchange(_hasExtensions, true)) return _extensions;
  for (const std::string& text : ExtensionData) {
    auto extension =
        ProfileParser::ImportProfile<VFXViewExtension>(text, {KQVFXViewExtensionConfig::Converter()});
    if (extension) _extensions.push_back(std::move(extension));
  }
  return _extensions;
}

bool VFXView::IsAnythingAlive() const {
  return std::ranges::any_of(_extensions, [](const auto& extension) { return extension->IsRunning; }) ||
         std::ranges::any_of(Particles, [](const ParticleSystem* particles) { return particles->IsAlive(); });
}

void VFXView::OnLateFrame() {
  // Animators and sprites don't count as alive. An effect made of just these ends in its first
  // late frame unless `DoesStayAlive` is set.
  if (!IsPlaying || DoesStayAlive || IsAnythingAlive()) return;
  // Cleared first, so the effect isn't ended again in a later frame.
  IsPlaying = false;
  ForceDestroy();
}

void VFXView::ForceDestroy() {
  if (CustomDestroyAction) {
    // A copy, since returning the effect to its pool replaces the member.
    const auto end = CustomDestroyAction;
    end(*this);
  } else {
    Object().Destroy();
  }
}

void VFXView::Play() {
  // Comes first, since a particle system or animator on or below a sprite's object would otherwise
  // start while that object is inactive.
  for (SpriteRenderer* sprite : SpriteRenderers) sprite->Object().SetActive(true);
  for (ParticleSystem* particles : Particles) particles->Play();
  for (Animator* animator : Animations) animator->SetEnabled(true);
}

void VFXView::Pause() {
  for (ParticleSystem* particles : Particles) particles->Pause();
  for (Animator* animator : Animations) animator->SetEnabled(false);
  for (SpriteRenderer* sprite : SpriteRenderers) sprite->Object().SetActive(false);
}

void VFXView::PauseAnimationBasedVFX() {
  Pause();
  IsPlaying = false;
  // `UnPauseAnimationBasedVFX` doesn't reset this, so an effect that pauses itself must call
  // `ForceDestroy` or clear the flag.
  DoesStayAlive = true;
}

void VFXView::UnPauseAnimationBasedVFX() {
  Play();
  IsPlaying = true;
}

void VFXView::MoveItem(Transform& item, Vec3 target, float duration, Action onCompletion,
                       float delayBeforeCompletion) {
  StartRoutine(MoveItemAnimation(&item, target, duration, std::move(onCompletion), delayBeforeCompletion));
}

float VFXView::SignedAngleBetweenUp(Vec3 direction) {
  return HelperEngine::AngleSigned({0, 1, 0}, direction, {0, 0, 1});
}

// Call this during `Setup`, not in a delayed action, or the package could complete before the mark
// is required. The returned action must run later to release the package. Without a watcher it
// does nothing, so callers needn't check.
VFXView::Action VFXView::HoldPackage(const VFXInput& input) {
  if (!input.Watcher) return [] {};
  input.Watcher->RequireMarks(1);
  return input.Watcher->MakeMark();
}

void VFXTintedView::Describe(Fields& fields) {
  VFXView::Describe(fields);
  fields("ShaderTints", ShaderTints);
  fields("ParticleTints", ParticleTints);
  fields("TrailTints", TrailTints);
}

void VFXTintedView::ColorBasicRenderers(const std::string& matchIdentifier) {
  const VFXContent* content = VFXContent::Instance();
  // Without content the default colour is applied.
  ColorBasicRenderers(content ? content->GetVFXColorForMatchIdentifier(matchIdentifier) : Color());
}

void VFXTintedView::ColorBasicRenderers(Color tint) {
  for (const auto& sprite : ShaderTints) {
    if (sprite) sprite->Accent = tint;
  }
  for (const auto& particles : ParticleTints) {
    if (particles) particles->StartColor = tint;
  }
  for (const auto& trail : TrailTints) {
    // Trails keep their own transparency: an alpha of 0.4 stays 0.4 whatever the tint's alpha is.
    if (trail) trail->StartColor = tint.WithAlpha(trail->StartColor.A);
  }
}
