#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "framework/profiles/ExtendableProfile.h"
#include "framework/profiles/ProfileConverter.h"

class CellElementProfile;

/// Settings of a boss's attack. "ClassId" selects the kind.
class BossAttackProfile : public ExtendableProfile {
 public:
  BossAttackProfile() { AppendId("boss_attack"); }
  void Describe(Fields& fields) override;
  /// Reads attacks by their class id.
  static std::shared_ptr<const BaseProfileConverter> MakeConverter();

  /// Number of the boss's turns between two attacks.
  int NumberOfTurnsBetweenAttacks = -1;
};

/// Throws new elements onto the board.
class BossThrowAttackProfile : public BossAttackProfile {
 public:
  BossThrowAttackProfile() { AppendId("throw"); }
  void Describe(Fields& fields) override;

  int MinNumberOfHitsPerAttack = 0;
  int MaxNumberOfHitsPerAttack = 0;
  std::shared_ptr<CellElementProfile> AttackItem;
};

/// Shuffles the pieces on the board.
class BossBoardSlapAttackProfile : public BossAttackProfile {
 public:
  BossBoardSlapAttackProfile() { AppendId("slap"); }
};

/// Removes a share of the pieces that damage the boss.
class BossSwipeAttackProfile : public BossAttackProfile {
 public:
  BossSwipeAttackProfile() { AppendId("swipe"); }
  void Describe(Fields& fields) override;

  float PercentageOfWeaknessesToDestroy = 1;
  /// Number of other pieces to remove if none on the board damages the boss.
  int NumberOfTilesToBeDestroyed = 5;
};

/// A stage of the fight, optionally with its own attack.
class AttackStageProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  /// Fraction of the full health, from 0 to 1, at which the stage starts.
  float HealthPercentageStart = 0;
  /// Null: the boss's default attack.
  std::shared_ptr<BossAttackProfile> AttackProfile;
};

/// The boss of a level, as defined by the level's designer.
class BossProfile : public Describable {
 public:
  void Describe(Fields& fields) override;
  /// Returns a new default profile for each kind of attack, by class id.
  static OrderedMap<std::string, std::shared_ptr<BossAttackProfile>> GetValidBossAttackProfiles();

  std::string CharacterName;
  /// Damage per piece.
  int DamagePerObject = 1;
  int Health = 0;
  /// Keys of element sets.
  std::vector<std::string> Weaknesses;
  std::shared_ptr<BossAttackProfile> DefaultAttack = std::make_shared<BossThrowAttackProfile>();
  /// In turns of the boss.
  int AmountOfTurnsStunIsActive = 3;
  std::vector<std::shared_ptr<AttackStageProfile>> Stages;
};
