#include "level/view/stage/KQStageView.h"

#include "level/engine/session/GoalCheckMechanic.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/input/PlayerInputBeginMechanic.h"

void KQStageView::Describe(Fields& fields) {
  fields("DelayBeforeCharactersSwitchToOutOfMovesAnimation",
         DelayBeforeCharactersSwitchToOutOfMovesAnimation);
}

bool KQStageView::DoesViewRespondToPackage(const BaseUpdatePackage& package) const {
  return As<PlayerInputBeginUpdate>(&package) || As<ContinueGameUpdate>(&package) ||
         As<GoalSuccessUpdate>(&package) || As<LimitReachedUpdate>(&package);
}

bool KQStageView::DoUpdateOnView(const WatcherPtr& watcher) {
  if (const auto* turn = watcher->PackageAs<PlayerInputBeginUpdate>()) {
    if (turn->NumberOfMovesLeft <= LowMovesAmount) IsUnderOrEqualToLowMoves(turn->NumberOfMovesLeft);
  } else if (const auto* answer = watcher->PackageAs<ContinueGameUpdate>()) {
    if (answer->ContinueEvent && answer->ContinueEvent->DidInsertCoinForContinue) {
      AnimateCharacterContinue();
    } else {
      AnimateCharactersLoss();
    }
  } else if (watcher->PackageAs<GoalSuccessUpdate>()) {
    DoGoalSuccess();
  } else if (watcher->PackageAs<LimitReachedUpdate>()) {
    AnimateLimitReached();
  }
  watcher->MarkCompleted();
  return true;
}
