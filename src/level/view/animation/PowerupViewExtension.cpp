#include "level/view/animation/PowerupViewExtension.h"

#include "level/rules/powerups/ColorChangerPowerup.h"
#include "level/rules/powerups/ColorClearPowerup.h"
#include "level/rules/powerups/DoubleBurstPowerup.h"
#include "level/rules/powerups/EffectPackages.h"
#include "level/rules/powerups/FormationMechanics.h"
#include "level/rules/powerups/LineClearPowerup.h"
#include "level/view/board/KQCellElementView.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

using Animation = ElementAnimationOptions;

KQCellElementView* ViewOf(const ElementContainerPtr& container) {
  return container ? dynamic_cast<KQCellElementView*>(container->GetView()) : nullptr;
}

template <class T>
bool Is(const CellElementPtr& element) {
  return As<T>(element.get());
}

}  // namespace

bool PowerupViewExtension::IsAppropriateUpdaterForPackage(const BaseUpdatePackage& package) const {
  return As<PowerLaunchPackage>(&package) || As<MatchFormElementUpdatePackage>(&package);
}

void PowerupViewExtension::DoUpdate(const WatcherPtr& watcher) {
  if (const auto* formation = watcher->PackageAs<MatchFormElementUpdatePackage>()) {
    DoPowerupFormation(*formation, watcher);
  } else {
    DoLaunch(watcher);
  }
}

void PowerupViewExtension::DoPowerupFormation(const MatchFormElementUpdatePackage& package,
                                              const WatcherPtr& watcher) {
  const CellContainerPtr target = Accessor->GetCellView(package.Location);
  Containers toPull;
  for (const int id : package.FormationElementIds) {
    const ElementContainerPtr container = Accessor->GetElementView(id);
    if (!ViewOf(container)) continue;
    if (target) {
      toPull.push_back(container);
    } else {
      Accessor->DeleteItem(id, false);
    }
  }
  if (target) {
    DoPullElementsIntoLocationAnimation(toPull, target, watcher, true, {});
    const auto formed =
        package.ElementToForm ? Accessor->CreateElementContainer(*package.ElementToForm, target) : nullptr;
    if (formed) {
      const auto appear = [this, formed] {
        // It may have fallen or gone meanwhile.
        if (formed->GetView() || Accessor->GetElementView(formed->UniqueId) != formed) return;
        Accessor->CreateElementViewInContainer(formed);
        if (KQCellElementView* view = ViewOf(formed)) view->QueueAnimation(Animation::Form);
      };
      Accessor->Delay(appear, 0.3f);
    }
  }
  watcher->MarkCompleted();
}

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
    // Takes a run-up.
    const Vec3 back = static_cast<BoardView&>(*Accessor).GetMovementToCell(*current, *target, 0.25f, true);
    group->AddAnimation(std::make_shared<PositionAnimation>(back, 0.1f, false, body));
  } else {
    auto wait = std::make_shared<WaitAnimation>(0.1f);
    wait->ToBeAnimatedKey = body;
    group->AddAnimation(wait);
  }
  group->AddAnimation(std::make_shared<PositionAnimation>(target->CellOffset, 0.2f, false, body));
  return group;
}

void PowerupViewExtension::DoPullElementsIntoLocationAnimation(const Containers& elements,
                                                               const CellContainerPtr& target,
                                                               const WatcherPtr& watcher,
                                                               bool shouldCleanUpElements,
                                                               std::function<void()> onCompletion) {
  auto remaining = std::make_shared<size_t>(0);
  for (const auto& element : elements) *remaining += ViewOf(element) ? 1 : 0;
  for (const auto& element : elements) {
    KQCellElementView* view = ViewOf(element);
    if (!view) continue;
    const CellContainerPtr current = element->GetCell();
    Accessor->RemoveElement(element);
    watcher->RequireMarks(1);
    const auto group = MakePullElementAnimationGroup(current, target, current == target);
    group->OnGroupCompletion = [element, view = Handle<KQCellElementView>(view), mark = watcher->MakeMark(),
                                remaining, shouldCleanUpElements, onCompletion] {
      if (shouldCleanUpElements && view && element->GetView() == view.Get()) element->RemoveView()->Destroy();
      mark();
      if (--*remaining == 0 && onCompletion) onCompletion();
    };
    Accessor->AddAnimations({group}, element);
  }
}

