#pragma once

#include <memory>

#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/stages/CustomerUpdatePackage.h"

class Boss;
class BossAttack;

// The boss's part of a turn. Every mechanic here rests when the stage has no boss.

/// A cleared piece flies at the boss and hurts it.
class BossHitUpdatePackage : public ItemDeliveryUpdatePackage {
 public:
  KIND(BossHitUpdatePackage, ItemDeliveryUpdatePackage)
};

class BossHealthUpdatePackage : public UpdatePackage {
 public:
  KIND(BossHealthUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  int Health = 0;
};

class BossStunUpdatePackage : public UpdatePackage {
 public:
  KIND(BossStunUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  bool IsStunned = false;
  /// The attack that comes next is made by hand.
  bool DoesNextStageUseArms = false;
};

/// The boss attacks in its next turn.
class BossTellUpdatePackage : public UpdatePackage {
 public:
  KIND(BossTellUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  /// The name of the attack's class.
  std::string BossAttackType;
};

/// Nobody has hit the boss for a while.
class BossTauntUpdatePackage : public UpdatePackage {
 public:
  KIND(BossTauntUpdatePackage, UpdatePackage)
};

/// What the hits since the last such package have cost the boss together.
class BossRoundHealthDropUpdatePackage : public UpdatePackage {
 public:
  KIND(BossRoundHealthDropUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  int PreviousHealth = 0;
  int NewHealth = 0;
};

/// Offers each clear to the boss; all others are left to the usual clearing.
class BossHitMechanic : public CrushMechanic {
 public:
  KIND(BossHitMechanic, CrushMechanic)
  BossHitMechanic();

 protected:
  bool UseNextClear(const std::shared_ptr<ElementClear>& nextClear) override;
  void ScoreClear(const std::shared_ptr<ElementClear>& nextClear) override;
  void SendClear(const std::shared_ptr<ElementClear>& nextClear) override;

 private:
  void CheckForStun(Boss& boss);

  int _healthBeforeHit = 0;
};

/// The boss's own turn, once in each turn of the player: it comes to, announces an attack or attacks.
class BossAiMechanic : public LevelMechanic {
 public:
  KIND(BossAiMechanic, LevelMechanic)
  BossAiMechanic();
  bool Act() override;
  void Clean() override { _hasActedThisTurn = false; }

 private:
  bool ProcessAttack(Boss& boss, BossAttack& attack);
  void EvaluateTell(const Boss& boss, const BossAttack& attack);

  bool _hasActedThisTurn = false;
};

/// Reports the boss's health when it has changed since this mechanic's last report.
class BossRoundHealthDropMechanic : public LevelMechanic {
 public:
  KIND(BossRoundHealthDropMechanic, LevelMechanic)
  BossRoundHealthDropMechanic();
  bool Act() override;

 private:
  int _lastHealth = -1;
};

/// A boss whom nobody hits for some turns says so.
class BossTauntMechanic : public LevelMechanic {
 public:
  KIND(BossTauntMechanic, LevelMechanic)
  BossTauntMechanic();
  bool Act() override;

  int TurnCount = 1;
  int LastTurnGotHit = 0;
};
