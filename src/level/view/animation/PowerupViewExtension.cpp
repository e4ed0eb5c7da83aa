/*
 * Shows what powerups, boosters and launching obstacles do to the board. Handlers registered in
 * the constructor turn each package into piece animations and named effects, which get the
 * package's watcher. A launch is gathered into a Launch value; two powerups are first joined into
 * one place, and then the type of the package selects the effect. Which of two powerups leads is
 * decided in one function that launches and cell hits share, so both show the same combination.
 * Many steps run later through delays and callbacks, so they hold copies and check again that a
 * view is still there.
 */
#include "level/view/animation/PowerupViewExtension.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "level/engine/board/SquareLayout.h"
#include "level/match3/boosters/LineClearBooster.h"
#include "level/match3/elements/MatchAssociationExtension.h"
#include "level/match3/elements/MatchableTag.h"
#include "level/match3/elements/RoutingElement.h"
#include "level/rules/obstacles/ColorEnergizer.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "level/rules/obstacles/ObstaclePackages.h"
#include "level/rules/powerups/ColorChangerPowerup.h"
#include "level/rules/powerups/ColorClearPowerup.h"
#include "level/rules/powerups/CreatePowerupAttemptMechanic.h"
#include "level/rules/powerups/DoubleBurstPowerup.h"
#include "level/rules/powerups/LineClearEffectPackage.h"
#include "level/rules/powerups/LineClearPowerup.h"
#include "level/rules/powerups/RelaunchPowerupMechanic.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/hud/HudView.h"
#include "level/view/vfx/VFXConstants.h"
#include "level/view/vfx/VFXContent.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

const Logger logger("PowerupViewExtension");

using Animation = ElementAnimationOptions;
using Vfx = VFXConstants;

/// Match identifier for the effects of RainbowChangerPowerup.
constexpr const char* RainbowColor = "pell";

}  // namespace

/// A launched powerup or obstacle, or two combined powerups.
struct PowerupViewExtension::Launch {
  // Shared ownership keeps the package alive through the delays of a combo.
  std::shared_ptr<const PowerLaunchPackage> Package;
  WatcherPtr Watcher;
  // Must be given once; DoPowerupVFX does so for every kind of launch.
  PackageHandlers::Mark Mark;
  // Built from the package's data, so they are usable even if the pieces have left the board. Null
  // if the package has none.
  CellElementPtr Primary, Secondary;
  // Set by StartComboFormVFX before the effects start, or else looked up by id in DoPowerupVFX.
  // May remain null.
  ElementContainerPtr PrimaryContainer, SecondaryContainer;

  template <class T>
  bool Has() const {
    return As<T>(Primary.get()) || As<T>(Secondary.get());
  }
  template <class T>
  bool AreBoth() const {
    return As<T>(Primary.get()) && As<T>(Secondary.get());
  }
  /// Returns the primary element if it is of this class, or else the secondary one. Null if neither is.
  template <class T>
  T* Find() const {
    T* first = As<T>(Primary.get());
    return first ? first : As<T>(Secondary.get());
  }
  // Falls back to the secondary container even if neither element is of this class, so ask Has or
  // Find first.
  template <class T>
  const ElementContainerPtr& ContainerOf() const {
    return As<T>(Primary.get()) ? PrimaryContainer : SecondaryContainer;
  }
};

PowerupViewExtension::PowerupViewExtension() {
  Packages.On<MatchFormElementUpdatePackage>(
      [this](const auto& formation, const WatcherPtr& watcher) { DoPowerupFormation(formation, watcher); });
  Packages.On<CellHitByEffectUpdate>(
      [this](const auto& hit, const WatcherPtr& watcher) { DoCellHitEffect(hit, watcher); });
  Packages.On<BoosterLaunchPackage>(
      [this](const auto& booster, const WatcherPtr& watcher) { DoBoost(booster, watcher); });
  Packages.On<BurstClearObstacleLaunchUpdate>(
      [this](const auto& burst, const WatcherPtr& watcher) { DoRootBeerVfx(burst, watcher); });
  Packages.On<TransformMovesIntoPowerupsUpdatePackage>(
      [this](const auto&, const WatcherPtr& watcher) { DoTransformMove(watcher); });
  // Only this handler takes the mark itself, because a combo has to hold it back until the two
  // pieces have joined.
  Packages.On<PowerLaunchPackage>([this](const auto&, const WatcherPtr& watcher,
                                         const PackageHandlers::Mark& mark) { DoLaunch(watcher, mark); });
}

