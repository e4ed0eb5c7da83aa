/*
 * Turns a finished cascade into falling pieces. A CascadeUpdatePackage is first applied to the
 * board view tick by tick, which yields one list of steps for each piece that moved or appeared.
 * Each list is then cut into straight runs, and every run becomes an animation group that waits,
 * falls and, where the piece comes to rest, settles. The falls put marks on the watcher, so it
 * stays open until they have landed. Landing times are gathered while the groups are built, and
 * the sounds are scheduled from them at the end.
 */
#include "level/view/animation/CascadeViewExtension.h"

#include "context/DeviceInfo.h"
#include "framework/core/Log.h"
#include "level/engine/board/SquareLayout.h"
#include "level/match3/cascade/CascadeStep.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/vfx/VFXWind.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/skeletons/SpineAlphaAnimation.h"

namespace {

const Logger logger("CascadeViewExtension");
constexpr float SettleTime = 0.233f;

// Puts the pause on one part of the piece, so that the animations queued for that part start
// later.
std::shared_ptr<WaitAnimation> Wait(float duration, const char* key) {
  auto wait = std::make_shared<WaitAnimation>(duration);
  wait->ToBeAnimatedKey = key;
  return wait;
}

// Diagonals and the value -1 are not straight.
bool IsStraight(int direction) {
  return direction == SquareDirection::Left || direction == SquareDirection::Bottom ||
         direction == SquareDirection::Right || direction == SquareDirection::Top;
}

// A piece is animated in two parts: the container carries its position, and the renderer inside it
// carries scale and alpha.
constexpr const char* BodyPart = ElementAnimatorViewExtension::ElementContainerTransform;
constexpr const char* RendererPart = ElementAnimatorViewExtension::ElementRendererTransform;

}  // namespace

CascadeViewExtension::CascadeViewExtension() {
  Packages.On<CascadeUpdatePackage>(
      [this](const auto& cascade, const WatcherPtr& watcher) { DoCascadeSteps(cascade, watcher); });
}

// The speed multiplier is worked into the duration here, so code that uses it must not scale
// again. DoCascadeSteps keeps the first result, so CustomSpeed and CustomCurve have to be set
// before the first cascade. A CustomSpeed of 0 counts as set.
CascadeViewExtension::CascadeAnimationControls CascadeViewExtension::CreateControls() const {
  return {(CustomSpeed >= 0 ? CustomSpeed : 0.06f) * Accessor->ActiveSpeedMultiplier(),
          CustomCurve.IsEmpty() ? Curve::Linear(0, 0, 1, 1) : CustomCurve};
}

void CascadeViewExtension::DoCascadeSteps(const CascadeUpdatePackage& cascade, const WatcherPtr& watcher) {
  if (!_controls) _controls = CreateControls();
  const auto stepsByContainer = DoAllStepsInPackage(cascade);
  for (const auto& [container, steps] : stepsByContainer) {
    QueueCascadeAnimationsFromStepsForView(container, steps, watcher);
  }
  // These times already include the speed multiplier, which `Delay` would apply again.
  for (const auto& [tick, time] : _alreadyQueuedIndexes) {
    Accessor->DoCoroutine(RunAfter(time, [] { BaseAudioManager::PlayAudio("sfx_cascade_settle"); }));
  }
  // The keys are ticks counted from the start of one cascade, so times left over would be mixed
  // with those of the next one.
  _alreadyQueuedIndexes.Clear();
}

OrderedMap<ElementContainerPtr, CascadeViewExtension::Steps> CascadeViewExtension::DoAllStepsInPackage(
    const CascadeUpdatePackage& cascade) {
  OrderedMap<ElementContainerPtr, Steps> result;
  for (size_t tick = 0; tick < cascade.Instructions.size(); ++tick) {
    for (auto& [container, step] : DoStepsForTick(cascade.Instructions[tick])) {
      Steps& steps = result[container];
      // Fills the ticks in which the piece rested with null, so that the index in the list equals
      // the tick. A piece that moves in ticks 0 and 3 gets step, null, null, step. Nothing is cut
      // off, because a piece gets at most one entry per tick.
      steps.resize(tick);
      steps.push_back(step);
    }
  }
  return result;
}

