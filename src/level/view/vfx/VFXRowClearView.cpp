/*
 * Sets up the effects of line clears and boosters and holds back their package until the pieces
 * should vanish. A beam effect is first turned or moved into place, then `KeepOnBoard` fits its
 * beams and runners to the cells, and `Sweep` colours it, hides it and starts its timers. The
 * order matters because the fitting reads world positions and rotations. The booster effects have
 * no fitting step: they hold the package, play a sound and run on timers.
 */
#include "level/view/vfx/VFXRowClearView.h"

#include <cmath>
#include <numbers>

#include "level/view/board/CellContainer.h"
#include "level/view/board/IBoardViewAccessor.h"
#include "level/view/vfx/VFXContent.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

/// Distances from `place` to both ends of the line of cells through it: X backwards (negative), Y forwards.
Vec2 ReachOfCells(const IBoardViewAccessor& board, Vec3 place, float degrees) {
  const float angle = degrees * std::numbers::pi_v<float> / 180;
  const float half = board.GetLengthOfCell() / 2;
  Vec2 reach;
  for (const CellContainerPtr& cell : board.GetAllCellViews()) {
    // The way to the cell's centre is split into a part across the line and a part along it. A
    // cell whose centre is more than half a cell across belongs to another line.
    const Vec3 way = cell->CellOffset - place;
    if (std::abs(way.Y * std::cos(angle) - way.X * std::sin(angle)) > half) continue;
    const float along = way.X * std::cos(angle) + way.Y * std::sin(angle);
    // Half a cell is added at both ends to reach the cells' outer edges. With cells of length 1
    // centred at X 0 to 8, a place at X 2 and 0 degrees, the result is -2.5 and 6.5.
    reach = {std::min(reach.X, along - half), std::max(reach.Y, along + half)};
  }
  return reach;
}

}  // namespace

void VFXRowClearView::Describe(Fields& fields) {
  VFXTintedView::Describe(fields);
  fields("DelayBeforeAppearance", DelayBeforeAppearance);
  fields("DelayBeforeDestroyTiles", DelayBeforeDestroyTiles);
  fields("DelayBeforeDestroyEffect", DelayBeforeDestroyEffect);
  fields("Beams", Beams);
  fields("Runners", Runners);
}

void VFXRowClearView::Setup(const VFXInputPtr& input) {
  VFXTintedView::Setup(input);
  const auto* line = dynamic_cast<const VFXLineClearInput*>(input.get());
  if (!line) return;
  Transform& place = GetTransform();
  // The angle is measured from up, but the template points along +x, hence the extra 90. A line
  // going up has angle 0 and turns the template by 90.
  place.SetLocalRotation(place.LocalRotation() + SignedAngleBetweenUp(line->NormalizedVectorForMovement) +
                         90);
  KeepOnBoard(*line);
  Sweep(*line, line->Element);
}

void VFXRowClearView::KeepOnBoard(const VFXInput& input) {
  if (!input.ViewAccessor) return;
  const Vec3 middle = GetTransform().Position();
  // Converts world distances to the effect's own units. The lower bound prevents a division by
  // zero.
  const float scale = std::max(GetTransform().WorldScale().X, 0.01f);
  for (const auto& beam : Beams) {
    if (!beam) continue;
    Transform& place = beam->GetTransform();
    const Vec2 reach = ReachOfCells(*input.ViewAccessor, middle, place.Rotation());
    const float angle = place.Rotation() * std::numbers::pi_v<float> / 180;
    // For a reach of -2.5 and 6.5 the beam's centre moves 2 along the line, and its length is 9
    // before scaling.
    const float center = (reach.X + reach.Y) / 2;
    place.SetPosition(middle + Vec3{std::cos(angle) * center, std::sin(angle) * center, 0});
    beam->Size.X = (reach.Y - reach.X) / scale;
  }
  for (const auto& runner : Runners) {
    // Without a positive speed no flight time can be computed, so such a runner keeps its
    // lifetime.
    if (!runner || runner->Speed.X <= 0) continue;
    const float degrees = runner->GetTransform().Rotation() + runner->Direction;
    const float seconds = ReachOfCells(*input.ViewAccessor, middle, degrees).Y / scale / runner->Speed.X;
    runner->Lifetime = {seconds, seconds};
  }
}

void VFXRowClearView::Sweep(const VFXInput& input, const CellElementPtr& element) {
  const VFXContent* content = VFXContent::Instance();
  // An explicit identifier wins over the colour of the element. With neither, the tint stays as it
  // is.
  if (!input.OptionalMatchIdentifier.empty()) {
    ColorBasicRenderers(input.OptionalMatchIdentifier);
  } else if (element && content) {
    ColorBasicRenderers(content->GetVFXColorForCellElement(*element));
  }
  PauseAnimationBasedVFX();
  const auto appear = [this] {
    UnPauseAnimationBasedVFX();
    // Pausing has set `DoesStayAlive`, so the effect has to be ended here. With the default delays
    // that is 2 seconds after the setup.
    Delay([this] { ForceDestroy(); }, DelayBeforeDestroyEffect);
  };
  Delay(appear, DelayBeforeAppearance);
  // `HoldPackage` runs now and just its mark is delayed, so the package already waits while the
  // effect is hidden.
  Delay(HoldPackage(input), DelayBeforeDestroyTiles);
}

void VFXLineBombClearView::Setup(const VFXInputPtr& input) {
  // A `VFXLineBombClearInput` is no `VFXLineClearInput`, so the base method returns before it
  // rotates or sweeps, and the package is held once.
  VFXRowClearView::Setup(input);
  const auto* lines = dynamic_cast<const VFXLineBombClearInput*>(input.get());
  if (!lines) return;
  // Must precede `KeepOnBoard`, which measures from the current position.
  GetTransform().SetPosition({input->EndingPoint.X, input->EndingPoint.Y, GetTransform().Position().Z});
  KeepOnBoard(*lines);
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
  // Takes the row from the target, but keeps the X at which the effect was placed.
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
  // Keeps the effect until the timer below ends it, even if its particles are gone sooner.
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
