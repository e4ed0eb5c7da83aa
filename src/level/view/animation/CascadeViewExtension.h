#pragma once

#include "engine/animation/Curve.h"
#include "level/view/board/BoardView.h"

class CascadeStep;
class CascadeUpdatePackage;

/// Shows pieces falling. The board view's data is first updated to the end of the cascade; then every piece
/// replays its own path.
class CascadeViewExtension : public BoardViewExtension {
 public:
  using StepPtr = std::shared_ptr<const CascadeStep>;
  /// Has an entry per tick, up to the piece's last step. Entries are null while the piece rests.
  using Steps = std::vector<StepPtr>;
  struct CascadeAnimationControls {
    float SingleCellMovementDuration = 0;
    Curve CascadeAnimationCurve;
  };

  CascadeViewExtension();

  /// Easing of straight falls; linear if not set.
  Curve CustomCurve;
  /// Seconds per cell. A negative value selects the default, 0.06.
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

  /// Created by the first cascade and kept for the whole level.
  std::optional<CascadeAnimationControls> _controls;
  /// Time of the landing sound, by landing tick. Pieces that land in the same tick share one sound.
  OrderedMap<int, float> _alreadyQueuedIndexes;
};
