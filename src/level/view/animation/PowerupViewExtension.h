#pragma once

#include "level/view/board/BoardView.h"

class KQCellElementView;
class MatchFormElementUpdatePackage;
class PowerLaunchPackage;
class Powerup;

/// Powerups form out of matched pieces, join into combos and go off. What their effects look like on the
/// board is not shown yet.
class PowerupViewExtension : public BoardViewExtension {
 public:
  using Containers = std::vector<ElementContainerPtr>;
  using LaunchPtr = std::shared_ptr<const PowerLaunchPackage>;

  bool IsAppropriateUpdaterForPackage(const BaseUpdatePackage& package) const override;
  void DoUpdate(const WatcherPtr& watcher) override;

 private:
  void DoPowerupFormation(const MatchFormElementUpdatePackage& package, const WatcherPtr& watcher);
  /// Each owes the watcher a mark on its arrival.
  void DoPullElementsIntoLocationAnimation(const Containers& elements, const CellContainerPtr& target,
                                           const WatcherPtr& watcher, bool shouldCleanUpElements,
                                           std::function<void()> onCompletion);
  AnimationGroupPtr MakePullElementAnimationGroup(const CellContainerPtr& current,
                                                  const CellContainerPtr& target,
                                                  bool isAtCriticalPoint) const;
  void DoLaunch(const WatcherPtr& watcher);
  void StartComboForm(const Powerup& primary, const Powerup& secondary, const LaunchPtr& package,
                      const WatcherPtr& watcher);
  static bool IsSecondaryInCharge(const CellElement& primary, const CellElement& secondary);
  void GoOff(const CellElementPtr& primary, const CellElementPtr& secondary, const LaunchPtr& package,
             const WatcherPtr& watcher, ElementContainerPtr primaryContainer,
             ElementContainerPtr secondaryContainer);
  void AnimatePowerup(const ElementContainerPtr& container, bool useNormalActivate, bool isSilent);
  void AnimateReformingActivation(const ElementContainerPtr& container, bool useNormalActivate);
};
