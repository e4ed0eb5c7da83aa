/*
 * Turns update packages of the session into calls of virtual hooks that derived stages fill in.
 * Reaching the limit starts a delayed hook, and the player's answer to the continue offer stops
 * that delay before it chooses between the continue and the loss animation.
 */
#include "level/view/stage/KQStageView.h"

#include "level/engine/session/GoalCheckMechanic.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/input/PlayerInputBeginMechanic.h"

void KQStageView::Describe(Fields& fields) {
  fields("DelayBeforeCharactersSwitchToOutOfMovesAnimation",
         DelayBeforeCharactersSwitchToOutOfMovesAnimation);
}

KQStageView::KQStageView() {
  Packages.On<PlayerInputBeginUpdate>([this](const auto& turn) {
    // With LowMovesAmount at 5, a turn that begins with 5 moves calls the hook and one with 6 does
    // not.
    if (turn.NumberOfMovesLeft <= LowMovesAmount) IsUnderOrEqualToLowMoves(turn.NumberOfMovesLeft);
  });
  Packages.On<ContinueGameUpdate>([this](const auto& answer) {
    _limitReached.Stop();
    if (answer.ContinueEvent && answer.ContinueEvent->DidInsertCoinForContinue) {
      AnimateCharacterContinue();
    } else {
      AnimateCharactersLoss();
    }
  });
  Packages.On<GoalSuccessUpdate>([this](const auto&) { DoGoalSuccess(); });
  Packages.On<LimitReachedUpdate>([this](const auto&) {
    _limitReached = Component::Delay([this] { AnimateLimitReached(); },
                                     DelayBeforeCharactersSwitchToOutOfMovesAnimation * SpeedMultiplier());
  });
}
