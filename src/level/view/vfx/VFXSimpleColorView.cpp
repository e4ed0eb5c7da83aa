/*
 * Runs the effects that hit, pop or burst pieces, most of them tinted by a match identifier.
 * `Setup` typically holds the package at once, hides the effect for a delay, then shows, colours
 * and moves it. Further timers, or the end of the movement, release the package with the mark and
 * end the effect. Effects that pause themselves or set `DoesStayAlive` must end themselves or
 * clear that flag; the others end with their particles and extensions.
 */
#include "level/view/vfx/VFXSimpleColorView.h"

#include "engine/core/Engine.h"
#include "framework/values/GlobalRandomManager.h"
#include "level/engine/board/ICellRelationships.h"
#include "level/match3/elements/MatchableTag.h"
#include "level/rules/obstacles/CreationExtension.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

float Between(float least, float most) {
  return static_cast<float>(GlobalRandomManager::RandDouble(least, most));
}

}  // namespace

void VFXPowerupHitEffectView::Describe(Fields& fields) {
  VFXTintedView::Describe(fields);
  fields("UsesDiamondRipple", UsesDiamondRipple);
  fields("DelayBetweenGapsOfRipple", DelayBetweenGapsOfRipple);
  fields("RippleAroundBoardCenter", RippleAroundBoardCenter);
  fields("AlwaysAtEndPosition", AlwaysAtEndPosition);
  fields("MinDelayBeforeStartOfEffect", MinDelayBeforeStartOfEffect);
  fields("MaxDelayBeforeStartOfEffect", MaxDelayBeforeStartOfEffect);
  fields("DurationOfEffectMovement", DurationOfEffectMovement);
  fields("DelayAfterMovementBeforeAutoDestruction", DelayAfterMovementBeforeAutoDestruction);
  fields("DelayBeforeElementsAreRemovedFromBoard", DelayBeforeElementsAreRemovedFromBoard);
}

void VFXPowerupHitEffectView::Setup(const VFXInputPtr& input) {
  VFXTintedView::Setup(input);
  if (!input) return;
  PauseAnimationBasedVFX();
  // The package is held while the lambda is created, not when it runs, so it can't complete during
  // the start delay. The captured pointer keeps the input alive until then.
  Delay([this, input, mark = HoldPackage(*input)] { Begin(input, mark); }, StartDelay(*input));
}

float VFXPowerupHitEffectView::StartDelay(const VFXInput& input) const {
  const float delay = Between(MinDelayBeforeStartOfEffect, MaxDelayBeforeStartOfEffect);
  if (!UsesDiamondRipple || !input.Layout) return delay;
  // The centre is the fixed cell (4, 4), whatever the size of the board.
  const auto center = RippleAroundBoardCenter ? input.Layout->MakePosition(4, 4) : input.StartingPosition;
  // Without both cells there is no distance, and just the random delay remains.
  if (!center || !input.EndingPosition) return delay;
  const int depth = input.Layout->GetDistanceBetweenPositions(center, input.EndingPosition);
  // For example, a gap of 0.05 and a distance of 3 add 0.15 seconds, so cells at equal distance
  // start together apart from the random part.
  return delay + static_cast<float>(depth) * DelayBetweenGapsOfRipple;
}

void VFXPowerupHitEffectView::Begin(const VFXInputPtr& input, const Action& mark) {
  UnPauseAnimationBasedVFX();
  ColorBasicRenderers(input->OptionalMatchIdentifier);
  const auto end = [this, mark] {
    // The timer at the end of this method runs the same mark. Marking here too releases the
    // package with the effect if that timer is set to a later time.
    mark();
    ForceDestroy();
  };
  // Both branches take equally long when `AlwaysAtEndPosition` replaces a flight: with a movement
  // of 0.5 and 0.3 seconds after it, the effect ends after 0.8 either way.
  if (DurationOfEffectMovement > 0 && !AlwaysAtEndPosition) {
    StartRoutine(Fly(input, end));
  } else {
    GetTransform().SetPosition(input->EndingPoint);
    Delay(end,
          DelayAfterMovementBeforeAutoDestruction + (AlwaysAtEndPosition ? DurationOfEffectMovement : 0));
  }
  Delay(mark, DelayBeforeElementsAreRemovedFromBoard);
}