void PowerupViewExtension::DoLaunch(const WatcherPtr& watcher) {
  const auto package = std::static_pointer_cast<const PowerLaunchPackage>(watcher->Package);
  const CellElementPtr primary = package->Launchable ? Accessor->MakeElement(*package->Launchable) : nullptr;
  const CellElementPtr secondary = package->Secondary ? Accessor->MakeElement(*package->Secondary) : nullptr;
  const auto* first = As<Powerup>(primary.get());
  const auto* second = As<Powerup>(secondary.get());
  if (first && second) {
    StartComboForm(*first, *second, package, watcher);
  } else {
    GoOff(primary, secondary, package, watcher, nullptr, nullptr);
  }
}

bool PowerupViewExtension::IsSecondaryInCharge(const CellElement& primary, const CellElement& secondary) {
  if (As<ColorChangerPowerup>(&primary)) return false;
  if (As<DoubleBurstPowerup>(&secondary)) return As<LineClearPowerup>(&primary);
  if (As<ColorChangerPowerup>(&secondary)) return true;
  return As<ColorClearPowerup>(&secondary) && !As<ColorClearPowerup>(&primary);
}

void PowerupViewExtension::StartComboForm(const Powerup& primary, const Powerup& secondary,
                                          const LaunchPtr& package, const WatcherPtr& watcher) {
  BaseAudioManager::PlayAudio("sfx_game_combo-stinger");
  const auto first = Accessor->GetElementView(primary.UniqueId);
  const auto second = Accessor->GetElementView(secondary.UniqueId);
  const CellContainerPtr firstCell = first ? first->GetCell() : nullptr;
  const CellContainerPtr secondCell = second ? second->GetCell() : nullptr;
  const auto primaryElement = std::const_pointer_cast<CellElement>(primary.shared_from_this());
  const auto secondaryElement = std::const_pointer_cast<CellElement>(secondary.shared_from_this());
  const auto* burst = As<DoubleBurstEffectPackage>(package.get());
  const bool isStaying = burst && primary.NumberOfLaunchesLeft >= 1;
  if (first && !isStaying) Accessor->RemoveElement(first);

  const CellContainerPtr target = Accessor->GetCellView(package->LaunchLocation);
  if (!second || !ViewOf(second) || !target) {
    for (const auto& container : {first, second}) {
      CellElementView* view = container ? container->RemoveView() : nullptr;
      if (container) Accessor->RemoveElement(container);
      if (view) view->DestroyAnimation(container->LastElement, 0.1f);
    }
    GoOff(primaryElement, secondaryElement, package, watcher, nullptr, nullptr);
    return;
  }
  const bool secondaryLeads = IsSecondaryInCharge(primary, secondary);
  const ElementContainerPtr leader = secondaryLeads ? second : first;
  const ElementContainerPtr other = secondaryLeads ? first : second;
  const CellContainerPtr leaderCell = secondaryLeads ? secondCell : firstCell;
  if (leader) leader->Reorder(KQCellElementView::AboveBoardSpecialAnimationOrder);
  if (KQCellElementView* view = ViewOf(first)) view->QueueAnimation(Animation::Combo);
  const auto onJoined = [=, this] {
    if (other && other->GetView()) other->RemoveView()->Destroy();
    const auto goOff = [=, this] {
      if (leader && leaderCell) leader->MoveToCell(leaderCell, true);
      GoOff(primaryElement, secondaryElement, package, watcher, first, second);
    };
    Accessor->Delay(goOff, 0.5f);
  };
  DoPullElementsIntoLocationAnimation({second}, target, watcher, false, onJoined);
}

