#pragma once

#include "level/view/playback/BaseUpdatePackageWatcher.h"

/// On an element view's extension: the element has an entrance of its own when the board is first shown.
class IElementEntranceExtension {
 public:
  virtual ~IElementEntranceExtension() = default;
  /// The board stands. One that won't enter is simply there.
  virtual void PrepareForEntranceAnimation(const WatcherPtr& watcher, bool willEnter) = 0;
  /// Owes the watcher a mark that it adds itself.
  virtual void DoEntranceAnimation(const WatcherPtr& watcher) = 0;
};
