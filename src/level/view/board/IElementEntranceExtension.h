#pragma once

#include "level/view/playback/BaseUpdatePackageWatcher.h"

/// For element view extensions: the element has its own entrance animation at the start of the level.
class IElementEntranceExtension {
 public:
  virtual ~IElementEntranceExtension() = default;
  /// Called once the board is complete. Without willEnter the element is visible at once.
  virtual void PrepareForEntranceAnimation(const WatcherPtr& watcher, bool willEnter) = 0;
  /// Requires its own mark of the watcher.
  virtual void DoEntranceAnimation(const WatcherPtr& watcher) = 0;
};