// Pulls the matched pieces into the target cell and lets the new powerup appear there. Without a
// target cell the pieces are just deleted. The powerup's container is created at once, so that the
// board data is complete, but its view follows only when the pull is over.
void PowerupViewExtension::DoPowerupFormation(const MatchFormElementUpdatePackage& package,
                                              const WatcherPtr& watcher) {
  const CellContainerPtr target = Accessor->GetCellView(package.Location);
  Containers toPull;
  for (const int id : package.FormationElementIds) {
    const ElementContainerPtr container = Accessor->GetElementView(id);
    if (!KQCellElementView::Of(container)) continue;
    if (target) {
      toPull.push_back(container);
    } else {
      Accessor->DeleteItem(id, false);
    }
  }
  if (target) {
    // Has to come before the new container is created: it takes the old pieces off the board,
    // including one that lies on the target cell.
    DoPullElementsIntoLocationAnimation(toPull, target, watcher, true, {});
    const auto formed =
        package.ElementToForm ? Accessor->CreateElementContainer(*package.ElementToForm, target) : nullptr;
    if (formed) {
      const auto appear = [this, formed] {
        // The piece may have fallen or been removed meanwhile.
        if (formed->GetView() || Accessor->GetElementView(formed->UniqueId) != formed) return;
        // A cascade may already have given the container a view when it started to fall; the check
        // above prevents a second one.
        Accessor->CreateElementViewInContainer(formed);
        if (KQCellElementView* view = KQCellElementView::Of(formed)) view->QueueAnimation(Animation::Form);
      };
      // The length of the pull: 0.1 seconds back plus 0.2 seconds towards the target.
      Accessor->Delay(appear, 0.3f);
    }
  }
}

// Both variants last 0.3 seconds, so all pieces finish together. The piece already on the target
// cell cannot travel, so it swells to 1.33 and shrinks back instead.
AnimationGroupPtr PowerupViewExtension::MakePullElementAnimationGroup(const CellContainerPtr& current,
                                                                      const CellContainerPtr& target,
                                                                      bool isAtCriticalPoint) const {
  auto group = std::make_shared<TransformVectorAnimationGroup>();
  if (isAtCriticalPoint) {
    constexpr const char* display = ElementAnimatorViewExtension::ElementRendererTransform;
    group->AddAnimation(std::make_shared<ScaleAnimation>(Vec3{1.33f, 1.33f, 1.33f}, 0.1f, display));
    group->AddAnimation(std::make_shared<ScaleAnimation>(Vec3{1, 1, 1}, 0.2f, display));
    return group;
  }
  constexpr const char* body = ElementAnimatorViewExtension::ElementContainerTransform;
  if (current) {
    // The piece first moves back a little.
    const Vec3 back = static_cast<BoardView&>(*Accessor).GetMovementToCell(*current, *target, 0.25f, true);
    group->AddAnimation(std::make_shared<PositionAnimation>(back, 0.1f, false, body));
  } else {
    // Takes the place of the backward move for a piece without a cell, so that it still arrives
    // with the others.
    auto wait = std::make_shared<WaitAnimation>(0.1f);
    wait->ToBeAnimatedKey = body;
    group->AddAnimation(wait);
  }
  group->AddAnimation(std::make_shared<PositionAnimation>(target->CellOffset, 0.2f, false, body));
  return group;
}

// Moves the visible pieces to the target and calls onCompletion once, after the last has arrived.
// If none of them has a view, nothing is animated and onCompletion is not called.
void PowerupViewExtension::DoPullElementsIntoLocationAnimation(const Containers& elements,
                                                               const CellContainerPtr& target,
                                                               const WatcherPtr& watcher,
                                                               bool shouldCleanUpElements,
                                                               std::function<void()> onCompletion) {
  // Counted in full before any animation is added, so that a group that ends early cannot bring
  // the count to zero too soon. It is shared because the callbacks outlive this method.
  auto remaining = std::make_shared<size_t>(0);
  for (const auto& element : elements) *remaining += KQCellElementView::Of(element) ? 1 : 0;
  for (const auto& element : elements) {
    KQCellElementView* view = KQCellElementView::Of(element);
    if (!view) continue;
    // Read before RemoveElement, which takes the piece off its cell.
    const CellContainerPtr current = element->GetCell();
    Accessor->RemoveElement(element);
    watcher->RequireMarks(1);
    const auto group = MakePullElementAnimationGroup(current, target, current == target);
    group->OnGroupCompletion = [element, view = Handle<KQCellElementView>(view), mark = watcher->MakeMark(),
                                remaining, shouldCleanUpElements, onCompletion] {
      // The container may have lost or changed its view during the flight; only the view that was
      // pulled may be destroyed here.
      if (shouldCleanUpElements && view && element->GetView() == view.Get()) element->RemoveView()->Destroy();
      mark();
      if (--*remaining == 0 && onCompletion) onCompletion();
    };
    Accessor->AddAnimations({group}, element);
  }
}

