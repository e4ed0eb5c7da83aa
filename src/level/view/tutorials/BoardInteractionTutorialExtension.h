#pragma once

#include "guidance/tutorials/TutorialExtension.h"

/// Shows cells of the board, and waits for a move with those that may be touched.
class BoardInteractionTutorialExtension
    : public CopiedByValue<BoardInteractionTutorialExtension, TutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "BoardInteractionTutorialExtension";
  using Positions = ITutorialLevelInteraction::Positions;

  /// Two beside each other are a swap.
  Positions TouchableBoardLocations;
  Positions ShowcaseBoardLocations;
  std::vector<int32_t> DisabledTouchDirections;
  /// Shows every cell with an element of these sets.
  std::vector<std::string> ShowcaseDynamicPresets;

  BoardInteractionTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Board Interactions"; }
  void Describe(Fields& fields) override;
  void Cleanup(bool isAnimated) override;
  bool IsWaitingForPlayerMove() const { return _isWaitingForPlayerMove; }
  /// Runs with the move that the extension waits for.
  void AddDoneWaitingForPlayerMoveAction(Action action);

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;

 private:
  /// False when a cell isn't there.
  bool Showcase(ITutorialLevelInteraction& level, TutorialOverlayController& overlay) const;
  void WaitForMove(ITutorialLevelInteraction& level, Action done);
  /// Another thread has found that the swap can't be made.
  std::function<void()> MakeInvalidationAction();
  AnimatedTutorialPointer::State GetPointerState() const;
  /// The player may touch everything again.
  void CleanupMove();

  bool _isWaitingForPlayerMove = false;
  /// Counts the waits: what comes late belongs to an older one.
  int _wait = 0;
  std::vector<Action> _doneWaitingForPlayerMoveActions;
};
