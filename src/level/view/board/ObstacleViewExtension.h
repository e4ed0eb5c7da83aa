#pragma once

#include "level/view/board/BoardView.h"

class ActivateCellElementUpdate;
class ConveyorMoveUpdatePackage;
class GlowingTransformElement;
class LayerLockUpdate;
class MatchThreeBoardView;

/// Shows the actions of obstacles, and elements that are replaced, lose a layer or appear. Must be added
/// after the extensions that handle more specific packages.
class ObstacleViewExtension : public BoardViewExtension {
 public:
  ObstacleViewExtension();
  /// Seconds for which the element's removal delays the updates that follow it.
  static float GetCompletionDelayForItemRemoval(const CellElement* element);

 private:
  using Mark = PackageHandlers::Mark;
  void Activate(const ActivateCellElementUpdate& package, const WatcherPtr& watcher, const Mark& mark);
  void DoConveyor(const ConveyorMoveUpdatePackage& package, const WatcherPtr& watcher);
  /// Moves the piece out at one end of the belt and in at the other.
  AnimationGroupPtr MakeAdvancedAnimationForOffScreenConveyorMovement(
      float duration, const ElementContainerPtr& container, const CellContainer& from,
      const CellContainer& to, int exitDirection, int enterDirection) const;
  void DoGathererCollection(int gathererId, const Mark& mark);
  /// Lets a finished collector walk off the board.
  void DoHarvestExit(int id);
  void DoColorTransformElement(const GlowingTransformElement& package, const WatcherPtr& watcher,
                               const Mark& mark);
  void TryToMoveElement(int id, std::optional<CellPosition> origin, const WatcherPtr& watcher,
                        const Mark& mark);
  void LockLayers(const LayerLockUpdate& package);
  MatchThreeBoardView& Board() const;

  static constexpr float _basicDelay = 0.25f;
};