// Two powerups are joined first; any other launch, such as an obstacle or a single powerup, goes
// straight to its effect.
void PowerupViewExtension::DoLaunch(const WatcherPtr& watcher, const PackageHandlers::Mark& mark) {
  // The package is taken from the watcher because the launch needs a shared pointer to it, not
  // just a reference.
  Launch launch{
      std::static_pointer_cast<const PowerLaunchPackage>(watcher->Package), watcher, mark, {}, {}, {}, {}};
  const PowerLaunchPackage& package = *launch.Package;
  if (package.Launchable) launch.Primary = Accessor->MakeElement(*package.Launchable);
  if (package.Secondary) launch.Secondary = Accessor->MakeElement(*package.Secondary);
  if (launch.AreBoth<Powerup>()) {
    StartComboFormVFX(std::move(launch));
  } else {
    DoPowerupVFX(std::move(launch));
  }
}

// Makes the leader independent of which piece was moved. ColorChangerPowerup comes before
// ColorClearPowerup, then DoubleBurstPowerup, then LineClearPowerup. For example, a line clear
// launched with a burst as secondary gives true, and the reverse gives false, so the burst leads
// both times. Among equals the primary leads.
bool PowerupViewExtension::IsSecondaryInChargeOfVFX(const CellElement& primary,
                                                    const CellElement& secondary) {
  if (As<ColorChangerPowerup>(&primary)) return false;
  if (As<DoubleBurstPowerup>(&secondary)) return As<LineClearPowerup>(&primary);
  if (As<ColorChangerPowerup>(&secondary)) return true;
  return As<ColorClearPowerup>(&secondary) && !As<ColorClearPowerup>(&primary);
}

// Pulls the secondary piece onto the launch cell, removes the piece that does not lead, and then
// starts the actual effect. Both elements must be powerups, which DoLaunch has checked.
void PowerupViewExtension::StartComboFormVFX(Launch combo) {
  BaseAudioManager::PlayAudio("sfx_game_combo-stinger");
  const auto first = Accessor->GetElementView(combo.Primary->UniqueId);
  const auto second = Accessor->GetElementView(combo.Secondary->UniqueId);
  if (!first || !second) logger.Debug("Missing Element Container to destroy");
  // The cells are noted now, because both containers may be taken off the board below.
  const CellContainerPtr firstCell = first ? first->GetCell() : nullptr;
  const CellContainerPtr secondCell = second ? second->GetCell() : nullptr;
  // A burst that has launches left goes off again later, so its piece remains on the board.
  const bool isStaying = As<DoubleBurstEffectPackage>(combo.Package.get()) &&
                         As<Powerup>(combo.Primary.get())->NumberOfLaunchesLeft >= 1;
  if (first && !isStaying) Accessor->RemoveElement(first);

  const CellContainerPtr target = Accessor->GetCellView(combo.Package->LaunchLocation);
  // Nothing can be pulled without a visible secondary piece and a target, so both pieces vanish
  // quickly and the effect starts without the joining phase.
  if (!KQCellElementView::Of(second) || !target) {
    for (const auto& container : {first, second}) {
      // The view is detached first, so that it can still play its vanishing animation after its
      // container has left the board.
      CellElementView* view = container ? container->RemoveView() : nullptr;
      if (container) Accessor->RemoveElement(container);
      if (view) view->DestroyAnimation(container->LastElement, 0.1f);
    }
    DoPowerupVFX(std::move(combo));
    return;
  }
  const bool secondaryLeads = IsSecondaryInChargeOfVFX(*combo.Primary, *combo.Secondary);
  const ElementContainerPtr leader = secondaryLeads ? second : first;
  const ElementContainerPtr other = secondaryLeads ? first : second;
  const CellContainerPtr leaderCell = secondaryLeads ? secondCell : firstCell;
  if (leader) leader->Reorder(KQCellElementView::AboveBoardSpecialAnimationOrder);
  auto forming = std::make_shared<VFXInput>();
  forming->StartingPoint = target->CellOffset;
  PlayVfx(Vfx::VFX_Combo_Form, forming, combo.Watcher);
  if (KQCellElementView* view = KQCellElementView::Of(first)) view->QueueAnimation(Animation::Combo);
  // Handed on explicitly, since pieces taken off the board can no longer be found by id.
  combo.PrimaryContainer = first;
  combo.SecondaryContainer = second;
  // Runs after this method has returned, so it captures the launch and the containers by value.
  const auto onJoined = [=, this] {
    if (other && other->GetView()) other->RemoveView()->Destroy();
    const auto goOff = [=, this] {
      // Puts the leader back into the cell it had before the combo, so that its activation has a
      // place on the board.
      if (leader && leaderCell) leader->MoveToCell(leaderCell, true);
      DoPowerupVFX(combo);
    };
    Accessor->Delay(goOff, 0.23f);
  };
  // Cleaning up is turned off because the pulled piece may be the leader, whose view is still
  // needed. The callback destroys the other piece's view instead.
  DoPullElementsIntoLocationAnimation({second}, target, combo.Watcher, false, onJoined);
}

