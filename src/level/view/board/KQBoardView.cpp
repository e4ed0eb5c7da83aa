/*
 * Connects the match-three board to its packages, extensions and views. The general part keeps the
 * sleep state of covered pieces up to date and carries out transformations, deletions and simple
 * shuffles. The concrete board registers its package handlers when constructed, but the extensions
 * they use are created in `DoAwakeSetup`, so no package may arrive before that. Larger animations
 * are delegated to the extensions, while deliveries, deletions and selections are handled here.
 * Deletion looks at the element first and removes it last, because its view decides how it
 * disappears.
 */
#include "level/view/board/KQBoardView.h"

#include "context/DeviceInfo.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "level/engine/session/ReactToEventMechanic.h"
#include "level/match3/board/GeneratorLayer.h"
#include "level/match3/board/MatchThreeSquareLayout.h"
#include "level/match3/boosters/BoosterUsedUpdate.h"
#include "level/match3/cascade/CascadingElementGenerator.h"
#include "level/match3/elements/OpaqueWrapper.h"
#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/hits/ElementFormation.h"
#include "level/match3/input/SwapInputProcessorMechanic.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/match3/lifecycle/GameStartMechanic.h"
#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "level/match3/stages/CustomerUpdatePackage.h"
#include "level/view/animation/BoardExpansiveAnimationsController.h"
#include "level/view/animation/CascadeViewExtension.h"
#include "level/view/animation/PowerupViewExtension.h"
#include "level/view/board/ConveyorSectionViewExtension.h"
#include "level/view/board/FlipperViewExtension.h"
#include "level/view/board/HarvestCollectorViewExtension.h"
#include "level/view/board/HintViewExtension.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/board/LayeredViewExtension.h"
#include "level/view/board/LineClearCannonViewExtension.h"
#include "level/view/board/ObstacleViewExtension.h"
#include "level/view/board/RestingBoardViewExtension.h"
#include "level/view/board/SwapViewExtension.h"
#include "level/view/board/ZoneViewExtension.h"
#include "level/view/hud/HudView.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

const Logger logger("MatchThreeBoardView");

bool IsOn(const ElementContainerPtr& element, const Kind& layer) {
  return element && element->Layer && element->Layer->GetKind() == layer;
}

// Searches for "match" anywhere in the event's id, in lower case. Packages of other types don't
// count as matches.
bool IsMatch(const BaseUpdatePackage* package) {
  const auto* event = As<BoardEventUpdatePackage>(package);
  return event && event->BoardEventId.find("match") != std::string::npos;
}

}  // namespace

void MatchThreeBoardView::AddElementToCell(const ElementContainerPtr& element, const CellContainerPtr& cell,
                                           bool silently) {
  BoardView::AddElementToCell(element, cell, silently);
  // An overlay makes the piece beneath it inactive. The base class runs first, so that the overlay
  // is already on its cell.
  if (IsOn(element, OverlayLayer::ClassKind)) AddInactivity(element, cell);
}

void MatchThreeBoardView::RemoveElement(const ElementContainerPtr& element) {
  // The cell is read before the removal, which may cut the element's link to it.
  const CellContainerPtr cell = element ? element->GetCell() : nullptr;
  BoardView::RemoveElement(element);
  if (IsOn(element, OverlayLayer::ClassKind)) RemoveInactivity(element, cell);
}

// Covers the case that the overlay was there first or has gone: a main-layer element takes the
// state that its present cell demands.
void MatchThreeBoardView::AdjustInactivityOnCell(const ElementContainerPtr& element,
                                                 const CellContainerPtr& cell) {
  if (!IsOn(element, MainLayer::ClassKind)) return;
  if (GetElementOnCellOnLayer<OverlayLayer>(cell)) {
    AddInactivity(element, cell);
  } else {
    RemoveInactivity(element, cell);
  }
}

void MatchThreeBoardView::DoTransformElement(const TransformElementUpdatePackage& package) {
  if (!package.NewElement) return;
  TransformAttributes(package.OldElementId, package.IsALayerChange, *package.NewElement, package.Location);
}

void MatchThreeBoardView::DoFormation(const FormElementUpdatePackage& package) {
  FormElement(package.ElementToForm.get(), package.Location);
}

