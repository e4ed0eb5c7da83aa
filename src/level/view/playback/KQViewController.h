#pragma once

#include <string>

#include "engine/resources/ObjectTemplate.h"
#include "framework/core/Signal.h"
#include "level/view/playback/LevelViewController.h"

class BoardFactory;
class BoardView;
class GameSummaryUpdate;

/// The game's view controller: lets the session go on when everything has been shown, ends it when it is
/// done, and then opens the result.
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
  /// From the template, and ready to be added as the first view. Null when the template has none.
  BoardView* GenerateBoardView();

  std::shared_ptr<ObjectTemplate> PrefabBoardView;
  /// Set by the scene once the play's result is in the player's progress.
  bool HaveResultsBeenRecorded = false;
  std::shared_ptr<BoardFactory> Factory;
  /// Just before the result opens. Views end their celebrations then.
  Signal<> ResultIsOpening;
  /// Opens what follows a won or lost level; set by the scene.
  std::function<void(const GameSummaryUpdate& summary, ILevelSessionAccessor& session)> DisplayResult;

 protected:
  void OnDestroy() override;

 private:
  void HurryFeast();
  void EndFeast();
  void WatchForStalls();

  /// Of the time that doesn't hurry; none while nothing is won.
  std::optional<double> _feastStart;
  /// The session was told to go on and has sent nothing since.
  bool _hasReleasedInput = false;
  bool _hasSeenSequences = false;
  bool _waitingOnStuck = false;
  int64_t _stuckTime = 0;
  std::string _stuckSequence;
  std::shared_ptr<const GameSummaryUpdate> _savedSummary;
};