// Finds the containers that are still missing and picks the effect by the class of the package. A
// package of another class shows nothing, but its mark is given all the same.
void PowerupViewExtension::DoPowerupVFX(Launch launch) {
  const auto find = [this](ElementContainerPtr& container, const CellElementPtr& powerup) {
    if (!container && powerup) container = Accessor->GetElementView(powerup->UniqueId);
  };
  find(launch.PrimaryContainer, launch.Primary);
  find(launch.SecondaryContainer, launch.Secondary);
  const PowerLaunchPackage* package = launch.Package.get();
  if (const auto* lines = As<LineClearEffectPackage>(package)) {
    ClearLines(launch, *lines);
  } else if (const auto* burst = As<DoubleBurstEffectPackage>(package)) {
    Burst(launch, *burst);
  } else if (const auto* pop = As<RandomLineClearPopEffectPackage>(package)) {
    DoPopVfx(*pop, launch.Watcher);
  } else if (As<LightningEffectPackage>(package)) {
    Strike(launch);
  } else if (const auto* splat = As<SplatEffectPackage>(package)) {
    Splash(launch, *splat);
  }
  // Given a fixed 0.2 seconds after the start, whatever the length of the effect. The effects get
  // the watcher for anything that has to last longer.
  Accessor->Delay(launch.Mark, 0.2f);
}

// A cannon stays on the board and returns to its waiting animation. A line clear joined with a
// burst is shown by the burst piece as one broad effect. Otherwise the primary piece activates,
// and uses its variant if the secondary is a line clear too.
void PowerupViewExtension::ClearLines(const Launch& launch, const LineClearEffectPackage& lines) {
  if (As<LineClearCannon>(launch.Primary.get())) {
    AnimatePowerup(launch.PrimaryContainer, true, false, false);
    if (auto* cannon = KQCellElementView::Of(launch.PrimaryContainer))
      cannon->AddPersistantAnimation(Animation::Waiting, false);
    DoLineMissicleVfx(Vfx::VFX_CannonClear, lines, launch.Primary, launch.Watcher);
  } else if (launch.Has<DoubleBurstPowerup>()) {
    AnimatePowerup(launch.ContainerOf<DoubleBurstPowerup>(), true, false);
    DoLineBombVfx(lines, launch.Primary, launch.Watcher);
  } else {
    AnimatePowerup(launch.PrimaryContainer, !As<LineClearPowerup>(launch.Secondary.get()), false);
    DoLineMissicleVfx(Vfx::VFX_RowClear, lines, launch.Primary, launch.Watcher);
  }
}

void PowerupViewExtension::Burst(const Launch& launch, const DoubleBurstEffectPackage& burst) {
  // DoBurstVfx uses the same limit, so the piece's animation and the explosion agree in size:
  // depth 1 is small, depth 2 is big.
  const bool isSmall = burst.DepthOfClear < 2;
  // After the last launch the piece plays its ordinary activation, without its own audio. With
  // launches left it forms again for the next one.
  if (burst.LaunchesLeft < 1) {
    AnimatePowerup(launch.PrimaryContainer, isSmall, true);
  } else {
    AnimateReformingActivation(launch.PrimaryContainer, isSmall);
  }
  DoBurstVfx(burst, launch.Primary, launch.Watcher);
}

void PowerupViewExtension::Strike(const Launch& launch) {
  // Checked before ColorClearPowerup, because the changer leads when the two are combined.
  if (auto* changer = launch.Find<ColorChangerPowerup>()) {
    AnimatePowerup(launch.ContainerOf<ColorChangerPowerup>(), false, false);
    const std::string color =
        As<RainbowChangerPowerup>(changer) ? RainbowColor : changer->GetColorToSpread("");
    DoSplatVfx(Vfx::VFX_FaceSnowCombo, color, *launch.Package, launch.Watcher);
  } else if (launch.Has<ColorClearPowerup>()) {
    AnimatePowerup(launch.ContainerOf<ColorClearPowerup>(), true, false);
    // A single ColorClearPowerup only animates its piece here; what it does to other cells is
    // shown by the hit effects.
    if (launch.AreBoth<ColorClearPowerup>()) {
      DoLighteningEffect(Vfx::VFX_SnowCombo, "", launch);
    }
  } else if (const auto* energizer = As<ColorEnergizer>(launch.Primary.get())) {
    // Requires the energizer to carry a MatchAssociationExtension, which supplies the colour.
    DoLighteningEffect(Vfx::VFX_Energizer,
                       energizer->GetExtension<MatchAssociationExtension>()->MatchIdentifier, launch);
  }
}

