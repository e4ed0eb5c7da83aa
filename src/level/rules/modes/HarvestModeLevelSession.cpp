/*
 * Puts a special customer in front of the level's own customers. The amount comes from the profile
 * or, failing that, from a count of the board.
 */
#include "level/rules/modes/HarvestModeLevelSession.h"

#include "level/rules/modes/HarvestModeSessionProfile.h"

bool HarvestModeLevelSession::PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                                       std::shared_ptr<const LevelProfile> profile,
                                                       std::shared_ptr<const RequiredLevelDataProfile> data) {
  return dynamic_cast<const HarvestModeSessionProfile*>(profile.get()) &&
         FulfillOrdersLevelSession::PopulateWithLevelProfile(std::move(node), std::move(profile),
                                                             std::move(data));
}

void HarvestModeLevelSession::SetupStage() {
  const auto* level = dynamic_cast<const HarvestModeSessionProfile*>(GetLevelProfile().get());
  int amount = level ? level->OverrideCustomerAmount : 0;
  // An override of 5 asks for 5, whatever is on the board. With 0 or a negative number, 7 accepted
  // elements on the board give an amount of 7.
  SetupStageWithFirstCustomer(GetMainCharacterName(),
                              amount < 1 ? CountWhatCustomerWants(GetMainCharacterName()) : amount);
}
