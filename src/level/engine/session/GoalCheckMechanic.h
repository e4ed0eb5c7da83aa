#pragma once

#include <functional>

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

class GoalSuccessUpdate : public UpdatePackage {
 public:
  KIND(GoalSuccessUpdate, UpdatePackage)
};

/// Marks the level as won when no communicator has an open goal.
class GoalCheckMechanic : public LevelMechanic {
 public:
  KIND(GoalCheckMechanic, LevelMechanic)
  GoalCheckMechanic();
  bool Act() override;
  virtual bool CheckGoals();

  bool DoesSendGoalSuccessUpdate = true;
  /// Lets `Act` always return false, so that the check doesn't keep its loop running.
  bool OverrideActionCheckAsAlwaysFalse = false;
  std::function<void(bool isGoalMet)> RespondToGoalResultAction;
};

/// Runs after the game: a player who completed all goals gets at least one star. Then ends the post-game
/// clean-up.
class AutomaticOneStarAwardMechanic : public LevelMechanic {
 public:
  KIND(AutomaticOneStarAwardMechanic, LevelMechanic)
  AutomaticOneStarAwardMechanic();
  bool Act() override;
};

/// Runs after the game. If the level wasn't won, ends the post-game clean-up at once.
class PostGameGoalCheckMechanic : public LevelMechanic {
 public:
  KIND(PostGameGoalCheckMechanic, LevelMechanic)
  PostGameGoalCheckMechanic();
  bool Act() override;
};
