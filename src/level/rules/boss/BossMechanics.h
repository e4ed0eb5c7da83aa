#pragma once

#include <memory>

#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/stages/CustomerUpdatePackage.h"

class Boss;
class BossAttack;

// The boss's part of a turn. These mechanics do nothing if the stage has no boss.

/// A cleared piece damages the boss.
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
  /// Only set at the end of a stun: the next attack uses the boss's arms.
  bool DoesNextStageUseArms = false;
};

/// Announces the boss's next attack.
class BossTellUpdatePackage : public UpdatePackage {
 public:
  KIND(BossTellUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  /// Class name of the attack.
  std::string BossAttackType;
};

/// The boss hasn't been hit for several turns.
class BossTauntUpdatePackage : public UpdatePackage {
 public:
  KIND(BossTauntUpdatePackage, UpdatePackage)
};

/// Change of the boss's health since the previous package of the same mechanic. PreviousHealth is -1 in the
/// first one.
class BossRoundHealthDropUpdatePackage : public UpdatePackage {
 public:
  KIND(BossRoundHealthDropUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  int PreviousHealth = 0;
  int NewHealth = 0;
};

/// Applies clears that damage the boss. Leaves all others to the next mechanic.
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

/// Acts for the boss once per turn, except in turns with a booster: ends its stun, announces an attack or
/// carries it out.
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

/// Reports the boss's health if it has changed since this mechanic's last report.
class BossRoundHealthDropMechanic : public LevelMechanic {
 public:
  KIND(BossRoundHealthDropMechanic, LevelMechanic)
  BossRoundHealthDropMechanic();
  bool Act() override;

 private:
  int _lastHealth = -1;
};

/// Lets the boss taunt the player after several turns without a hit.
class BossTauntMechanic : public LevelMechanic {
 public:
  KIND(BossTauntMechanic, LevelMechanic)
  BossTauntMechanic();
  bool Act() override;

  int TurnCount = 1;
  int LastTurnGotHit = 0;
};
