#pragma once

#include "level/match3/stages/CustomerPresetsProfile.h"
#include "level/match3/stages/StageCommunicator.h"
#include "level/rules/boss/Boss.h"

class BossCreationUpdatePackage : public UpdatePackage {
 public:
  KIND(BossCreationUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  std::shared_ptr<const Boss> ActiveBoss;
};

/// The stage of a boss level, which is won when the boss has no health left.
class BossModule : public StageModule {
 public:
  BossModule(std::shared_ptr<const CustomerPreset> bossInfo, std::shared_ptr<const BossProfile> boss,
             std::vector<ElementSet> weaknesses)
      : BossPresetInfo(std::move(bossInfo)), ActiveBoss(std::move(boss), std::move(weaknesses)) {}
  std::shared_ptr<UpdatePackage> MakeStageCreationPackage() const override;
  bool HasGoal() const override { return true; }
  bool IsGoalComplete() const override { return ActiveBoss.CurrentHealth < 1; }
  float GetGoalProgress() const override { return 1 - ActiveBoss.GetHealthPercentage(); }

  /// Defines after how many turns without a hit the boss taunts the player. Null if the preset is missing.
  std::shared_ptr<const CustomerPreset> BossPresetInfo;
  /// Name of the boss's character, for pictures.
  std::string CharacterName;
  Boss ActiveBoss;
};
