/*
 * Runs the effects of combined powerups and a short flash of the screen. A combination holds its
 * package, waits hidden, then appears and gathers at the middle of the board before the mark and
 * the end follow on timers. The variants with a skeleton remember a skin during `Setup` and apply
 * it in `OnFrame`, as the skeleton may load later.
 */
#include "level/view/vfx/VFXSnowConeCombo.h"

#include "engine/skeleton/Skeleton.h"
#include "level/view/board/IBoardViewAccessor.h"

namespace {

/// Centre of the board, which isn't at the world's origin.
Vec3 MiddleOfBoard(const VFXInput& input) {
  const auto cells =
      input.ViewAccessor ? input.ViewAccessor->GetAllCellViews() : std::vector<CellContainerPtr>();
  // Also covers a missing accessor, and makes the access to the first cell below valid.
  if (cells.empty()) return input.StartingPoint;
  Vec2 least = cells[0]->CellOffset.XY(), most = least;
  for (const CellContainerPtr& cell : cells) {
    least = {std::min(least.X, cell->CellOffset.X), std::min(least.Y, cell->CellOffset.Y)};
    most = {std::max(most.X, cell->CellOffset.X), std::max(most.Y, cell->CellOffset.Y)};
  }
  // The middle of the outermost cell centres, so gaps in the board don't shift it. Centres from X
  // 1 to 9 give 5.
  return (least + most) / 2;
}

}  // namespace

void VFXSnowConeCombo::Describe(Fields& fields) {
  VFXTintedView::Describe(fields);
  fields("DelayBeforeStart", DelayBeforeStart);
  fields("DelayUntilNextStep", DelayUntilNextStep);
  fields("DelayUntilDestroyEffect", DelayUntilDestroyEffect);
  fields("DurationOfGathering", DurationOfGathering);
}

void VFXSnowConeCombo::Setup(const VFXInputPtr& input) {
  VFXTintedView::Setup(input);
  if (!input) return;
  PauseAnimationBasedVFX();
  const auto begin = [this, place = MiddleOfBoard(*input), mark = HoldPackage(*input)] {
    UnPauseAnimationBasedVFX();
    // With the defaults the effect arrives 1 second after it appears, 0.25 seconds before the
    // mark.
    MoveItem(GetTransform(), place, DurationOfGathering);
    Delay(mark, DelayUntilNextStep);
    Delay([this] { ForceDestroy(); }, DelayUntilDestroyEffect);
  };
  Delay(begin, DelayBeforeStart);
}

void VFXFacepopCombo::Describe(Fields& fields) {
  VFXSnowConeCombo::Describe(fields);
  fields("Skeleton", Skeleton);
}

void VFXFacepopCombo::Setup(const VFXInputPtr& input) {
  const auto* splash = dynamic_cast<const VFXFacePopInput*>(input.get());
  // With another kind of input the base setup is skipped too, so the package isn't held.
  if (!splash) return;
  _identifier = ConvertId(splash->MatchIdentifier);
  ColorBasicRenderers(splash->MatchIdentifier);
  VFXSnowConeCombo::Setup(input);
}

void VFXFacepopCombo::OnFrame() {
  // Tries again on the next frame until the skeleton exists. Clearing the identifier afterwards
  // makes sure that the skin is set once per setup.
  if (_identifier.empty() || !Skeleton || !Skeleton->GetSkeleton()) return;
  Skeleton->GetSkeleton()->SetSkin(_identifier);
  _identifier.clear();
}

std::string VFXFacepopSnowCombo::ConvertId(const std::string& matchIdentifier) const {
  std::string skin = matchIdentifier;
  // Match identifiers are ASCII, so the locale doesn't matter.
  for (char& letter : skin) {
    // Turns "RED" into "red".
    if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
  }
  return skin;
}

void VFXScreenFlash::Describe(Fields& fields) {
  VFXView::Describe(fields);
  fields("Animator", Animator);
  fields("Flash", Flash);
}

void VFXScreenFlash::Setup(const VFXInputPtr& input) {
  VFXView::Setup(input);
  // An effect without live particles or extensions would otherwise end in the next late frame,
  // before the flash is over.
  DoesStayAlive = true;
  if (Flash) Flash->Object().SetActive(true);
  if (Animator) Animator->SetEnabled(true);
  const auto end = [this] {
    if (Animator) Animator->SetEnabled(false);
    if (Flash) Flash->Object().SetActive(false);
    // Lets `OnLateFrame` end the effect instead of destroying it here.
    DoesStayAlive = false;
  };
  Delay(end, Duration);
}
