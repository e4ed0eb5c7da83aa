/*
 * Decides from the communicators' goals whether a play is won, and acts on the result.
 * `GoalCheckMechanic` records a win in the `ScoreCommunicator`, which `PostGameGoalCheckMechanic`
 * asks instead of checking the goals again. `AutomaticOneStarAwardMechanic` evaluates the goals
 * afresh.
 */
#include "level/engine/session/GoalCheckMechanic.h"

#include <algorithm>

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/ScoreModule.h"

namespace {

bool AreAllGoalsComplete(const LevelCommunicationAccessor& communication) {
  // Communicators without a goal are passed over, so a level with no goals at all counts as
  // complete.
  return std::ranges::none_of(communication.GetAllCommunicators(), [](const auto& communicator) {
    return communicator->HasGoal() && !communicator->IsGoalComplete();
  });
}

}  // namespace

GoalCheckMechanic::GoalCheckMechanic() {
  AddRequiredCommunicator<ScoreCommunicator>();
}

bool GoalCheckMechanic::CheckGoals() {
  return AreAllGoalsComplete(GetCommunication());
}

bool GoalCheckMechanic::Act() {
  const bool isGoalMet = CheckGoals();
  if (isGoalMet) {
    if (DoesSendGoalSuccessUpdate) SendPackage(std::make_shared<GoalSuccessUpdate>());
    GetCommunicator<ScoreCommunicator>()->AllGoalsHaveBeenSuccessfullyCompleted();
  }
  if (RespondToGoalResultAction) RespondToGoalResultAction(isGoalMet);
  // Doesn't reflect the goals: unless overridden, the result is true even while goals are open.
  // The callback gets the actual outcome.
  return !OverrideActionCheckAsAlwaysFalse;
}

AutomaticOneStarAwardMechanic::AutomaticOneStarAwardMechanic() {
  AddRequiredCommunicator<ScoreCommunicator>();
}

bool AutomaticOneStarAwardMechanic::Act() {
  if (AreAllGoalsComplete(GetCommunication())) {
    GetCommunicator<ScoreCommunicator>()->WriteModule().AwardOneStar(*AssociatedSequence);
  }
  ForcePostGameCleanupEnded();
  return true;
}

PostGameGoalCheckMechanic::PostGameGoalCheckMechanic() {
  AddRequiredCommunicator<ScoreCommunicator>();
}

bool PostGameGoalCheckMechanic::Act() {
  if (!GetCommunicator<ScoreCommunicator>()->HaveGoalsBeenCompleted()) ForcePostGameCleanupEnded();
  return true;
}