void PowerupViewExtension::Splash(const Launch& launch, const SplatEffectPackage& splat) {
  const bool isRainbow = launch.Has<RainbowChangerPowerup>();
  // Two changers, or any launch with a RainbowChangerPowerup, get the large effect and the variant
  // activation. A plain changer only animates its piece, and its hits are drawn by
  // DoCellHitEffect.
  const bool isMega = launch.AreBoth<ColorChangerPowerup>() || isRainbow;
  if (launch.Has<ColorChangerPowerup>()) {
    AnimatePowerup(launch.ContainerOf<ColorChangerPowerup>(), !isMega, false);
  }
  if (!isMega) return;
  DoSplatVfx(Vfx::VFX_FacePopCombo, isRainbow ? RainbowColor : splat.Color, splat, launch.Watcher);
}

// Plays the activation above the other pieces and tidies up afterwards. Does nothing for a
// container without a view, so callers may pass pieces that are already gone.
void PowerupViewExtension::AnimatePowerup(const ElementContainerPtr& container, bool useNormalActivate,
                                          bool isSilent, bool shouldReturnElementView) {
  KQCellElementView* view = KQCellElementView::Of(container);
  if (!view) return;
  container->Reorder(KQCellElementView::AboveBoardSpecialAnimationOrder);
  SpineAnimationOverrides overrides;
  if (isSilent) overrides.WillIgnoreAudio = [] { return true; };
  view->QueueAnimation(useNormalActivate ? Animation::Activate : Animation::ActivateVariant,
                       std::move(overrides),
                       KQCellElementView::SettleOnce([=, view = Handle<KQCellElementView>(view)] {
                         // The handle is empty if the view was destroyed during the animation.
                         if (!view) return;
                         // The view was detached from its container meanwhile, so it has to finish
                         // leaving by itself. Otherwise it is either destroyed here or returned to
                         // its usual order.
                         if (container->GetView() != view.Get()) {
                           view->EndLeaving();
                         } else if (shouldReturnElementView) {
                           container->RemoveView()->Destroy();
                         } else {
                           container->Reorder(-1);
                         }
                       }));
}

// For pieces that survive their launch: activation and forming are queued together, and the view
// is kept.
void PowerupViewExtension::AnimateReformingActivation(const ElementContainerPtr& container,
                                                      bool useNormalActivate) {
  KQCellElementView* view = KQCellElementView::Of(container);
  if (!view) return;
  container->Reorder(KQCellElementView::AboveBoardSpecialAnimationOrder);
  view->QueueAnimations(
      {useNormalActivate ? Animation::Activate : Animation::ActivateVariant, Animation::Form},
      KQCellElementView::SettleOnce([container] { container->Reorder(-1); }));
}

// Effects

void PowerupViewExtension::PlayVfx(const char* name, VFXInputPtr input, const WatcherPtr& watcher) {
  VFXContent::PlayVfx(name, input, *Accessor, watcher);
}

// A position without a cell view gives a default Vec3, so callers need no check of their own.
Vec3 PowerupViewExtension::WorldPlace(std::optional<CellPosition> position) const {
  const CellContainerPtr cell = Accessor->GetCellView(position);
  return cell ? cell->CellOffset : Vec3();
}

// The position of an element over several cells is its corner with the lowest coordinates. The
// middle lies half a cell further for each additional cell: a size of 3 by 1 moves it by one whole
// cell in X and not at all in Y.
Vec3 PowerupViewExtension::MiddleOf(const CellElement* element, std::optional<CellPosition> position) const {
  const auto* cells = element ? element->GetExtension<MultiCellExtension>() : nullptr;
  const Vec3 place = WorldPlace(position);
  if (!cells) return place;
  const float half = Accessor->GetLengthOfCell() / 2;
  const Point size = cells->GetSize();
  return place + Vec3{static_cast<float>(size.X - 1) * half, static_cast<float>(size.Y - 1) * half, 0};
}

// Merges line effects that start in the same cell and run along the same axis. A start at (3, 3)
// with ends (3, 0) and (3, 6) gives one line with two end points; a further end at (0, 3) gives a
// second line. Rows come first in the result.
std::vector<DoubleLineEffect> PowerupViewExtension::GetUniqueLines(const std::vector<LineEffect>& effects) {
  std::vector<DoubleLineEffect> rows, columns;
  for (const LineEffect& effect : effects) {
    const CellPosition from = effect.LineStartingLocation, to = effect.LastCellAffectedByLineClear;
    // Lines of no length and diagonal ones are left out.
    if (from == to || (from.A != to.A && from.B != to.B)) continue;
    auto& lines = from.A == to.A ? rows : columns;
    auto line = std::ranges::find(lines, from, &DoubleLineEffect::MidPoint);
    // Inserting may move the vector's storage, so the iterator is replaced by the one that insert
    // returns.
    if (line == lines.end()) line = lines.insert(line, {from, {}, {}});
    // End points and directions are added in pairs, so equal indexes belong together, and no line
    // is returned without an end point.
    line->EndPoints.push_back(to);
    line->Directions.push_back(effect.Direction);
  }
  rows.insert(rows.end(), columns.begin(), columns.end());
  return rows;
}

