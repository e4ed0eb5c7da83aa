/*
 * Registers the icon dictionaries as fields and builds reward names from localized texts.
 */
#include "presentation/views/RewardablesContent.h"

#include "framework/localization/LocalizationManager.h"

void RewardablesContent::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("Icons", Icons);
}

std::string RewardablesContent::GetRewardName(const std::string& rewardId, int amount) {
  LocalizationManager* texts = LocalizationManager::Instance;
  // The id "coins" would look up "DISPLAY_NAME_coins". Without localization the name is empty.
  return texts ? texts->Localize("DISPLAY_NAME_" + rewardId, {amount}) : "";
}

void StoreContent::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("Icons", Icons);
}