// The parameters are taken by value because the coroutine goes on after the caller has returned.
// Time is read from the engine's clock, so the flight lasts equally long at any frame rate.
Routine VFXPowerupHitEffectView::Fly(VFXInputPtr input, Action end) {
  Transform& own = GetTransform();
  const double start = GetEngine().Time().Now;
  const Vec3 from = own.Position();
  Vec3 target = input->EndingPoint;
  for (float passed = 0; passed < DurationOfEffectMovement + DelayAfterMovementBeforeAutoDestruction;
       passed = static_cast<float>(GetEngine().Time().Now - start)) {
    // Once the piece is gone, the last known position stays the target.
    if (input->FindTarget) target = input->FindTarget().value_or(target);
    if (passed < DurationOfEffectMovement) {
      // The target may move during the flight, but the start stays fixed. After 0.25 of 0.5
      // seconds the effect is halfway between the start and the current target.
      own.SetPosition(Lerp(from, target, passed / DurationOfEffectMovement));
    } else {
      own.SetPosition(target);
      // Stretched in a straight line to the target.
      for (Trail* trail : Object().GetComponentsInChildren<Trail>()) trail->StretchTo(target.XY());
    }
    co_await NextFrame();
  }
  // Comes last because it ends the effect that the routine works on.
  end();
}

void VFXSimpleColorView::Describe(Fields& fields) {
  VFXTintedView::Describe(fields);
  fields("DurationOfEffectMovement", DurationOfEffectMovement);
}

void VFXSimpleColorView::Setup(const VFXInputPtr& input) {
  VFXTintedView::Setup(input);
  if (!input) return;
  std::string name;
  // The identifier of a colour input wins, even if it is empty. Otherwise the element's tag is
  // used, and without a tag the name stays empty.
  if (const auto* color = dynamic_cast<const VFXColorInput*>(input.get())) {
    name = color->MatchIdentifier;
  } else if (const auto* tag =
                 input->OptionalElement ? input->OptionalElement->GetTag<MatchableTag>() : nullptr) {
    name = tag->MatchIdentifier;
  }
  ColorBasicRenderers(name);
  // The check matters because `MoveItem` with a duration of 0 would jump to the target. Here such
  // an effect stays at its starting point.
  if (DurationOfEffectMovement > 0) MoveItem(GetTransform(), input->EndingPoint, DurationOfEffectMovement);
}

void VFXLargeExplodeView::Describe(Fields& fields) {
  VFXSimpleColorView::Describe(fields);
  fields("DelayBeforeDestroyTiles", DelayBeforeDestroyTiles);
  fields("DelayBeforeDestroySelf", DelayBeforeDestroySelf);
}

void VFXLargeExplodeView::Setup(const VFXInputPtr& input) {
  VFXSimpleColorView::Setup(input);
  // Prevents the effect from ending with its particles before the timers have run.
  DoesStayAlive = true;
  if (input) Delay(HoldPackage(*input), DelayBeforeDestroyTiles);
  // Also needed without an input, since `DoesStayAlive` was set in that case too and nothing else
  // here clears it.
  Delay([this] { LetGo(); }, DelayBeforeDestroySelf);
}

void VFXSmallExplodeView::Describe(Fields& fields) {
  VFXLargeExplodeView::Describe(fields);
  fields("DoesForceDestroy", DoesForceDestroy);
}

// Called by the timer that `VFXLargeExplodeView::Setup` starts. Without `DoesForceDestroy` the
// effect still waits for its particles and extensions.
void VFXSmallExplodeView::LetGo() {
  VFXLargeExplodeView::LetGo();
  if (DoesForceDestroy) ForceDestroy();
}

