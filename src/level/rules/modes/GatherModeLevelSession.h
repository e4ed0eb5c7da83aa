#pragma once

#include "level/engine/session/GoalCheckMechanic.h"
#include "level/rules/modes/FulfillOrdersLevelSession.h"

/// The first customer wants all targets of the level, including future ones. The others are ordinary
/// customers.
class GatherModeLevelSession : public FulfillOrdersLevelSession {
 public:
  using FulfillOrdersLevelSession::FulfillOrdersLevelSession;
  static const char* GetGatherCharacterName() { return "Gather Customer"; }

  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  void SetupStage() override;
};

/// The goal is met when no target is left on the board. Not used by any mode.
class GatherModeGoalCheckMechanic : public GoalCheckMechanic {
 public:
  KIND(GatherModeGoalCheckMechanic, GoalCheckMechanic)
  bool CheckGoals() override;
};