// Plays one effect per merged line, so a row and a column through the same cell give two.
void PowerupViewExtension::DoLineMissicleVfx(const char* name, const LineClearEffectPackage& package,
                                             const CellElementPtr& powerup, const WatcherPtr& watcher) {
  for (const DoubleLineEffect& line : GetUniqueLines(package.LineEffects)) {
    auto input = std::make_shared<VFXLineClearInput>();
    input->StartingPoint = WorldPlace(line.MidPoint);
    input->Element = powerup;
    input->OptionalMatchIdentifier = package.MatchableTag;
    // The first end point exists for every line that GetUniqueLines returns.
    input->NormalizedVectorForMovement = WorldPlace(line.EndPoints[0]) - input->StartingPoint;
    input->Line = line;
    input->OptionalRipples = {{line.MidPoint, line.Directions}};
    PlayVfx(name, input, watcher);
  }
}

// Unlike DoLineMissicleVfx, plays a single effect at the launch cell, with one ripple entry for
// each line.
void PowerupViewExtension::DoLineBombVfx(const LineClearEffectPackage& package, const CellElementPtr& powerup,
                                         const WatcherPtr& watcher) {
  auto input = std::make_shared<VFXLineBombClearInput>();
  input->EndingPoint = WorldPlace(package.LaunchLocation);
  input->Element = powerup;
  for (const DoubleLineEffect& line : GetUniqueLines(package.LineEffects)) {
    input->OptionalRipples.push_back({line.MidPoint, line.Directions});
  }
  PlayVfx(Vfx::VFX_BombRowClear, input, watcher);
}

void PowerupViewExtension::DoBurstVfx(const DoubleBurstEffectPackage& package, const CellElementPtr& primary,
                                      const WatcherPtr& watcher) {
  auto input = std::make_shared<VFXInput>();
  input->StartingPoint = WorldPlace(package.LaunchLocation);
  input->OptionalElement = primary;
  // No directions are given; the extent of the ripple comes from the depth of the burst.
  input->OptionalRipples = {{package.LaunchLocation, {}, package.DepthOfClear}};
  PlayVfx(package.DepthOfClear < 2 ? Vfx::VFX_ExplodeSmall : Vfx::VFX_ExplodeBig, input, watcher);
}

void PowerupViewExtension::DoPopVfx(const RandomLineClearPopEffectPackage& package,
                                    const WatcherPtr& watcher) {
  // The effect flies to one target, so it is played only if the launch affects exactly one cell.
  if (!package.CellsAffectedByLaunch || package.CellsAffectedByLaunch->size() != 1) return;
  auto input = std::make_shared<VFXPushPopInput>();
  input->StartingPoint = WorldPlace(package.LaunchLocation);
  input->EndingPoint = WorldPlace(package.CellsAffectedByLaunch->front());
  input->MatchIdentifier = package.ColorOfItemToSendFlying;
  PlayVfx(Vfx::VFX_PushPopPrefix, input, watcher);
}

void PowerupViewExtension::DoSplatVfx(const char* name, const std::string& color,
                                      const PowerLaunchPackage& package, const WatcherPtr& watcher) {
  auto input = std::make_shared<VFXFacePopInput>();
  // The effect stays in place, so start and end are the same point.
  input->StartingPoint = input->EndingPoint = WorldPlace(package.LaunchLocation);
  input->MatchIdentifier = color;
  PlayVfx(name, input, watcher);
}

void PowerupViewExtension::DoLighteningEffect(const char* name, const std::string& color,
                                              const Launch& launch) {
  auto input = std::make_shared<VFXInput>();
  // Uses the middle of the element, because a launching obstacle may cover several cells.
  input->StartingPoint = input->EndingPoint = MiddleOf(launch.Primary.get(), launch.Package->LaunchLocation);
  input->OptionalMatchIdentifier = color;
  PlayVfx(name, input, launch.Watcher);
}

// Hits

