#pragma once

#include <string>

#include "engine/resources/ObjectTemplate.h"
#include "framework/core/Signal.h"
#include "level/view/playback/LevelViewController.h"

class BoardFactory;
class BoardView;
class GameSummaryUpdate;

/// This game's view controller: unblocks the session when all packages have been shown, ends a completed
/// session, and opens the result.
class KQViewController : public LevelViewController {
 public:
  static constexpr const char* ClassName = "KQViewController";
  void Describe(Fields& fields) override;

  void DoUpdate(const WatcherPtr& watcher) override;
  void DoUpdateCycle() override;
  void AttemptToEndInputBlocking(ILevelSessionAccessor& callbacks) override;
  bool AttemptToCloseSession(ILevelSessionAccessor& callbacks) override;
  bool CloseDisplay(ILevelSessionAccessor& callbacks) override;

  void SetFactory(std::shared_ptr<BoardFactory> factory) { Factory = std::move(factory); }
  /// Creates the board view from its template, to be added as the first view. Null if the template has none.
  BoardView* GenerateBoardView();

  std::shared_ptr<ObjectTemplate> PrefabBoardView;
  /// Set by the scene after the result was saved in the player's progress.
  bool HaveResultsBeenRecorded = false;
  std::shared_ptr<BoardFactory> Factory;
  /// Sent just before the result opens. Views end their celebrations.
  Signal<> ResultIsOpening;
  /// Opens the popup for a won or lost level. Set by the scene.
  std::function<void(const GameSummaryUpdate& summary, ILevelSessionAccessor& session)> DisplayResult;

 protected:
  void OnDestroy() override;

 private:
  void AccelerateCelebration();
  void EndCelebration();
  void WatchForStalls();

  /// Start of the win celebration, in unscaled time. Empty while the level isn't won.
  std::optional<double> _celebrationStart;
  /// The session was unblocked and hasn't sent a package since.
  bool _hasReleasedInput = false;
  bool _hasSeenSequences = false;
  bool _waitingOnStuck = false;
  int64_t _stuckTime = 0;
  std::string _stuckSequence;
  std::shared_ptr<const GameSummaryUpdate> _savedSummary;
};
