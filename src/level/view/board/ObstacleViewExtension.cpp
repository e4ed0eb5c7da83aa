/*
 * Turns the packages of obstacles into changes and animations on the board. The constructor
 * registers the handlers; they look up containers by element id, change the board where needed and
 * start the animations. A missing view is tolerated and mostly ends the handling early. Timing
 * goes through marks and the watcher: a handler passes its mark to a delay or callback, or
 * requires a further mark from the watcher for an animation it starts.
 */
#include "level/view/board/ObstacleViewExtension.h"

#include "framework/core/Log.h"
#include "level/match3/elements/DirectionalExtension.h"
#include "level/match3/elements/OpaqueWrapper.h"
#include "level/rules/elements/Box.h"
#include "level/rules/elements/GatherCollector.h"
#include "level/rules/elements/HarvestCollector.h"
#include "level/rules/obstacles/ConveyorBeltController.h"
#include "level/rules/obstacles/ConveyorSection.h"
#include "level/rules/obstacles/ElementDispenser.h"
#include "level/rules/obstacles/ElementFarm.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "level/rules/obstacles/ObstaclePackages.h"
#include "level/rules/powerups/LineClearEffectPackage.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/board/LayeredViewExtension.h"
#include "level/view/board/LineClearCannonViewExtension.h"
#include "level/view/stage/GatherStageView.h"
#include "level/view/vfx/VFXConstants.h"
#include "level/view/vfx/VFXContent.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/skeletons/SpineAlphaAnimation.h"

namespace {

const Logger logger("ObstacleViewExtension");

}  // namespace

ObstacleViewExtension::ObstacleViewExtension() {
  // Order matters: a package goes to the first handler that fits, so derived package classes come first.
  Packages.On<LineClearCannonDisplayUpdate>(
      [this](const LineClearCannonDisplayUpdate& update, const WatcherPtr&, const Mark&) {
        const auto* view = KQCellElementView::Of(Accessor->GetElementView(update.UniqueId));
        if (auto* cannon = view ? view->GetExtension<LineClearCannonViewExtension>() : nullptr)
          cannon->UpdateDisplay(update);
      });
  Packages.On<ActivateCellElementUpdate>([this](const auto& package, const WatcherPtr& watcher,
                                                const Mark& mark) { Activate(package, watcher, mark); });
  Packages.On<ConveyorMoveUpdatePackage>(
      [this](const auto& package, const WatcherPtr& watcher, const Mark&) { DoConveyor(package, watcher); });

  Packages.On<GathererHasCollectedTargetUpdate>(
      [this](const auto& package, const WatcherPtr&, const Mark& mark) {
        DoGathererCollection(package.GathererId, mark);
      });
  Packages.On<HarvestCollectorExitUpdate>(
      [this](const auto& package, const WatcherPtr&, const Mark&) { DoHarvestExit(package.UniqueId); });

  Packages.On<GlowingTransformElement>(
      [this](const auto& package, const WatcherPtr& watcher, const Mark& mark) {
        DoColorTransformElement(package, watcher, mark);
      });
  Packages.On<DispenserMovingTransformUpdate>(
      [this](const auto& package, const WatcherPtr& watcher, const Mark& mark) {
        // The replacement comes first, because TryToMoveElement looks up the new element's view by
        // its id.
        Board().DoTransformElement(package);
        if (package.NewElement)
          TryToMoveElement(package.NewElement->UniqueId(), package.StartingPosition, watcher, mark);
      });
  Packages.On<LayerLockUpdate>(
      [this](const auto& package, const WatcherPtr&, const Mark&) { LockLayers(package); });
  Packages.On<TransformElementUpdatePackage>(
      [this](const auto& package, const WatcherPtr&, const Mark& mark) {
        Board().DoTransformElement(package);
        Accessor->Delay(mark, _basicDelay);
      });

  Packages.On<DispenserMovingFormElementUpdate>(
      [this](const auto& package, const WatcherPtr& watcher, const Mark& mark) {
        Board().DoFormation(package);
        if (package.ElementToForm)
          TryToMoveElement(package.ElementToForm->UniqueId(), package.StartingPosition, watcher, mark);
      });
  Packages.On<FormElementUpdatePackage>([this](const auto& package, const WatcherPtr&, const Mark& mark) {
    // Has to run before the lookup below, which needs the view of the formed element. The delay at
    // the end applies even if no such view is found.
    Board().DoFormation(package);
    const auto formed =
        package.ElementToForm ? Accessor->GetElementView(package.ElementToForm->UniqueId()) : nullptr;
    if (auto* view = KQCellElementView::Of(formed)) view->QueueAnimation(ElementAnimationOptions::Form);
    Accessor->Delay(mark, _basicDelay);
  });
}