OrderedMap<ElementContainerPtr, CascadeViewExtension::StepPtr> CascadeViewExtension::DoStepsForTick(
    const std::vector<std::shared_ptr<CascadeStep>>& tick) {
  OrderedMap<ElementContainerPtr, StepPtr> moved;
  for (const std::shared_ptr<CascadeStep>& step : tick) {
    const CellContainerPtr cell = Accessor->GetCellView(step->ToPosition);
    if (const auto* move = As<MoveStep>(step.get())) {
      const ElementContainerPtr container = Accessor->GetElementView(move->ElementToMoveId);
      if (!container) {
        logger.Warn("DoStepsForTick - Missing Element");
        continue;
      }
      // The piece leaves its old cell before it enters the new one. Later ticks rely on this,
      // since they find the piece by its id in the data that this tick leaves behind.
      Accessor->RemoveElement(container);
      Accessor->AddElementToCell(container, cell, true);
      moved.Set(container, step);
    } else if (const auto* generation = As<GenerationStep>(step.get()); generation && generation->Element) {
      // The new piece may still have no view here; QueueCascadeAnimationsFromStepsForView creates
      // one when the fall begins.
      if (const auto container = Accessor->CreateElementContainer(*generation->Element, cell)) {
        moved.Set(container, step);
      }
    }
  }
  return moved;
}

// Splits the path into groups. Nulls before the first step only delay the start, while later nulls
// become waiting groups. For example, null, down, down, left gives a start delay of one tick, a
// fall of two cells and a fall of one cell.
void CascadeViewExtension::QueueCascadeAnimationsFromStepsForView(const ElementContainerPtr& container,
                                                                  const Steps& steps,
                                                                  const WatcherPtr& watcher) {
  const float tick = _controls->SingleCellMovementDuration;
  float startDelay = 0, flowDelay = 0;
  AnimationGroups groups;
  for (size_t i = 0; i < steps.size();) {
    if (!steps[i]) {
      ++i;
      if (groups.empty()) {
        startDelay += tick;
      } else {
        auto rest = std::make_shared<TransformVectorAnimationGroup>();
        rest->AddAnimation(Wait(tick, BodyPart));
        groups.push_back(std::move(rest));
      }
      continue;
    }
    const CascadeStep& from = *steps[i];
    size_t end = i + 1;
    // A null or a change of direction ends the run. A generation step can open a run but not
    // continue one.
    while (end < steps.size() && As<MoveStep>(steps[end].get()) &&
           steps[end]->MovementDirection == from.MovementDirection) {
      ++end;
    }
    // Only the first group waits for the flow number. The groups after it are already shifted by
    // that wait.
    const int flowNumber = groups.empty() ? from.OptionalCascadeFlowNumber : 0;
    if (groups.empty()) flowDelay = tick * static_cast<float>(flowNumber);
    // A piece that merely turns a corner goes on without settling.
    const bool shouldBounce = end == steps.size() || !steps[end];
    groups.push_back(MakeBouncyCascade(container, from, *steps[end - 1], static_cast<int>(end - i),
                                       flowNumber, shouldBounce, watcher));
    i = end;
  }

  const int landing = static_cast<int>(steps.size());
  // Leading rests are part of the list's length, so startDelay must not be added again. With 0.06
  // seconds per cell, three entries and flow number 2, the piece lands after 0.12 + 0.18 = 0.30
  // seconds.
  const float landingTime = flowDelay + tick * static_cast<float>(landing);
  float& earliest = _alreadyQueuedIndexes[landing];
  // Zero marks an entry that was just created. Of several pieces landing in the same tick, the
  // earliest sets the time of the sound.
  if (earliest == 0 || landingTime < earliest) earliest = landingTime;

  // Holds copies of the container and the groups, because it may run long after this method has
  // returned.
  const auto begin = [this, container, groups] {
    if (!container->GetView()) {
      if (CellElementView* view = Accessor->CreateElementViewInContainer(container)) {
        Transform* display =
            view->ActiveDisplayAdapter ? view->ActiveDisplayAdapter->GetTransform() : nullptr;
        // Keeps a new piece invisible while it waits for its flow number. The scale animation from
        // MakeBouncyCascade brings it to full size.
        if (display) display->SetLocalScale(0);
      }
    }
    Animator->AddAnimations(groups, container);
  };
  // Without a delay the animations start at once, because RunAfter would lose a frame.
  if (startDelay > 0) {
    Accessor->DoCoroutine(RunAfter(startDelay, begin));
  } else {
    begin();
  }
}

