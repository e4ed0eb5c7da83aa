#pragma once

#include "engine/core/Handle.h"
#include "level/view/playback/BaseUpdatePackageWatcher.h"

class HudView;
class LevelTutorialTriggerExecutionData;

/// Plays the start of a level: the objective's banner, moves added by boosters, and the tutorial.
class GameStartView {
 public:
  explicit GameStartView(HudView& hud) : _hudView(&hud) {}
  /// Calls `mark` when the tutorial starts or, without a tutorial, after the banner. If the HUD is removed
  /// before that, `mark` is destroyed, which also counts as a call.
  void DoGameStart(const WatcherPtr& watcher, std::function<void()> mark) const;

 private:
  /// Shows the moves added by boosters. Returns whether there are any.
  bool ShowPreBoosters(const BaseUpdatePackageWatcher& watcher) const;
  /// The request's tutorial id may be empty. Returns null in replays.
  std::shared_ptr<LevelTutorialTriggerExecutionData> FindTutorial(
      const BaseUpdatePackageWatcher& watcher) const;
  Handle<HudView> _hudView;
};