MatchThreeBoardView& ObstacleViewExtension::Board() const {
  // The cast is unchecked, so this extension may only be added to a MatchThreeBoardView.
  return static_cast<MatchThreeBoardView&>(*Accessor);
}

float ObstacleViewExtension::GetCompletionDelayForItemRemoval(const CellElement* element) {
  if (As<Box>(element)) return 0.75f;
  if (As<HarvestCollector>(element)) return 0.6f;
  return As<OpaqueWrapper>(element) ? 0.8f : _basicDelay;
}

void ObstacleViewExtension::Activate(const ActivateCellElementUpdate& package, const WatcherPtr& watcher,
                                     const Mark& mark) {
  // The empty action does nothing itself; its captured copy of the mark is held until the delay
  // has passed. This comes before the lookup of the view, so the delay also applies to an element
  // without one.
  if (package.CompletionDelay > 0) Accessor->Delay([mark] {}, package.CompletionDelay);
  const ElementContainerPtr container = Accessor->GetElementView(package.CellElementId);
  KQCellElementView* view = KQCellElementView::Of(container);
  if (!view) return;
  view->QueueAnimation(ElementAnimationOptions::Activate);
  const CellContainerPtr& cell = container->GetCell();
  if (cell && As<ElementDispenser>(container->LastElement.get())) {
    auto input = std::make_shared<VFXInput>();
    input->StartingPoint = input->EndingPoint = cell->CellOffset;
    input->StartingPosition = input->EndingPosition = cell->GetBoardPosition();
    input->OptionalElement = container->LastElement;
    VFXContent::PlayVfx(VFXConstants::VFX_DispenserActivate, input, *Accessor, watcher);
  } else if (As<ElementFarm>(container->LastElement.get())) {
    // Holds the mark for 0.5 seconds, alongside any CompletionDelay started above.
    Accessor->Delay([mark] {}, 0.5f);
  }
}

// Works in three passes: finds the containers, moves them one by one, then adjusts the inactivity
// on the target cells once all pieces have been placed. Elements without a container are logged
// and left out, so the others still move.
void ObstacleViewExtension::DoConveyor(const ConveyorMoveUpdatePackage& package, const WatcherPtr& watcher) {
  constexpr float duration = 0.2f;
  BaseAudioManager::PlayAudio("anim_conveyor_move");
  std::vector<std::pair<ElementContainerPtr, CellContainerPtr>> moved;
  for (const ConveyorMoveItem& item : package.ElementsMoved) {
    const ElementContainerPtr container = Accessor->GetElementView(item.ElementMovedId);
    if (container) {
      moved.emplace_back(container, Accessor->GetCellView(item.LocationMovedTo));
    } else {
      logger.Info("Element is missing.");
    }
  }
  // Gives the direction of the conveyor section on a cell, or nothing if there is none. A section
  // must have a ParallelDirectionalExtension, as it's read without a check.
  const auto sectionBelow = [this](const CellContainerPtr& cell) -> std::optional<ParallelDirectionSet> {
    const ElementContainerPtr section = Accessor->GetElementOnCellOnLayer<LayoutEditLayer>(cell);
    if (!section || !As<ConveyorSection>(section->LastElement.get())) return {};
    return section->LastElement->GetExtension<ParallelDirectionalExtension>()->Direction;
  };
  for (const auto& [container, to] : moved) {
    const CellContainerPtr from = container->GetCell();
    // The board changes at once and only the view follows over time. A piece without a target cell
    // is taken off and not animated.
    Accessor->RemoveElement(container);
    if (to) Accessor->AddElementToCell(container, to, true);
    KQCellElementView* view = KQCellElementView::Of(container);
    if (!view || !to) continue;
    const auto out = from ? sectionBelow(from) : std::nullopt;
    const auto in = sectionBelow(to);
    // Two sections that aren't neighbours are taken for the ends of a belt, as in a step from its
    // last cell back to the first. Sliding straight there would cross the board, so the piece
    // leaves at one end and enters at the other.
    if (out && in && !Accessor->AreTheyNeighbors(from, to)) {
      const AnimationGroupPtr group =
          MakeAdvancedAnimationForOffScreenConveyorMovement(duration, container, *from, *to, out->K, in->H);
      // The mark required here is the one that the group delivers on completion, so the two calls
      // belong together.
      watcher->RequireMarks(1);
      group->OnGroupCompletion = watcher->MakeMark();
      Accessor->AddAnimations({group}, container);
    } else {
      watcher->RequireMarks(1);
      view->MoveToCenter(watcher, duration);
    }
  }
  for (const auto& [container, to] : moved) Board().AdjustInactivityOnCell(container, to);
  // A piece without a target cell still counts as moved, so the error means that at least one
  // container wasn't found.
  if (moved.size() < package.ElementsMoved.size()) logger.Error("Conveyor does not match in movement");
}

