#include "level/view/vfx/VFXRowClearView.h"

#include "level/view/vfx/VFXContent.h"
#include "presentation/audio/BaseAudioManager.h"

void VFXRowClearView::Describe(Fields& fields) {
  VFXTintedView::Describe(fields);
  fields("DelayBeforeAppearance", DelayBeforeAppearance);
  fields("DelayBeforeDestroyTiles", DelayBeforeDestroyTiles);
  fields("DelayBeforeDestroyEffect", DelayBeforeDestroyEffect);
}

void VFXRowClearView::Setup(const VFXInputPtr& input) {
  VFXTintedView::Setup(input);
  const auto* line = dynamic_cast<const VFXLineClearInput*>(input.get());
  if (!line) return;
  Transform& place = GetTransform();
  place.SetLocalRotation(place.LocalRotation() + SignedAngleBetweenUp(line->NormalizedVectorForMovement) +
                         90);
  Sweep(*line, line->Element);
}

void VFXRowClearView::Sweep(const VFXInput& input, const CellElementPtr& element) {
  const VFXContent* content = VFXContent::Instance();
  if (!input.OptionalMatchIdentifier.empty()) {
    ColorBasicRenderers(input.OptionalMatchIdentifier);
  } else if (element && content) {
    ColorBasicRenderers(content->GetVFXColorForCellElement(*element));
  }
  PauseAnimationBasedVFX();
  const auto appear = [this] {
    UnPauseAnimationBasedVFX();
    Delay([this] { ForceDestroy(); }, DelayBeforeDestroyEffect);
  };
  Delay(appear, DelayBeforeAppearance);
  Delay(HoldPackage(input), DelayBeforeDestroyTiles);
}

void VFXLineBombClearView::Setup(const VFXInputPtr& input) {
  VFXRowClearView::Setup(input);
  const auto* lines = dynamic_cast<const VFXLineBombClearInput*>(input.get());
  if (!lines) return;
  GetTransform().SetPosition({input->EndingPoint.X, input->EndingPoint.Y, GetTransform().Position().Z});
  Sweep(*lines, lines->Element);
}

void VFXRowBoosterView::Describe(Fields& fields) {
  VFXView::Describe(fields);
  fields("DelayBeforeDestroyTiles", DelayBeforeDestroyTiles);
}

void VFXRowBoosterView::Setup(const VFXInputPtr& input) {
  VFXView::Setup(input);
  if (!input) return;
  for (Trail* trail : Object().GetComponentsInChildren<Trail>()) {
    trail->SetLayerName("Level_Animation_Overlay");
    trail->SetLayerOrder(6990);
  }
  const Vec3 place = GetTransform().Position();
  GetTransform().SetPosition({place.X, input->EndingPoint.Y, place.Z});
  BaseAudioManager::PlayAudio("anim_boost_horizontal_activate");
  Delay(HoldPackage(*input), DelayBeforeDestroyTiles);
}

void VFXColumnBoosterView::Describe(Fields& fields) {
  VFXView::Describe(fields);
  fields("DelayBeforeDestroyTiles", DelayBeforeDestroyTiles);
  fields("DelayBeforeDestroySelf", DelayBeforeDestroySelf);
}

void VFXColumnBoosterView::Setup(const VFXInputPtr& input) {
  VFXView::Setup(input);
  if (!input) return;
  DoesStayAlive = true;
  const Vec3 place = GetTransform().Position();
  GetTransform().SetPosition({input->EndingPoint.X, place.Y, place.Z});
  BaseAudioManager::PlayAudio("anim_boost_vertical_activate");
  Delay(HoldPackage(*input), DelayBeforeDestroyTiles);
  Delay([this] { ForceDestroy(); }, DelayBeforeDestroySelf);
}

void VFXScoopBoosterView::Describe(Fields& fields) {
  VFXView::Describe(fields);
  fields("DelayBeforeDestroyTiles", DelayBeforeDestroyTiles);
  fields("DelayBeforeDestroySelf", DelayBeforeDestroySelf);
}

void VFXScoopBoosterView::Setup(const VFXInputPtr& input) {
  VFXView::Setup(input);
  if (!input) return;
  DoesStayAlive = true;
  BaseAudioManager::PlayAudio("anim_boost_single_activate");
  Delay(HoldPackage(*input), DelayBeforeDestroyTiles);
  Delay([this] { ForceDestroy(); }, DelayBeforeDestroySelf);
}
