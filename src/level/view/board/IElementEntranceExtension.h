#pragma once

#include "level/view/playback/BaseUpdatePackageWatcher.h"

/// Implemented by element view extensions with their own entrance animation at the start of the level.
class IElementEntranceExtension {
 public:
  virtual ~IElementEntranceExtension() = default;
  /// Called when the board is complete. If willEnter is set, DoEntranceAnimation follows; otherwise the
  /// element must be visible at once.
  virtual void PrepareForEntranceAnimation(const WatcherPtr& watcher, bool willEnter) = 0;
  /// Plays the animation. Implementations make the watcher wait for its end with `RequireMarks` and
  /// `MakeMark`.
  virtual void DoEntranceAnimation(const WatcherPtr& watcher) = 0;
};