// Animations for the same transform key run one after the other and those for different keys side
// by side, so movement and fading keep in step. With a duration of 0.2, the piece moves out and
// fades to 0 in the first 0.1 seconds, then moves in from beyond the other end and fades back to 1
// in the next 0.1.
AnimationGroupPtr ObstacleViewExtension::MakeAdvancedAnimationForOffScreenConveyorMovement(
    float duration, const ElementContainerPtr& container, const CellContainer& from, const CellContainer& to,
    int exitDirection, int enterDirection) const {
  constexpr const char* body = ElementAnimatorViewExtension::ElementContainerTransform;
  constexpr const char* display = ElementAnimatorViewExtension::ElementRendererTransform;
  const float half = duration / 2;
  // Position of the neighbouring cell in a direction, taken from an empty layout because that cell
  // may lie outside the board.
  const auto beyond = [this](const CellContainer& cell, int direction) -> Vec3 {
    return Accessor->ConvertImaginaryCellPositionToWorldPosition(
        EmptyGridLayout()->Neighbor(cell.GetBoardPosition(), direction));
  };
  auto group = std::make_shared<TransformVectorAnimationGroup>();
  group->AddAnimation(std::make_shared<PositionAnimation>(beyond(from, exitDirection), half, false, body));
  group->AddAnimation(
      std::make_shared<PositionAnimation>(beyond(to, enterDirection), to.CellOffset, half, false, body));
  const KQCellElementView* view = KQCellElementView::Of(container);
  // Without a skeleton there is nothing for SpineAlphaAnimation to fade, so the group only moves
  // the piece.
  if (!view || !view->IsUsingASkeletonAsset()) return group;
  group->AddAnimation(std::make_shared<SpineAlphaAnimation>(view->SpineAdapter, 0.0f, half, display));
  group->AddAnimation(std::make_shared<SpineAlphaAnimation>(view->SpineAdapter, 1.0f, half, display));
  return group;
}

void ObstacleViewExtension::DoGathererCollection(int gathererId, const Mark& mark) {
  const ElementContainerPtr container = Accessor->GetElementView(gathererId);
  KQCellElementView* view = KQCellElementView::Of(container);
  if (!view) return;
  container->Reorder(KQCellElementView::OnBoardAnimationOrder);
  // The callback restores the order. It doesn't call the mark but holds a copy of it for as long
  // as the callback exists.
  view->QueueAnimation(ElementAnimationOptions::Activate,
                       KQCellElementView::SettleOnce([container, mark] { container->Reorder(-1); }));
}

