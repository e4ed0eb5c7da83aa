#pragma once

#include <string>

#include "engine/resources/ObjectTemplate.h"
#include "framework/core/Log.h"
#include "level/view/playback/LevelViewController.h"

class BoardFactory;
class GameSummaryUpdate;
class HudView;
class KQBoardView;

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
  virtual KQBoardView* GetActiveBoard() const;
  virtual HudView* GetActiveHud() const;

  void SetFactory(std::shared_ptr<BoardFactory> factory) { Factory = std::move(factory); }
  /// A new board view from the template, ready to be added as the first view.
  KQBoardView* GenerateBoardView();

  std::shared_ptr<ObjectTemplate> PrefabBoardView;
  /// Set by the scene once the play's result is in the player's progress.
  bool HaveResultsBeenRecorded = false;
  std::shared_ptr<BoardFactory> Factory;
  /// Just before the result opens: celebrations end.
  Signal<> ResultIsOpening;
  /// Opens the popups of a win or a loss; set by the scene.
  std::function<void(const GameSummaryUpdate& summary, ILevelSessionAccessor& session)> DisplayResult;

 private:
  void WatchForStalls();

  bool _hasReleasedInput = false;
  bool _hasSeenSequences = false;
  bool _waitingOnStuck = false;
  int64_t _stuckTime = 0;
  std::string _stuckSequence;
  std::shared_ptr<const GameSummaryUpdate> _savedSummary;
};
