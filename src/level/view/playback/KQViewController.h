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
  /// Creates the board view from its template. Returns null if there is no template, or no BoardView in it.
  BoardView* GenerateBoardView();

  std::shared_ptr<ObjectTemplate> PrefabBoardView;
  /// Set by the scene after it has processed the end of the session.
  bool HaveResultsBeenRecorded = false;
  std::shared_ptr<BoardFactory> Factory;
  /// Sent just before the result opens, so that views can end their celebrations.
  Signal<> ResultIsOpening;
  /// Shows the level's result. Set by the scene.
  std::function<void(const GameSummaryUpdate& summary, ILevelSessionAccessor& session)> DisplayResult;

 protected:
  void OnDestroy() override;

 private:
  void AccelerateCelebration();
  void EndCelebration();
  void WatchForStalls();

  /// Start of the running win celebration, in unscaled time. Empty if there is none.
  std::optional<double> _celebrationStart;
  /// An exit message was already sent for the current input block.
  bool _hasReleasedInput = false;
  bool _hasSeenSequences = false;
  bool _waitingOnStuck = false;
  int64_t _stuckTime = 0;
  std::string _stuckSequence;
  std::shared_ptr<const GameSummaryUpdate> _savedSummary;
};
