#pragma once

#include "level/rules/session/KQGeneralLevelSession.h"

/// Won when a truck reaches a house. Not available in level files yet.
class TruckinLevelSession : public KQGeneralLevelSession {
 public:
  using KQGeneralLevelSession::KQGeneralLevelSession;
  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;

 protected:
  std::shared_ptr<GoalCheckMechanic> GetGoalCompletedCheckMechanic() override;
};