void PowerupViewExtension::GoOff(const CellElementPtr& primary, const CellElementPtr& secondary,
                                 const LaunchPtr& package, const WatcherPtr& watcher,
                                 ElementContainerPtr primaryContainer,
                                 ElementContainerPtr secondaryContainer) {
  if (!primaryContainer && primary) primaryContainer = Accessor->GetElementView(primary->UniqueId);
  if (!secondaryContainer && secondary) secondaryContainer = Accessor->GetElementView(secondary->UniqueId);
  /// The first of the two that is of the kind.
  const auto pick = [&](bool isPrimary) { return isPrimary ? primaryContainer : secondaryContainer; };

  if (As<LineClearEffectPackage>(package.get())) {
    if (Is<DoubleBurstPowerup>(primary) || Is<DoubleBurstPowerup>(secondary)) {
      AnimatePowerup(pick(Is<DoubleBurstPowerup>(primary)), true, false);
    } else {
      AnimatePowerup(primaryContainer, !Is<LineClearPowerup>(secondary), false);
    }
  } else if (const auto* burst = As<DoubleBurstEffectPackage>(package.get())) {
    const bool isSmall = burst->DepthOfClear < 2;
    if (burst->LaunchesLeft < 1) {
      AnimatePowerup(primaryContainer, isSmall, true);
    } else {
      AnimateReformingActivation(primaryContainer, isSmall);
    }
  } else if (As<LightningEffectPackage>(package.get())) {
    if (Is<ColorChangerPowerup>(primary) || Is<ColorChangerPowerup>(secondary)) {
      AnimatePowerup(pick(Is<ColorChangerPowerup>(primary)), false, false);
    } else if (Is<ColorClearPowerup>(primary) || Is<ColorClearPowerup>(secondary)) {
      AnimatePowerup(pick(Is<ColorClearPowerup>(primary)), true, false);
    }
  } else if (As<SplatEffectPackage>(package.get())) {
    const bool isFirst = Is<ColorChangerPowerup>(primary), isSecond = Is<ColorChangerPowerup>(secondary);
    const bool isMega =
        (isFirst && isSecond) || Is<RainbowChangerPowerup>(primary) || Is<RainbowChangerPowerup>(secondary);
    if (isFirst || isSecond) AnimatePowerup(pick(isFirst), !isMega, false);
  }
  Accessor->Delay(watcher->MakeMark(), 0.2f);
}

void PowerupViewExtension::AnimatePowerup(const ElementContainerPtr& container, bool useNormalActivate,
                                          bool isSilent) {
  KQCellElementView* view = ViewOf(container);
  if (!view) return;
  container->Reorder(KQCellElementView::AboveBoardSpecialAnimationOrder);
  SpineAnimationOverrides overrides;
  if (isSilent) overrides.WillIgnoreAudio = [] { return true; };
  view->QueueAnimation(useNormalActivate ? Animation::Activate : Animation::ActivateVariant,
                       std::move(overrides),
                       KQCellElementView::SettleOnce([container, view = Handle<KQCellElementView>(view)] {
                         // The board may have taken the view meanwhile.
                         if (view && container->GetView() == view.Get()) container->RemoveView()->Destroy();
                       }));
}

void PowerupViewExtension::AnimateReformingActivation(const ElementContainerPtr& container,
                                                      bool useNormalActivate) {
  KQCellElementView* view = ViewOf(container);
  if (!view) return;
  container->Reorder(KQCellElementView::AboveBoardSpecialAnimationOrder);
  view->QueueAnimations(
      {useNormalActivate ? Animation::Activate : Animation::ActivateVariant, Animation::Form},
      KQCellElementView::SettleOnce([container] { container->Reorder(-1); }));
}
