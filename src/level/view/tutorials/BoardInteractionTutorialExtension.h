#pragma once

#include "guidance/tutorials/TutorialExtension.h"

/// Highlights cells of the board and waits for a move with the touchable ones.
class BoardInteractionTutorialExtension
    : public CopiedByValue<BoardInteractionTutorialExtension, TutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "BoardInteractionTutorialExtension";
  using Positions = ITutorialLevelInteraction::Positions;

  /// Two adjacent cells mean a swap.
  Positions TouchableBoardLocations;
  Positions ShowcaseBoardLocations;
  std::vector<int32_t> DisabledTouchDirections;
  /// Keys of element presets; all cells with matching elements are highlighted.
  std::vector<std::string> ShowcaseDynamicPresets;

  BoardInteractionTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Board Interactions"; }
  void Describe(Fields& fields) override;
  void Cleanup(bool isAnimated) override;
  bool IsWaitingForPlayerMove() const { return _isWaitingForPlayerMove; }
  /// Runs the action after the player's move, or when the required move turns out to be impossible.
  void AddDoneWaitingForPlayerMoveAction(Action action);

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;

 private:
  /// Returns false if a cell doesn't exist.
  bool Showcase(ITutorialLevelInteraction& level, TutorialOverlayController& overlay) const;
  void WaitForMove(ITutorialLevelInteraction& level, Action done);
  /// The returned function may be called on another thread, when the swap turns out to be impossible.
  std::function<void()> MakeInvalidationAction();
  AnimatedTutorialPointer::State GetPointerState() const;
  /// Ends the wait: allows all touches again and runs the added actions.
  void CleanupMove();

  bool _isWaitingForPlayerMove = false;
  /// Incremented by each wait, so that late callbacks of earlier waits are ignored.
  int _wait = 0;
  std::vector<Action> _doneWaitingForPlayerMoveActions;
};
