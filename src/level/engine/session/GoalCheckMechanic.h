#pragma once

#include <functional>

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

class GoalSuccessUpdate : public UpdatePackage {
 public:
  KIND(GoalSuccessUpdate, UpdatePackage)
};

/// Marks the level won once no communicator has an open goal.
class GoalCheckMechanic : public LevelMechanic {
 public:
  KIND(GoalCheckMechanic, LevelMechanic)
  GoalCheckMechanic();
  bool Act() override;
  virtual bool CheckGoals();

  bool DoesSendGoalSuccessUpdate = true;
  /// For a check inside a loop that must not keep the loop going.
  bool OverrideActionCheckAsAlwaysFalse = false;
  std::function<void(bool isGoalMet)> RespondToGoalResultAction;
};

/// After the game: whoever completed every goal gets at least one star, whatever the score.
class AutomaticOneStarAwardMechanic : public LevelMechanic {
 public:
  KIND(AutomaticOneStarAwardMechanic, LevelMechanic)
  AutomaticOneStarAwardMechanic();
  bool Act() override;
};

/// After the game: a level that was not won needs no clean-up.
class PostGameGoalCheckMechanic : public LevelMechanic {
 public:
  KIND(PostGameGoalCheckMechanic, LevelMechanic)
  PostGameGoalCheckMechanic();
  bool Act() override;
};
