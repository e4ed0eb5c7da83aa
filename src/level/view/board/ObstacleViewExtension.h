#pragma once

#include "level/view/board/BoardView.h"

/// Shows elements that become others, lose a layer or appear. Last of the board's extensions, for what no
/// other one takes.
class ObstacleViewExtension : public BoardViewExtension {
 public:
  bool IsAppropriateUpdaterForPackage(const BaseUpdatePackage& package) const override;
  void DoUpdate(const WatcherPtr& watcher) override;
  /// How long others wait after the element was removed; in seconds.
  static float GetCompletionDelayForItemRemoval(const CellElement* element);

 private:
  void DoColorTransformElement(const WatcherPtr& watcher);
  static constexpr float _basicDelay = 0.25f;
};