void MatchThreeBoardView::DoDeleteItem(const ItemDeleteUpdatePackage& package) {
  DeleteItem(package.ElementToDeleteId, false);
}

void MatchThreeBoardView::DoSimpleShuffle(const BoardShuffleUpdatePackage& package) {
  // Packages that announce a running shuffle, or that bring no new positions, change nothing here.
  if (package.IsShuffling || !package.NewPositionsAfterTheShuffle) return;
  for (const auto& entry : *package.NewPositionsAfterTheShuffle) {
    const ElementContainerPtr element = GetElementView(entry.ShouldMoveToThisPositionElementId);
    // A missing element or cell is logged, and the remaining entries are still carried out.
    if (!element) {
      logger.Error("Simple Shuffle Element to override is missing.");
      continue;
    }
    RemoveElement(element);
    if (const CellContainerPtr cell = GetCellView(entry.PositionTheElementIsMovedTo)) {
      AddElementToCell(element, cell, false);
    } else {
      logger.Error("Element does not exist on a cell");
    }
  }
}

void GridContainerView::Describe(Fields& fields) {
  fields("Animate", Animate);
}

void GridContainerView::Hop() {
  if (Animate) Animate->Play("ANIM_Grid_Hop");
}

KQBoardView::KQBoardView() {
  using Mark = PackageHandlers::Mark;
  // The board has to be built first, since the creation animation works on its views.
  Packages.On<BoardCreationUpdatePackage>([this](const auto& creation, const WatcherPtr& watcher) {
    CreateBoard(creation);
    BoardExpansiveAnimations->StartCreationAnimation(watcher);
  });
  Packages.On<BoardAnimateUpdatePackage>([this](const auto&, const WatcherPtr& watcher) {
    watcher->RequireMarks(1);
    BoardExpansiveAnimations->StartWaveAnimation(watcher);
  });
  Packages.On<BoardShuffleUpdatePackage>([this](const auto& shuffle, const WatcherPtr& watcher) {
    if (shuffle.IsShuffling) return;
    // Passes the package on as a shared pointer, so that the animation can keep it after the
    // handler returns. The static cast is valid because this handler is registered for that type.
    BoardExpansiveAnimations->StartShuffleAnimation(
        std::static_pointer_cast<const BoardShuffleUpdatePackage>(watcher->Package), watcher);
  });
  Packages.On<ItemDeliveryUpdatePackage>(
      [this](const auto& delivery, const WatcherPtr& watcher) { DoDelivery(delivery, watcher); });
  Packages.On<ItemDeleteUpdatePackage>([this](const auto& deletion, const WatcherPtr& watcher,
                                              const Mark& mark) { DoDelete(deletion, watcher, mark); });
  Packages.On<SwapInputSelectionUpdate>(
      [this](const auto& selection) { StartSelectionOrReleaseAnimation(selection); });
  Packages.On<BoardEventUpdatePackage>([this](const auto& event) {
    // The counter is passed before it is raised: the first match of a turn sends 0, the second 1,
    // the third 2. The end of the turn sets it back to 0.
    if (IsMatch(&event)) BaseAudioManager::PlayAudio("sfx_match", "", MatchCounter++);
  });
  Packages.On<EndTurnUpdate>([this](const auto&) { MatchCounter = 0; });
  // The player has acted, so a hint for the earlier board is taken away.
  Packages.On<BoosterUsedUpdate>([this](const auto&) { _hints->HidePlayerHint(); });
  Packages.On<LevelCheatUpdate>([this](const auto&) { _hints->HidePlayerHint(); });
}

void KQBoardView::Describe(Fields& fields) {
  MatchThreeBoardView::Describe(fields);
  fields("Setup", Setup);
  fields("GridContainer", GridContainer);
  fields("CellSizeMultiplier", CellSizeMultiplier);
  fields("CascadeCurve", CascadeCurve);
  fields("CascadeTickSpeed", CascadeTickSpeed);
  fields("PrefabCellCollider", PrefabCellCollider);
  fields("ColliderContainer", ColliderContainer);
  fields("PrefabTextObject", PrefabTextObject);
}

