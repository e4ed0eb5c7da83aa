#pragma once

#include "engine/animation/Curve.h"
#include "level/view/board/BoardView.h"

class CascadeStep;
class CascadeUpdatePackage;

/// Lets the pieces fall: first the board's books are brought to the end of the cascade, then every piece
/// replays its own way, tick by tick.
class CascadeViewExtension : public BoardViewExtension {
 public:
  using StepPtr = std::shared_ptr<const CascadeStep>;
  /// One entry a tick, null where the piece rests.
  using Steps = std::vector<StepPtr>;
  struct CascadeAnimationControls {
    float SingleCellMovementDuration = 0;
    Curve CascadeAnimationCurve;
  };

  CascadeViewExtension();

  /// For straight falls. None: linear.
  Curve CustomCurve;
  /// Seconds a cell; below 0: 0.06.
  float CustomSpeed = -1;
  ElementAnimatorViewExtension* Animator = nullptr;

 private:
  void DoCascadeSteps(const CascadeUpdatePackage& cascade, const WatcherPtr& watcher);
  OrderedMap<ElementContainerPtr, Steps> DoAllStepsInPackage(const CascadeUpdatePackage& cascade);
  OrderedMap<ElementContainerPtr, StepPtr> DoStepsForTick(
      const std::vector<std::shared_ptr<CascadeStep>>& tick);
  void QueueCascadeAnimationsFromStepsForView(const ElementContainerPtr& container, const Steps& steps,
                                              const WatcherPtr& watcher);
  AnimationGroupPtr MakeBouncyCascade(const ElementContainerPtr& container, const CascadeStep& fromMove,
                                      const CascadeStep& toMove, int numOfSteps, int flowNumber,
                                      bool shouldBounce, const WatcherPtr& watcher);
  CascadeAnimationControls CreateControls() const;

  /// Made with the first cascade, for the whole level.
  std::optional<CascadeAnimationControls> _controls;
  /// One sound for all pieces that land together: the earliest time, by landing tick.
  OrderedMap<int, float> _alreadyQueuedIndexes;
};
