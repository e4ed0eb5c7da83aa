#pragma once

#include "level/view/stage/StageView.h"

class KQRequiredLevelDataProfile;

/// Base of this game's stages. Notifies the characters when few moves are left, the goals are met or the game
/// ends.
class KQStageView : public StageView {
 public:
  static constexpr int LowMovesAmount = 5;

  KQStageView();
  void Describe(Fields& fields) override;

  virtual void IsUnderOrEqualToLowMoves(int moves) {}
  virtual void DoGoalSuccess() { GoalsHaveSucceded = true; }
  /// Called shortly after the last move, unless the player has already answered the offer.
  virtual void AnimateLimitReached() {}
  /// Called when the player gives up.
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
