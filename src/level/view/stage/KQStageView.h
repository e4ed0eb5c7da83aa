#pragma once

#include "level/view/stage/StageView.h"

class KQRequiredLevelDataProfile;

/// Base of this game's stages. Calls its hooks when few or no moves are left, when the goals are met, and
/// when the player has answered the offer of more moves.
class KQStageView : public StageView {
 public:
  static constexpr int LowMovesAmount = 5;

  KQStageView();
  void Describe(Fields& fields) override;

  virtual void IsUnderOrEqualToLowMoves(int moves) {}
  virtual void DoGoalSuccess() { GoalsHaveSucceded = true; }
  /// Called shortly after the last move, unless the player has already answered the offer.
  virtual void AnimateLimitReached() {}
  /// Called when the player has run out of moves and buys no more.
  virtual void AnimateCharactersLoss() {}
  /// Called when the player has bought more moves.
  virtual void AnimateCharacterContinue() {}

  float DelayBeforeCharactersSwitchToOutOfMovesAnimation = 2.25f;
  /// Set before the view is added to its controller.
  std::shared_ptr<const KQRequiredLevelDataProfile> GlobalProfile;
  bool GoalsHaveSucceded = false;

 private:
  RunningRoutine _limitReached;
};
