/*
 * Maps the designer's boss settings to named fields and creates attack profiles of the right kind.
 * Derived attack profiles describe the base fields first and then add their own; the slap attack
 * has no others. The kinds of attack are listed in both MakeConverter and
 * GetValidBossAttackProfiles, so a new kind has to be added to both.
 */
#include "level/rules/boss/BossProfile.h"

#include "framework/profiles/WithoutNulls.h"
#include "level/engine/board/BoardProfile.h"

void BossAttackProfile::Describe(Fields& fields) {
  ExtendableProfile::Describe(fields);
  fields("NumberOfTurnsBetweenAttacks", NumberOfTurnsBetweenAttacks);
}

std::shared_ptr<const BaseProfileConverter> BossAttackProfile::MakeConverter() {
  using Option = ProfileOption<BossAttackProfile>;
  // The options tell the converter which classes it may create for an attack that is declared by
  // its base type.
  auto converter = std::make_shared<ExtendableProfileConverter<BossAttackProfile>>();
  converter->Options = {Option::Of<BossThrowAttackProfile>(), Option::Of<BossBoardSlapAttackProfile>(),
                        Option::Of<BossSwipeAttackProfile>()};
  return converter;
}

void BossThrowAttackProfile::Describe(Fields& fields) {
  BossAttackProfile::Describe(fields);
  fields("MinNumberOfHitsPerAttack", MinNumberOfHitsPerAttack);
  fields("MaxNumberOfHitsPerAttack", MaxNumberOfHitsPerAttack);
  fields("AttackItem", AttackItem);
}

void BossSwipeAttackProfile::Describe(Fields& fields) {
  BossAttackProfile::Describe(fields);
  fields("PercentageOfWeaknessesToDestroy", PercentageOfWeaknessesToDestroy);
  fields("NumberOfTilesToBeDestroyed", NumberOfTilesToBeDestroyed);
}

void AttackStageProfile::Describe(Fields& fields) {
  fields("HealthPercentageStart", HealthPercentageStart);
  fields("AttackProfile", AttackProfile);
}

OrderedMap<std::string, std::shared_ptr<BossAttackProfile>> BossProfile::GetValidBossAttackProfiles() {
  OrderedMap<std::string, std::shared_ptr<BossAttackProfile>> profiles;
  // The casts to the base pointer are needed because a braced list in a range-based for must have
  // elements of one type.
  for (const std::shared_ptr<BossAttackProfile>& profile :
       {std::shared_ptr<BossAttackProfile>(std::make_shared<BossThrowAttackProfile>()),
        std::shared_ptr<BossAttackProfile>(std::make_shared<BossSwipeAttackProfile>()),
        std::shared_ptr<BossAttackProfile>(std::make_shared<BossBoardSlapAttackProfile>())}) {
    // Uses the id that the constructors have put together, so the keys can't drift from the class
    // ids.
    profiles.Add(profile->ClassId, profile);
  }
  return profiles;
}

void BossProfile::Describe(Fields& fields) {
  fields("CharacterName", CharacterName);
  fields("DamagePerObject", DamagePerObject);
  fields("Health", Health);
  fields("Weaknesses", Weaknesses);
  fields("DefaultAttack", DefaultAttack);
  fields("AmountOfTurnsStunIsActive", AmountOfTurnsStunIsActive);
  DescribeWithoutNulls(fields, "Stages", Stages);
}
