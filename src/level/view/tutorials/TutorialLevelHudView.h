#pragma once

#include "guidance/tutorials/TutorialTriggerExecutionData.h"
#include "level/view/playback/ModuleView.h"

class AnimatedDimmer;
class HudView;
class KQBoardView;
class MidGameBoostersHudView;
class MidGameBoosterView;
class MoveUpdate;

/// Lets tutorials control the running level: blocks the board, allows touches of single cells and reports
/// moves. Also triggers tutorials during a level.
class TutorialLevelHudView : public ModuleView, public ITutorialLevelInteraction {
 public:
  using Action = ITutorialLevelInteraction::Action;
  static constexpr const char* ClassName = "TutorialLevelHudView";

  TutorialLevelHudView();
  /// Data for the trigger conditions of tutorials. The number of moves isn't set.
  LevelConditionalTriggerDeterminationData GetLevelFacts() const;

  bool DoesViewRespondToPackage(const BaseUpdatePackage& package) const override;
  bool DoUpdateOnView(const WatcherPtr& watcher) override;

  void SetUpForMidGameBoosterTutorial() override;
  bool DoesAllowBoosterMoves() const override;
  MidGameBoosterView* GetBoosterView(const std::string& id) const override;
  void DisplayShowcaseOnBooster(const std::string& id, float sizeFactor) override;
  void DisplayShowcaseOnAllBoosters() override;
  std::shared_ptr<CellContainer> GetCellContainer(PositionProfile position) const override;
  void WaitForMove(Action action) override { _onMove = std::move(action); }
  void SetAllBoardPositionsToAllowInteraction(bool isAllowed) override;
  bool AllowBoardPositionsToBeSelectable(const Positions& positions) override;
  void DisableHints(bool isDisabled) override;
  Positions GetPositionsForElementSets(const std::vector<std::string>& keys) const override;
  float GetBoardCellSizeMultiplier() const override;
  ILevelSessionAccessor* GetLevelSessionAccessor() const override;
  void Attach() override;
  void WaitOnUpdatePackageType(const std::string& className, Action action) override;
  void DoneForTutorial() override;
  void ReadyForTutorial() override;
  void CleanUpTutorial() override;

 private:
  bool IsAwaited(const BaseUpdatePackage& package) const;
  void OnMove() { Run(_onMove); }
  void OnMovesUpdate(const MoveUpdate& moves);
  /// Clears the action before running it, because it may set the next one.
  static void Run(Action& action);
  MidGameBoostersHudView* GetBoosters() const;
  static AnimatedDimmer* GetVignette();

  Handle<KQBoardView> _boardView;
  Handle<HudView> _hudView;
  Action _onMove;
  std::string _lookForType;
  Action _onFindType;
  bool _hasSeenReminderThisLevel = false;
};