void ObstacleViewExtension::DoHarvestExit(int id) {
  const ElementContainerPtr container = Accessor->GetElementView(id);
  auto* view = KQCellElementView::Of(container);
  if (!view) return;
  auto* stage = Parent->GetAccessor() ? Parent->GetAccessor()->GetActiveModule<GatherStageView>() : nullptr;
  // Without a gather stage there is no exit position to walk to, so the item is just deleted.
  if (!stage) return Accessor->DeleteItem(id, true);
  container->Reorder(KQCellElementView::OnBoardAnimationOrder);
  // Takes the container off the board and then parts it from its view, so that the view can walk
  // on alone while the cell no longer holds the collector.
  Accessor->RemoveElement(container);
  container->RemoveView();
  Vec3 exit = view->GetTransform().Position();
  // Only X is replaced, so the collector leaves at the height it stood at.
  exit.X = stage->StageExtension->PositionExtension->GetCompletedOffscreenCustomerPosition().X;
  view->QueueAnimation(ElementAnimationOptions::Exit);
  // The handle lets the callback notice if the view was already destroyed before the walk ended.
  stage->RunCoroutine(stage->MoveAndDestroyItemAnimation(&view->GetTransform(), exit, 1, 0,
                                                         [view = Handle<KQCellElementView>(view)] {
                                                           if (view) view->Destroy();
                                                         }));
}

void ObstacleViewExtension::DoColorTransformElement(const GlowingTransformElement& package,
                                                    const WatcherPtr& watcher, const Mark& mark) {
  Board().DoTransformElement(package);
  const auto container =
      package.NewElement ? Accessor->GetElementView(package.NewElement->UniqueId()) : nullptr;
  auto* view = KQCellElementView::Of(container);
  if (!view) return;
  const WatcherPtr parent = watcher->GetParent();
  // The parent's package tells what caused the change: an element made by a random line clear pop
  // gets FormVariant in place of Glow.
  const bool isByPop = parent && parent->PackageAs<RandomLineClearPopEffectPackage>();
  view->QueueAnimation(isByPop ? ElementAnimationOptions::FormVariant : ElementAnimationOptions::Glow);
  Accessor->Delay(mark, 0.667f);
}

void ObstacleViewExtension::TryToMoveElement(int id, std::optional<CellPosition> origin,
                                             const WatcherPtr& watcher, const Mark& mark) {
  const ElementContainerPtr container = Accessor->GetElementView(id);
  const CellContainerPtr from = Accessor->GetCellView(origin);
  CellElementView* view = container ? container->GetView() : nullptr;
  if (!view || !from || !container->GetCell()) return;
  const CellContainer& to = *container->GetCell();
  // The element is already on its target cell, so its view is set back to the origin and then
  // slides to the target in 0.5 seconds.
  view->GetTransform().SetPosition(from->CellOffset);
  container->Reorder(KQCellElementView::OnBoardAnimationOrder);
  // Here the mark is called explicitly, once the piece has arrived and its order is restored.
  const auto arrive = [container, mark] {
    container->Reorder(-1);
    mark();
  };
  Accessor->MoveItem(view->GetTransform(), to.CellOffset, 0.5f, arrive, 0);

  auto input = std::make_shared<VFXInput>();
  input->StartingPoint = from->CellOffset;
  input->StartingPosition = from->GetBoardPosition();
  input->EndingPoint = to.CellOffset;
  input->EndingPosition = to.GetBoardPosition();
  input->OptionalElement = container->LastElement;
  VFXContent::PlayVfx(VFXConstants::VFX_DispenserTravel, input, *Accessor, watcher);
}

void ObstacleViewExtension::LockLayers(const LayerLockUpdate& package) {
  const ElementContainerPtr container = Accessor->GetElementView(package.OldElementId);
  const CellElementPtr element = package.NewElement ? Accessor->MakeElement(*package.NewElement) : nullptr;
  if (!container || !element) return;
  // Has to come before the flag is set, as LayeredViewExtension::ApplyAttributes ignores new
  // layers while it's locked.
  container->Refresh(element);
  auto* layers = container->GetView() ? container->GetView()->GetExtension<LayeredViewExtension>() : nullptr;
  if (layers) layers->AreLayersLocked = package.IsLocked;
}
