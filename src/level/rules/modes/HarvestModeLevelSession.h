/*
 * Declares the order mode whose first customer is set up from the harvest profile.
 */
#pragma once

#include "level/rules/modes/FulfillOrdersLevelSession.h"

/// The first customer wants the board's harvest collectors.
class HarvestModeLevelSession : public FulfillOrdersLevelSession {
 public:
  using FulfillOrdersLevelSession::FulfillOrdersLevelSession;
  // Also the key for finding the customer's element set; without a set under this name the board
  // count is 0.
  static const char* GetMainCharacterName() { return "Harvest Customer"; }

  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  void SetupStage() override;
};
