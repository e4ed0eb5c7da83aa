/*
 * Builds the package that introduces the boss when its stage is created, with a copy instead of
 * the live boss.
 */
#include "level/rules/boss/BossModule.h"

void BossCreationUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("ActiveBoss", ActiveBoss);
}

std::shared_ptr<UpdatePackage> BossModule::MakeStageCreationPackage() const {
  auto package = std::make_shared<BossCreationUpdatePackage>();
  package->ActiveBoss = ActiveBoss.Copy();
  return package;
}
