#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "level/engine/profiles/ElementSet.h"
#include "level/rules/boss/BossProfile.h"

class BossAttack;

/// The boss of a level. Loses health when hit by the pieces it is weak to. Each stage of the fight starts
/// with a stun and can have its own attack. Owned by the stage module; packages contain copies.
class Boss : public Describable {
 public:
  struct Stage {
    std::shared_ptr<const AttackStageProfile> Rules;
    std::shared_ptr<BossAttack> Attack;
  };

  Boss() : Boss(std::make_shared<BossProfile>(), {}) {}
  Boss(std::shared_ptr<const BossProfile> profile, std::vector<ElementSet> weaknesses);
  /// Creates a boss with the same settings in its initial state, with full health.
  std::shared_ptr<Boss> Copy() const { return std::make_shared<Boss>(_profile, Weaknesses); }
  void Describe(Fields& fields) override;
  /// Returns null for a missing or unknown profile.
  static std::shared_ptr<BossAttack> GenerateAttackFromProfile(
      const std::shared_ptr<const BossAttackProfile>& profile);

  bool WouldBeHit(const ElementOption& option) const;
  bool AttemptHit(const ElementOption& option);
  /// From 0 to 1.
  float GetHealthPercentage() const;
  /// Enters all stages that the health has reached; the last one remains active. Returns whether a stage was
  /// entered, which also stuns the boss.
  bool AttemptMoveToNewStage();
  /// Counts a turn of the boss. Returns whether the stun ends.
  bool AttemptUnstun();
  /// Null if the level defines no attack.
  BossAttack* GetActiveAttack() const { return (ActiveStage ? ActiveStage->Attack : DefaultAttack).get(); }
  /// Positions of the stages on the health bar, in the order of the level file.
  std::vector<float> GetStagePercentages() const;

  std::string Name;
  int CurrentHealth = 0;
  int MaxHealth = 0;
  std::vector<ElementSet> Weaknesses;
  /// Set by hits; reset by BossTauntMechanic.
  bool DidGetHitThisTurn = false;
  /// Future stages, highest health first.
  std::deque<Stage> Stages;
  std::optional<Stage> ActiveStage;
  bool IsStunned = false;
  int TurnsSinceStun = 0;
  int TurnsSinceLastAttack = 0;
  std::shared_ptr<BossAttack> DefaultAttack;

 private:
  std::shared_ptr<const BossProfile> _profile;
};
