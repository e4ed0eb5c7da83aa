/*
 * Level data for the boss mode, with a boss that is present from construction.
 */
#pragma once

#include "level/rules/boss/BossProfile.h"
#include "level/rules/session/KQSessionProfile.h"

class BossModeSessionProfile : public KQSessionProfile {
 public:
  static constexpr const char* SessionId = "profile_level_boss";

  BossModeSessionProfile() { Setup = std::make_shared<KQSessionSetup>(SessionId); }
  void Describe(Fields& fields) override;
  void ReplaceDataWithProfile(const LevelProfile& other) override;
  /* KQLevelProfileParser asks a default-constructed profile for this, so it cannot depend on
     loaded data. */
  ConverterList RequiredConverters() const override { return {BossAttackProfile::MakeConverter()}; }

  std::shared_ptr<const BossProfile> Boss = std::make_shared<BossProfile>();
};
