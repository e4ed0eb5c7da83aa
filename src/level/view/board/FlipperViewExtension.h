#pragma once

#include "level/view/board/BoardView.h"

class FlipperObstacleUpdatePackage;
class KQCellElementView;

/// Turns plates over and takes what lies on them along.
class FlipperViewExtension : public BoardViewExtension {
 public:
  FlipperViewExtension();
  bool IsAppropriateUpdaterForPackage(const BaseUpdatePackage& package) const override {
    return _packages.Accept(package);
  }
  void DoUpdate(const WatcherPtr& watcher) override { _packages.Show(watcher); }

 private:
  using Mark = PackageHandlers::Mark;
  struct Flip;
  std::shared_ptr<Flip> Begin(const FlipperObstacleUpdatePackage& update, KQCellElementView& flipper,
                              const Mark& mark) const;
  void FlipToBack(const FlipperObstacleUpdatePackage& update, KQCellElementView& flipper, const Mark& mark);
  void FlipToFront(const FlipperObstacleUpdatePackage& update, const CellContainerPtr& cell,
                   KQCellElementView& flipper, const Mark& mark);

  PackageHandlers _packages;
};
