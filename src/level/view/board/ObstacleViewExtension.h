#pragma once

#include "level/view/board/BoardView.h"

class ActivateCellElementUpdate;
class ConveyorMoveUpdatePackage;
class GlowingTransformElement;
class LayerLockUpdate;
class MatchThreeBoardView;

/// Shows what obstacles do, and elements that become others, lose a layer or appear. Last of the board's
/// extensions, for what no other one takes.
class ObstacleViewExtension : public BoardViewExtension {
 public:
  ObstacleViewExtension();
  /// How long others wait after the element was removed; in seconds.
  static float GetCompletionDelayForItemRemoval(const CellElement* element);

 private:
  using Mark = PackageHandlers::Mark;
  void Activate(const ActivateCellElementUpdate& package, const WatcherPtr& watcher, const Mark& mark);
  void DoConveyor(const ConveyorMoveUpdatePackage& package, const WatcherPtr& watcher);
  /// Out over one end of the belt, and in again over the other.
  AnimationGroupPtr MakeAdvancedAnimationForOffScreenConveyorMovement(
      float duration, const ElementContainerPtr& container, const CellContainer& from,
      const CellContainer& to, int exitDirection, int enterDirection) const;
  void DoGathererCollection(int gathererId, const Mark& mark);
  /// Nobody needs it any more: it walks off to where served customers go.
  void DoHarvestExit(int id);
  void DoColorTransformElement(const GlowingTransformElement& package, const WatcherPtr& watcher,
                               const Mark& mark);
  void TryToMoveElement(int id, std::optional<CellPosition> origin, const WatcherPtr& watcher,
                        const Mark& mark);
  void LockLayers(const LayerLockUpdate& package);
  MatchThreeBoardView& Board() const;

  static constexpr float _basicDelay = 0.25f;
};
