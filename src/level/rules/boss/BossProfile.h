#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "framework/profiles/ExtendableProfile.h"
#include "framework/profiles/ProfileConverter.h"

class CellElementProfile;

/// How a boss attacks. The class id in the file chooses the kind.
class BossAttackProfile : public ExtendableProfile {
 public:
  BossAttackProfile() { AppendId("boss_attack"); }
  void Describe(Fields& fields) override;
  /// Reads each attack as its own kind.
  static std::shared_ptr<const BaseProfileConverter> MakeConverter();

  /// How many of the boss's turns pass between two attacks.
  int NumberOfTurnsBetweenAttacks = -1;
};

/// New elements are thrown onto the board.
class BossThrowAttackProfile : public BossAttackProfile {
 public:
  BossThrowAttackProfile() { AppendId("throw"); }
  void Describe(Fields& fields) override;

  int MinNumberOfHitsPerAttack = 0;
  int MaxNumberOfHitsPerAttack = 0;
  std::shared_ptr<CellElementProfile> AttackItem;
};

/// The board is shaken until everything lies elsewhere.
class BossBoardSlapAttackProfile : public BossAttackProfile {
 public:
  BossBoardSlapAttackProfile() { AppendId("slap"); }
};

/// The pieces that hurt the boss are wiped off the board.
class BossSwipeAttackProfile : public BossAttackProfile {
 public:
  BossSwipeAttackProfile() { AppendId("swipe"); }
  void Describe(Fields& fields) override;

  float PercentageOfWeaknessesToDestroy = 1;
  /// When nothing on the board hurts the boss.
  int NumberOfTilesToBeDestroyed = 5;
};

/// From some point on the boss fights in another way.
class AttackStageProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  /// The share of the full health, from 0 to 1, at which the stage begins.
  float HealthPercentageStart = 0;
  /// None: the boss's default attack.
  std::shared_ptr<BossAttackProfile> AttackProfile;
};

/// The boss of a level as its designer describes it.
class BossProfile : public Describable {
 public:
  void Describe(Fields& fields) override;
  /// A new default profile of each kind of attack, by class id.
  static OrderedMap<std::string, std::shared_ptr<BossAttackProfile>> GetValidBossAttackProfiles();

  std::string CharacterName;
  /// What each piece that hits takes away.
  int DamagePerObject = 1;
  int Health = 0;
  /// Keys of element sets.
  std::vector<std::string> Weaknesses;
  std::shared_ptr<BossAttackProfile> DefaultAttack = std::make_shared<BossThrowAttackProfile>();
  /// In turns of the boss.
  int AmountOfTurnsStunIsActive = 3;
  std::vector<std::shared_ptr<AttackStageProfile>> Stages;
};
