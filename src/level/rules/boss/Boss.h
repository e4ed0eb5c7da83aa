#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "level/engine/profiles/ElementSet.h"
#include "level/rules/boss/BossProfile.h"

class BossAttack;

/// The one the player fights: loses health to the pieces it is weak to, is stunned when a new stage begins
/// and attacks differently in each. Owned by the stage; packages carry copies.
class Boss : public Describable {
 public:
  struct Stage {
    std::shared_ptr<const AttackStageProfile> Rules;
    std::shared_ptr<BossAttack> Attack;
  };

  Boss() : Boss(std::make_shared<BossProfile>(), {}) {}
  Boss(std::shared_ptr<const BossProfile> profile, std::vector<ElementSet> weaknesses);
  /// The same boss before the fight.
  std::shared_ptr<Boss> Copy() const { return std::make_shared<Boss>(_profile, Weaknesses); }
  void Describe(Fields& fields) override;
  /// Null for no profile.
  static std::shared_ptr<BossAttack> GenerateAttackFromProfile(
      const std::shared_ptr<const BossAttackProfile>& profile);

  bool WouldBeHit(const ElementOption& option) const;
  bool AttemptHit(const ElementOption& option);
  /// From 0 to 1.
  float GetHealthPercentage() const;
  /// Enters every stage that the health has reached, the last of which stays; a new stage begins with a stun.
  bool AttemptMoveToNewStage();
  /// Counts one of the boss's turns; says whether the stun ends with it.
  bool AttemptUnstun();
  /// None when the level gives the boss no attack.
  BossAttack* GetActiveAttack() const { return (ActiveStage ? ActiveStage->Attack : DefaultAttack).get(); }
  /// Where on the health bar the stages begin, in the order of the level file.
  std::vector<float> GetStagePercentages() const;

  std::string Name;
  int CurrentHealth = 0;
  int MaxHealth = 0;
  std::vector<ElementSet> Weaknesses;
  /// Since the boss was last asked about its temper.
  bool DidGetHitThisTurn = false;
  /// Those to come, the highest health first.
  std::deque<Stage> Stages;
  std::optional<Stage> ActiveStage;
  bool IsStunned = false;
  int TurnsSinceStun = 0;
  int TurnsSinceLastAttack = 0;
  std::shared_ptr<BossAttack> DefaultAttack;

 private:
  std::shared_ptr<const BossProfile> _profile;
};