// The base class is set up first. The extensions then receive their collaborators, such as the
// animator, which the hint uses without a check and so must have before it first appears.
void KQBoardView::DoAwakeSetup() {
  MatchThreeBoardView::DoAwakeSetup();
  Setup.AspectRatioMultiplier = DeviceInfo::GetAspectRatioMultiplier();
  // The order matters: a package goes to the first extension that accepts it.
  _hints = AddExtension<CellAnimatedHintViewExtension>();
  _hints->Animator = Animator;
  AddExtension<SwapViewExtension>()->HintExtension = _hints;
  AddExtension<FlipperViewExtension>();
  AddExtension<ZoneViewExtension>();
  CascadeAnimation = AddExtension<CascadeViewExtension>();
  CascadeAnimation->CustomCurve = CascadeCurve;
  CascadeAnimation->CustomSpeed = CascadeTickSpeed;
  CascadeAnimation->Animator = Animator;
  BoardExpansiveAnimations = AddExtension<BoardExpansiveAnimationsController>();
  PowerupAnimation = AddExtension<PowerupViewExtension>();
  // Passed as a function, so that the HUD is looked up when it is needed and needn't exist yet
  // during setup.
  PowerupAnimation->Hud = [this] { return GetActiveHud(); };
  AddExtension<ObstacleViewExtension>();
  AddExtension<RestingBoardViewExtension>();

  AddElementExtension<ParallelDirectionViewExtension>();
  AddElementExtension<MoverViewExtension>();
  AddElementExtension<LayeredViewExtension>();
  AddElementExtension<HarvestCollectorViewExtension>();
  AddElementExtension<LineClearCannonViewExtension>();
  AddElementExtension<MultiCellViewExtension>();
  AddElementExtension<ConveyorSectionViewExtension>();
  // These generators are part of the board's data but get no view.
  AddIgnoreDisplayedElement<CascadingElementGenerator>();
}

// The configured factor is scaled by the device's aspect ratio factor: 1.2 with a device factor of
// 0.5 gives 0.6.
float KQBoardView::GetCellSizeMultiplier() const {
  return CellSizeMultiplier * DeviceInfo::GetAspectRatioMultiplier();
}

void KQBoardView::PopulateCellViewBackground(const BoardCreationUpdatePackage& package) {
  if (!GridContainer) return;
  const auto* matchThree = As<MatchThreeBoardCreationUpdate>(&package);
  SquareBorderedGridCreationSetup::Board board{
      *EmptyGridLayout, {}, matchThree ? matchThree->Edges.get() : nullptr};
  for (const CellPosition position : GetValidPositions()) board.Existing.insert(position);
  Setup.CreateGrid(board, GetAllCellViews(), GridContainer->GetTransform());
}

void KQBoardView::MakeElements(const CellProfile& cell, const CellContainerPtr& container) {
  MatchThreeBoardView::MakeElements(cell, container);
  // Colliders are optional. Without a prefab the cells have their elements but no collider object.
  if (!PrefabCellCollider) return;
  EngineObject& object = PrefabCellCollider->Instantiate(ColliderContainer.Get());
  object.GetTransform().SetPosition(container->CellOffset);
  const CellPosition position = container->GetBoardPosition();
  object.Name = fmt::format("Cell ({0}, {1})", position.A, position.B);
  auto* collider = object.GetComponent<KQCellCollider>();
  if (!collider) return;
  // Links both ways: the collider knows its board position, and the container knows its collider.
  collider->BoardPosition = position;
  container->CellCollider = collider;
}

// Puts the main-layer piece of the cell to sleep, whichever element is passed. It therefore serves
// both callers, the one that adds an overlay and the one that adjusts a covered piece. An empty or
// missing cell is ignored.
void KQBoardView::AddInactivity(const ElementContainerPtr&, const CellContainerPtr& cell) {
  const ElementContainerPtr covered = cell ? GetElementOnCellOnLayer<MainLayer>(cell) : nullptr;
  if (auto* view = KQCellElementView::Of(covered))
    view->AddPersistantAnimation(ElementAnimationOptions::Sleep, true);
}

