#pragma once

#include "engine/core/Handle.h"
#include "level/view/playback/BaseUpdatePackageWatcher.h"

class HudView;
class LevelTutorialTriggerExecutionData;

/// Plays the start of a game: the banner with the level's objective, then the moves that boosters add and the
/// level's tutorial. The package is held until all of it was seen.
class GameStartView {
 public:
  explicit GameStartView(HudView& hud) : _hudView(&hud) {}
  /// Gives the view's one mark, also when the HUD goes in between.
  void DoGameStart(const WatcherPtr& watcher, std::function<void()> mark) const;

 private:
  /// Whether there are moves to be counted up now.
  bool ShowPreBoosters(const BaseUpdatePackageWatcher& watcher) const;
  /// Null when the level has none.
  std::shared_ptr<LevelTutorialTriggerExecutionData> FindTutorial(
      const BaseUpdatePackageWatcher& watcher) const;
  Handle<HudView> _hudView;
};
