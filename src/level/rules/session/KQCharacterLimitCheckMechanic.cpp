#include "level/rules/session/KQCharacterLimitCheckMechanic.h"

#include "level/match3/stages/StageCommunicator.h"

void KQCharacterLimitReachedUpdate::Describe(Fields& fields) {
  CharacterLimitReachedUpdate::Describe(fields);
  fields("IsSecondLevelInsideShop", IsSecondLevelInsideShop);
}

void KQCharacterLimitCheckMechanic::SendLimitPackage() {
  const auto* boss = GetCommunicator<StageCommunicator>()->GetModuleAs<IBossStage>();
  if (!boss) return CustomerLimitCheckMechanic::SendLimitPackage();
  auto package = GetUpdatePackage();
  package->LeftoverProgress.push_back(
      {boss->GetCurrentHealth(), {}, boss->GetBossName(), boss->GetCharacterName()});
  SendPackage(std::move(package));
}

std::shared_ptr<CustomerLimitCheckMechanic::CharacterLimitReachedUpdate>
KQCharacterLimitCheckMechanic::GetUpdatePackage() const {
  auto package = std::make_shared<KQCharacterLimitReachedUpdate>();
  package->IsSecondLevelInsideShop = IsLastLevelInShop && IsLastLevelInShop();
  return package;
}
