#pragma once

#include "level/view/stage/StageView.h"

class KQRequiredLevelDataProfile;

/// Base of the game's stages: tells their characters when the moves run low, the goals are met or the game
/// ends.
class KQStageView : public StageView {
 public:
  static constexpr int LowMovesAmount = 5;

  KQStageView();
  void Describe(Fields& fields) override;

  virtual void IsUnderOrEqualToLowMoves(int moves) {}
  virtual void DoGoalSuccess() { GoalsHaveSucceded = true; }
  /// A moment after the last move, unless the player has answered before.
  virtual void AnimateLimitReached() {}
  /// The player gave up.
  virtual void AnimateCharactersLoss() {}
  /// The player bought more moves.
  virtual void AnimateCharacterContinue() {}

  float DelayBeforeCharactersSwitchToOutOfMovesAnimation = 2.25f;
  /// Set before the view is added to its controller.
  std::shared_ptr<const KQRequiredLevelDataProfile> GlobalProfile;
  bool GoalsHaveSucceded = false;

 private:
  RunningRoutine _limitReached;
};