AnimationGroupPtr CascadeViewExtension::MakeBouncyCascade(const ElementContainerPtr& container,
                                                          const CascadeStep& fromMove,
                                                          const CascadeStep& toMove, int numOfSteps,
                                                          int flowNumber, bool shouldBounce,
                                                          const WatcherPtr& watcher) {
  const float tick = _controls->SingleCellMovementDuration;
  const int direction = fromMove.MovementDirection;
  const Vec3 from = Accessor->ConvertImaginaryCellPositionToWorldPosition(fromMove.FromPosition);
  const CellContainerPtr cell = Accessor->GetCellView(toMove.ToPosition);
  // Without a target cell the piece stays in place for the same time, and its mark is still given.
  const Vec3 to = cell ? cell->CellOffset : from;

  auto group = std::make_shared<TransformVectorAnimationGroup>();
  group->AddAnimation(Wait(static_cast<float>(flowNumber) * tick, BodyPart));
  // One animation covers the whole run, so the easing spans the entire fall and does not restart
  // at each cell.
  auto fall = std::make_shared<PositionAnimation>(
      from, to, static_cast<float>(numOfSteps) * tick, false, BodyPart,
      IsStraight(direction) ? _controls->CascadeAnimationCurve : Curve::Linear(0, 0, 1, 1));
  fall->Start = [container, direction] {
    container->Reorder(KQCellElementView::OnBoardAnimationOrder);
    if (auto* view = KQCellElementView::Of(container); view && direction != -1) view->Move(true, direction);
  };
  // Each run requires its own mark. After a landing it is given 0.1 seconds later, before the
  // settle time of 0.233 is over, so the game need not wait for the whole bounce.
  watcher->RequireMarks(1);
  fall->Completion = [accessor = Accessor, mark = watcher->MakeMark(), delay = shouldBounce ? 0.1f : 0] {
    accessor->Delay(mark, delay);
  };
  group->AddAnimation(fall);
  if (shouldBounce) {
    auto settle = Wait(SettleTime, BodyPart);
    settle->Start = [container] {
      // Ends the raised order set at the start of the fall. Runs that lead straight into another
      // one keep it.
      container->Reorder(-1);
      if (auto* view = KQCellElementView::Of(container)) view->Move(false, -1);
    };
    group->AddAnimation(settle);
  }

  // Matches the wait of the container, so that a new piece appears just as its fall begins.
  group->AddAnimation(Wait(static_cast<float>(flowNumber) * tick, RendererPart));
  if (As<GenerationStep>(&fromMove)) {
    const float size = DeviceInfo::GetAspectRatioMultiplier();
    auto appear = std::make_shared<ScaleAnimation>(Vec3{}, Vec3{size, size, size}, 0.0f, RendererPart);
    // The skeleton is left empty because the view may not exist yet. The start of the scale
    // animation fills it in, just before the fade needs it.
    auto fadeIn = std::make_shared<SpineAlphaAnimation>(std::weak_ptr<SpineDisplayAdapter>(), 0.0f, 1.0f,
                                                        0.06f, RendererPart);
    appear->Start = [container, accessor = Accessor, from, to, fade = std::weak_ptr(fadeIn)] {
      VFXWind::AttemptWind(*accessor, from, to);
      auto* view = KQCellElementView::Of(container);
      const auto waiting = fade.lock();
      // Views without a skeleton skip the fade and simply appear at full size.
      if (!view || !waiting || !view->IsUsingASkeletonAsset()) return;
      view->SetAlpha(0);
      waiting->Skel = view->SpineAdapter;
    };
    group->AddAnimation(appear);
    group->AddAnimation(fadeIn);
  }
  return group;
}