void VFXPopTrayColorView::Describe(Fields& fields) {
  VFXSimpleColorView::Describe(fields);
  fields("DelayBeforNextStep", DelayBeforNextStep);
}

void VFXPopTrayColorView::Setup(const VFXInputPtr& input) {
  if (!input) return;
  // Without a watcher there is nothing to release, so no timer is started.
  if (input->Watcher) Delay(HoldPackage(*input), DelayBeforNextStep);
  const auto* creation =
      input->OptionalElement ? input->OptionalElement->GetExtension<CreationExtension>() : nullptr;
  std::string name;
  if (creation && creation->Option) {
    for (const std::string& variant : creation->Option->OptionalVariantIds()) {
      // The first variant with the prefix decides: "match_RED" gives "RED". Later ones are skipped
      // once a name is found.
      if (name.empty() && variant.starts_with("match_")) name = variant.substr(std::strlen("match_"));
    }
  }
  ColorBasicRenderers(name);
}

void VFXTimedColorView::Describe(Fields& fields) {
  VFXTintedView::Describe(fields);
  fields("DelayBeforeStart", DelayBeforeStart);
  fields("DelayUntilNextStep", DelayUntilNextStep);
  fields("DelayUntilDestroyEffect", DelayUntilDestroyEffect);
  fields("OptionalMovementDuration", OptionalMovementDuration);
}

void VFXTimedColorView::Setup(const VFXInputPtr& input) {
  VFXTintedView::Setup(input);
  if (!input) return;
  PauseAnimationBasedVFX();
  // These delays count from the appearance. With the defaults the package is released 1.75 seconds
  // after the setup and the effect ends after 2.5.
  const auto begin = [this, input, mark = HoldPackage(*input)] {
    UnPauseAnimationBasedVFX();
    ColorBasicRenderers(input->OptionalMatchIdentifier);
    // Unlike in `VFXSimpleColorView`, a duration of 0 puts the effect on the target at once.
    MoveItem(GetTransform(), input->EndingPoint, OptionalMovementDuration);
    Delay(mark, DelayUntilNextStep);
    Delay([this] { ForceDestroy(); }, DelayUntilDestroyEffect);
  };
  Delay(begin, DelayBeforeStart);
}

void VFXFacePopView::Describe(Fields& fields) {
  VFXTintedView::Describe(fields);
  fields("MinDelayBeforeStartOfEffect", MinDelayBeforeStartOfEffect);
  fields("MaxDelayBeforeStartOfEffect", MaxDelayBeforeStartOfEffect);
  fields("DurationOfMovement", DurationOfMovement);
  fields("DelayBeforeTileChangeAfterMove", DelayBeforeTileChangeAfterMove);
  fields("DelayBeforeDestructionAfterMove", DelayBeforeDestructionAfterMove);
}

void VFXFacePopView::Setup(const VFXInputPtr& input) {
  VFXTintedView::Setup(input);
  const auto* splat = dynamic_cast<const VFXFacePopInput*>(input.get());
  if (!splat) return;
  PauseAnimationBasedVFX();
  // Runs when the movement is complete, so both delays count from the arrival. With the defaults
  // the mark follows about 1.85 to 2.1 seconds after the setup, depending on the random start.
  const auto arrive = [this, mark = HoldPackage(*splat)] {
    Delay(mark, DelayBeforeTileChangeAfterMove);
    Delay([this] { ForceDestroy(); }, DelayBeforeDestructionAfterMove);
  };
  // Copies the target and the colour, because `splat` is a plain pointer that doesn't keep the
  // input alive.
  const auto begin = [this, target = splat->EndingPoint, color = splat->MatchIdentifier, arrive] {
    UnPauseAnimationBasedVFX();
    ColorBasicRenderers(color);
    MoveItem(GetTransform(), target, DurationOfMovement, arrive);
  };
  Delay(begin, Between(MinDelayBeforeStartOfEffect, MaxDelayBeforeStartOfEffect));
}