std::string PowerupViewExtension::GetCellHitEffect(const CellElement* primary, const CellElement* secondary) {
  // The same rule as in a combo launch, so the hits match the piece that is shown as the leader.
  // With one element missing, the primary counts as leader even if it is null.
  const bool isSecondFirst = primary && secondary && IsSecondaryInChargeOfVFX(*primary, *secondary);
  const CellElement* leader = isSecondFirst ? secondary : primary;
  const CellElement* other = isSecondFirst ? primary : secondary;
  if (As<ColorClearPowerup>(leader)) {
    return As<ColorClearPowerup>(other) ? Vfx::VFX_SnowConeComboHitEffect : Vfx::VFX_SnowConePowerupHitEffect;
  }
  if (As<ColorChangerPowerup>(leader)) {
    if (As<ColorClearPowerup>(other)) return Vfx::VFX_FaceSnowComboHitEffect;
    // A RainbowChangerPowerup launched alone shares the hit effect of a changer joined with a
    // ColorClearPowerup.
    if (As<RainbowChangerPowerup>(leader) && !other) return Vfx::VFX_FaceSnowComboHitEffect;
    if (As<ColorChangerPowerup>(other) || As<RainbowChangerPowerup>(leader)) {
      return Vfx::VFX_FacePopComboHitEffect;
    }
    return Vfx::VFX_FacePopPowerupHitEffect;
  }
  // Applies, for example, if the update has no primary and its secondary is a
  // RainbowChangerPowerup.
  if (As<RainbowChangerPowerup>(other)) return Vfx::VFX_FacePopComboHitEffect;
  if (As<ColorEnergizer>(leader)) return Vfx::VFX_EnergizerHitEffect;
  // An empty name means that this hit has no effect of its own, and DoCellHitEffect then stops.
  return As<DoubleBurstPowerup>(leader) ? Vfx::VFX_BombHitEffect : "";
}

// Draws the effect from the launching element to one hit cell. The target piece is looked up now,
// while it is still on the cell, and followed from then on.
void PowerupViewExtension::DoCellHitEffect(const CellHitByEffectUpdate& update, const WatcherPtr& watcher) {
  const CellElementPtr primary = update.Primary ? Accessor->MakeElement(*update.Primary) : nullptr;
  const CellElementPtr secondary = update.Secondary ? Accessor->MakeElement(*update.Secondary) : nullptr;
  const std::string effect = GetCellHitEffect(primary.get(), secondary.get());
  if (effect.empty()) return;
  auto input = std::make_shared<VFXInput>();
  input->StartingPosition = update.EffectPosition;
  input->StartingPoint = MiddleOf(primary.get(), update.EffectPosition);
  input->EndingPosition = update.HitPosition;
  input->EndingPoint = WorldPlace(update.HitPosition);
  input->OptionalMatchIdentifier = update.OptionalRelatedMatchIdentifier;
  const ElementContainerPtr piece =
      Accessor->GetElementOnCellOnLayer<MainLayer>(Accessor->GetCellView(update.HitPosition));
  // Lets the effect ask for the current middle of the piece, which may be moving. It gets no value
  // once the piece has lost or changed its view. A missing piece also gives an empty view, so the
  // container is not touched then.
  input->FindTarget = [piece, view = Handle<KQCellElementView>(KQCellElementView::Of(piece))] {
    return view && piece->GetView() == view.Get() ? std::optional(view->MiddleOfPicture()) : std::nullopt;
  };
  if (input->OptionalMatchIdentifier.empty()) {
    // Powerups without a colour use the colour of the piece that they hit.
    const auto* tag = piece && piece->LastElement ? piece->LastElement->GetTag<MatchableTag>() : nullptr;
    if (tag) input->OptionalMatchIdentifier = tag->MatchIdentifier;
  }
  PlayVfx(effect.c_str(), input, watcher);
}

void PowerupViewExtension::DoRootBeerVfx(const BurstClearObstacleLaunchUpdate& burst,
                                         const WatcherPtr& watcher) {
  auto input = std::make_shared<VFXInput>();
  input->StartingPoint = WorldPlace(burst.Position);
  // The element is optional; without one the effect is still played at the position.
  if (burst.Element) input->OptionalElement = Accessor->MakeElement(*burst.Element);
  PlayVfx(Vfx::VFX_RootBeer, input, watcher);
}

// Boosters

void PowerupViewExtension::DoBoost(const BoosterLaunchPackage& package, const WatcherPtr& watcher) {
  // Boosters of other classes show no effect here.
  if (As<HorizontalLineBoosterLaunchPackage>(&package)) {
    DoLineBoosterVfx(package.StartingPosition, true, watcher);
  } else if (As<VerticalLineBoosterLaunchPackage>(&package)) {
    DoLineBoosterVfx(package.StartingPosition, false, watcher);
  } else if (As<TilePopBoosterLaunchPackage>(&package)) {
    auto input = std::make_shared<VFXInput>();
    input->StartingPoint = WorldPlace(package.StartingPosition);
    PlayVfx(Vfx::VFX_Scoop, input, watcher);
  }
}