void KQBoardView::RemoveInactivity(const ElementContainerPtr&, const CellContainerPtr& cell) {
  const ElementContainerPtr covered = cell ? GetElementOnCellOnLayer<MainLayer>(cell) : nullptr;
  if (auto* view = KQCellElementView::Of(covered))
    view->RemovePersistantAnimation(ElementAnimationOptions::Sleep, true);
}

HudView* KQBoardView::GetActiveHud() const {
  return Accessor ? Accessor->GetActiveModule<HudView>() : nullptr;
}

AnimatedDimmer* KQBoardView::GetBoardDimmer() const {
  const HudView* hud = GetActiveHud();
  return hud && hud->HudExtension ? hud->HudExtension->BoardDimmer.Get() : nullptr;
}

// The flag refers to the disabling: true turns hints off and also ends a visible one. Turning them
// on again just permits them; the timer and the cells must come from new packages.
void KQBoardView::DisableHints(bool isActive) {
  if (isActive) {
    _hints->DisableHint();
  } else {
    _hints->EnableHint();
  }
}

void KQBoardView::DoDelivery(const ItemDeliveryUpdatePackage& delivery, const WatcherPtr& watcher) {
  if (delivery.ShouldRemoveFromBoard && delivery.DeliveredElement) {
    // The view is marked before the element is deleted below, as it must still be found by its id.
    SpecialDestructionDetermination(watcher, GetElementView(delivery.DeliveredElement->UniqueId()));
  }
  // While a stage is being collected, the board's elements are left as they are.
  if (IsAStageCollecting || !delivery.ReplacementElement) return;
  const int id = delivery.ReplacementElement->UniqueId();
  if (delivery.ShouldRemoveFromBoard) {
    DeleteItem(id, false);
  } else {
    // The first argument is the id of the element to change, so the replacement is expected to
    // carry the id of the piece on the board.
    TransformAttributes(id, delivery.IsALayerChange, *delivery.ReplacementElement, delivery.ActivePosition);
  }
}

void KQBoardView::DoDelete(const ItemDeleteUpdatePackage& deletion, const WatcherPtr& watcher,
                           const std::function<void()>& mark) {
  const ElementContainerPtr element = GetElementView(deletion.ElementToDeleteId);
  if (element) {
    SpecialDestructionDetermination(watcher, element);
    // Completion is delayed by a time that depends on the element, so that its removal can be seen
    // before the package counts as done.
    Delay(mark, ObstacleViewExtension::GetCompletionDelayForItemRemoval(element->LastElement.get()));
    if (As<OpaqueWrapper>(element->LastElement.get())) {
      element->Reorder(KQCellElementView::AboveBoardNormalAnimationOrder);
    }
  }
  // Comes last, because the steps above need the element's container and its last element.
  DoDeleteItem(deletion);
}

void KQBoardView::SpecialDestructionDetermination(const WatcherPtr& watcher,
                                                  const ElementContainerPtr& element) {
  auto* view = KQCellElementView::Of(element);
  if (!view) return;
  // The package's ancestors are the clear, the hit, and the cause of the hit, such as a match.
  WatcherPtr cause = watcher;
  // Three steps lead from the deletion past the clear and the hit to the cause. If that is a match
  // event, the view stays unmarked; another cause, such as an event without "match" in its id,
  // marks it. With fewer than three ancestors the cause is null and nothing is marked.
  for (int step = 0; step < 3 && cause; ++step) cause = cause->GetParent();
  if (cause && !IsMatch(cause->Package.get())) view->IsMarkedForSpecialDestruction = true;
}

void KQBoardView::StartSelectionOrReleaseAnimation(const SwapInputSelectionUpdate& package) {
  const ElementContainerPtr element = GetElementView(package.ElementId);
  auto* view = KQCellElementView::Of(element);
  if (!view) return;
  if (package.IsSelection) {
    // Selecting names both animations at once, Select to begin with and Release to follow after
    // the pause. Deselecting queues Release.
    view->DoFirstWithPauseUntilSecondSpineAnimation(ElementAnimationOptions::Select,
                                                    ElementAnimationOptions::Release);
  } else {
    view->QueueAnimation(ElementAnimationOptions::Release);
  }
}