void VFXSnowConeView::Describe(Fields& fields) {
  VFXView::Describe(fields);
  fields("MinDelayBeforeStartOfEffect", MinDelayBeforeStartOfEffect);
  fields("MaxDelayBeforeStartOfEffect", MaxDelayBeforeStartOfEffect);
  fields("DelayBeforeDestroyTiles", DelayBeforeDestroyTiles);
  fields("DurationOfSnowMovement", DurationOfSnowMovement);
}

void VFXSnowConeView::Setup(const VFXInputPtr& input) {
  VFXView::Setup(input);
  if (!input) return;
  PauseAnimationBasedVFX();
  const auto begin = [this, input, mark = HoldPackage(*input)] {
    UnPauseAnimationBasedVFX();
    // The delay is added after the movement, while the mark below counts from the appearance. With
    // the defaults the package is released after 1.5 seconds and the effect ends after 2.
    MoveItem(
        GetTransform(), input->EndingPoint, DurationOfSnowMovement, [this] { ForceDestroy(); },
        DelayBeforeDestroyTiles);
    Delay(mark, DelayBeforeDestroyTiles);
  };
  Delay(begin, Between(MinDelayBeforeStartOfEffect, MaxDelayBeforeStartOfEffect));
}

void VFXPushUpView::Describe(Fields& fields) {
  VFXTintedView::Describe(fields);
  fields("DelayBeforeLumpFlying", DelayBeforeLumpFlying);
  fields("DurationOfFlyingPushUp", DurationOfFlyingPushUp);
  fields("DelayBeforeDestroyAfterReachingLocation", DelayBeforeDestroyAfterReachingLocation);
  fields("Lump", Lump);
  fields("Explosion", Explosion);
  fields("ColorsForTop", ColorsForTop);
  fields("ColorsForPaper", ColorsForPaper);
  fields("TopTints", TopTints);
  fields("PaperTints", PaperTints);
}

void VFXPushUpView::Setup(const VFXInputPtr& input) {
  VFXTintedView::Setup(input);
  const auto* push = dynamic_cast<const VFXPushPopInput*>(input.get());
  if (!push) return;
  // This effect is visible from the start and doesn't pause itself, so the flag has to be set here
  // to keep it through the delays.
  DoesStayAlive = true;
  // No extra 90 as in `VFXRowClearView`: at an angle of 0 the template points up.
  GetTransform().SetLocalRotation(GetTransform().LocalRotation() +
                                  SignedAngleBetweenUp(push->EndingPoint - push->StartingPoint));
  // World positions are set after the rotation, since turning a parent would move its children.
  if (Lump) Lump->SetPosition(push->StartingPoint);
  if (Explosion) Explosion->SetPosition(push->EndingPoint);
  ColorBasicRenderers(push->MatchIdentifier);
  // Comes after the basic tint, so a sprite in both lists keeps the colour from the sheet.
  ColorBySheet(ColorsForTop, TopTints, push->MatchIdentifier);
  ColorBySheet(ColorsForPaper, PaperTints, push->MatchIdentifier);
  BaseAudioManager::PlayAudio("anim_pushup_activate");
  const auto arrive = [this, mark = HoldPackage(*push)] {
    // The package is released on impact, 1 second after the setup with the defaults, while the
    // effect stays for another second.
    mark();
    Delay([this] { ForceDestroy(); }, DelayBeforeDestroyAfterReachingLocation);
  };
  const auto fly = [this, target = push->EndingPoint, arrive] {
    // Without a lump the whole effect flies.
    MoveItem(Lump ? *Lump : GetTransform(), target, DurationOfFlyingPushUp, arrive);
  };
  Delay(fly, DelayBeforeLumpFlying);
}

void VFXPushUpView::ColorBySheet(const SerializedColorDictionary& sheet,
                                 const std::vector<Handle<SpriteRenderer>>& sprites,
                                 const std::string& matchIdentifier) {
  for (const auto& sprite : sprites) {
    if (sprite) sprite->Accent = sheet.Get(matchIdentifier);
  }
}