void PowerupViewExtension::DoLineBoosterVfx(CellPosition start, bool isRow, const WatcherPtr& watcher) {
  // The effect sweeps a row from the right edge, and a column from the bottom edge.
  const Point size = EmptyGridLayout()->GetConstraintsOfBoard();
  const int away = isRow ? SquareDirection::Right : SquareDirection::Bottom;
  const auto isInside = [&](CellPosition position) {
    return position.A >= 0 && position.A <= size.X && position.B >= 0 && position.B <= size.Y;
  };
  CellPosition edge = start;
  // Walks outwards cell by cell, with edge one step behind next. When next leaves the board, edge
  // holds the last position inside. From a cell three steps from the border, it moves on three
  // times.
  for (CellPosition next = start; isInside(next); next = EmptyGridLayout()->Neighbor(next, away)) edge = next;

  auto input = std::make_shared<VFXLineClearInput>();
  input->EndingPoint = WorldPlace(start);
  // The line starts at the edge and points back across the board, opposite to the walk above. It
  // has no end points, only a direction.
  input->Line = {edge, {}, {isRow ? SquareDirection::Left : SquareDirection::Top}};
  input->OptionalRipples = {{edge, input->Line.Directions}};
  PlayVfx(isRow ? Vfx::VFX_SwirlPop : Vfx::VFX_RocketPop, input, watcher);
}

// Remaining moves that turn into powerups

void PowerupViewExtension::DoTransformMove(const WatcherPtr& watcher) {
  const auto& package = *watcher->PackageAs<TransformMovesIntoPowerupsUpdatePackage>();
  // Both the callback and the HUD it returns may be missing. The HUD is asked for anew in each
  // later step instead of being kept.
  if (HudView* hud = Hud ? Hud() : nullptr) hud->LetMovesHudKnowToTurnOffQueue();
  // The moves leave one by one, at shorter intervals if there are many.
  constexpr float longestWait = 2.4f, usualStep = 0.24f;
  const auto count = static_cast<float>(package.TransformedMoves.size());
  // Up to ten moves leave 0.24 seconds apart. With 20 moves the step is 2.4 / 20 = 0.12 seconds.
  // Counting at least one move avoids a division by zero.
  const float step = std::min(usualStep, longestWait / std::max(count, 1.0f));
  int number = 0;
  for (const auto& move : package.TransformedMoves) {
    // All marks are required in this loop, before the first powerup can arrive, so the watcher
    // cannot finish between two moves.
    watcher->RequireMarks(1);
    const auto leave = [this, move, number, mark = watcher->MakeMark()] {
      if (HudView* hud = Hud ? Hud() : nullptr) hud->LetOneMoveLeave(number);
      Accessor->DoCoroutine(DoTransform(move, 0.7f, mark));
    };
    // The number grows only after the callback has copied it, so the first move has number 0 and
    // no delay.
    Accessor->Delay(leave, step * static_cast<float>(number++));
  }
}

// Flies a powerup from the move counter to its cell, then swaps it for the piece there. The
// parameters are taken by value because the routine pauses and goes on after its caller has
// returned.
Routine PowerupViewExtension::DoTransform(std::shared_ptr<TransformedMoves> move, float duration,
                                          std::function<void()> mark) {
  const CellContainerPtr cell = Accessor->GetCellView(move->CellPosition);
  if (!cell || !move->PowerupToAdd) co_return;
  const CellElementPtr powerup = Accessor->MakeElement(*move->PowerupToAdd);
  HudView* hud = Hud ? Hud() : nullptr;
  // This view is only for the flight; the piece that stays on the board is created below. Without
  // a HUD the flight is left out, but the timing remains the same.
  auto* flying =
      hud && powerup ? dynamic_cast<KQCellElementView*>(Accessor->MakeElementView(*powerup, true)) : nullptr;
  if (flying) {
    flying->ApplyAttributes(powerup, *Accessor, false);
    flying->Reposition(cell);
    hud->DeliverPowerupToBoardFromMoveCounter(cell, *flying, cell->CellOffset, duration);
  }
  co_await Seconds(duration * Accessor->ActiveSpeedMultiplier());
  // The old piece may have left the board during the flight. It has to go before the new container
  // takes the cell.
  if (move->DeletedElement && Accessor->GetElementView(move->DeletedElement->UniqueId())) {
    Accessor->DeleteItem(move->DeletedElement->UniqueId(), true);
  }
  if (const auto container = Accessor->CreateElementContainer(*move->PowerupToAdd, cell)) {
    Accessor->CreateElementViewInContainer(container);
  }
  // Leaves the new powerup on view for a moment before the watcher gets its mark.
  co_await Seconds(0.3f);
  mark();
}
