/*
 * Adds shop and boss details to the update sent when the limit is reached. Without a boss stage,
 * sending is left to the base class.
 */
#include "level/rules/session/KQCharacterLimitCheckMechanic.h"

#include "level/rules/boss/BossModule.h"

void KQCharacterLimitReachedUpdate::Describe(Fields& fields) {
  CharacterLimitReachedUpdate::Describe(fields);
  fields("IsSecondLevelInsideShop", IsSecondLevelInsideShop);
}

void KQCharacterLimitCheckMechanic::SendLimitPackage() {
  const auto* stage = GetCommunicator<StageCommunicator>()->GetModuleAs<BossModule>();
  if (!stage) return CustomerLimitCheckMechanic::SendLimitPackage();
  // Built by the method below, so the boss variant carries the shop flag as well.
  auto package = GetUpdatePackage();
  const Boss& boss = stage->ActiveBoss;
  package->LeftoverProgress.push_back({boss.CurrentHealth, {}, boss.Name, stage->CharacterName});
  SendPackage(std::move(package));
}

std::shared_ptr<CustomerLimitCheckMechanic::CharacterLimitReachedUpdate>
KQCharacterLimitCheckMechanic::GetUpdatePackage() const {
  // An unset callback gives false; calling an empty std::function would throw.
  auto package = std::make_shared<KQCharacterLimitReachedUpdate>();
  package->IsSecondLevelInsideShop = IsLastLevelInShop && IsLastLevelInShop();
  return package;
}
