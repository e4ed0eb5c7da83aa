/*
 * Runs the boss's side of a turn: clears lower its health, it recovers, announces or attacks, and
 * changes go out as update packages. The mechanics share state through the Boss inside the stage's
 * BossModule, such as its health, stun and turn counter. A hit needs UseNextClear before
 * ScoreClear and SendClear, which work with the health it saved or changed. BossAiMechanic acts
 * again only after Clean has reset its flag.
 */
#include "level/rules/boss/BossMechanics.h"

#include "framework/core/Log.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/boosters/Booster.h"
#include "level/match3/matching/BigMatchFeedbackMechanic.h"
#include "level/rules/boss/BossAttack.h"
#include "level/rules/boss/BossModule.h"
#include "level/rules/powerups/KQBoardCommunicator.h"
#include "level/rules/scoring/IScoredObject.h"
#include "level/rules/scoring/KQScoringRulesProfile.h"

namespace {

const Logger logger("BossMechanics");

// Returns null if the stage's module isn't a BossModule. The pointer refers to a member of that
// module and must not outlive it.
Boss* GetBoss(const LevelMechanic& mechanic) {
  auto* module = mechanic.GetCommunicator<StageCommunicator>()->GetModuleAs<BossModule>();
  return module ? &module->ActiveBoss : nullptr;
}

class BossHealthDepleteEvent : public RuleObject, public IScoredObject {
 public:
  KIND(BossHealthDepleteEvent, RuleObject)
  explicit BossHealthDepleteEvent(int amount) : Amount(amount) {}
  int CalculateScore(const KQScoringRulesProfile& rules) const override {
    return Amount * rules.ScorePerBossHp;
  }

  int Amount;
};

}  // namespace

void BossHealthUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Health", Health);
}

void BossStunUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("IsStunned", IsStunned);
  fields("DoesNextStageUseArms", DoesNextStageUseArms);
}

void BossTellUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("BossAttackType", BossAttackType);
}

void BossRoundHealthDropUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("PreviousHealth", PreviousHealth);
  fields("NewHealth", NewHealth);
}

// ---- Hits

BossHitMechanic::BossHitMechanic() {
  AddRequiredCommunicator<KQBoardCommunicator>();
  AddRequiredCommunicator<StageCommunicator>();
}

bool BossHitMechanic::UseNextClear(const std::shared_ptr<ElementClear>& nextClear) {
  Boss* boss = GetBoss(*this);
  if (!nextClear || !boss) return false;
  // Saved before AttemptHit can lower the health, because ScoreClear scores the difference. If
  // AttemptHit returns false, the base class isn't asked and the clear isn't used here.
  _healthBeforeHit = boss->CurrentHealth;
  return boss->AttemptHit(ElementOption(*nextClear->PreviousCellElement)) &&
         CrushMechanic::UseNextClear(nextClear);
}

void BossHitMechanic::ScoreClear(const std::shared_ptr<ElementClear>& nextClear) {
  // Scores the health actually lost: a drop from 10 to 8 counts as 2 times ScorePerBossHp.
  GetCommunicator<ScoreCommunicator>()->WriteModule().AddScore(
      std::make_shared<BossHealthDepleteEvent>(_healthBeforeHit - GetBoss(*this)->CurrentHealth),
      nextClear->UniqueId, this, GetCommunication(), AssociatedSequence);
  CrushMechanic::ScoreClear(nextClear);
}

void BossHitMechanic::SendClear(const std::shared_ptr<ElementClear>& nextClear) {
  Boss& boss = *GetBoss(*this);
  const std::string hit =
      SendPackage(GetCommunicator<KQBoardCommunicator>()->CreateDelivery<BossHitUpdatePackage>(*nextClear),
                  nextClear->UniqueId);
  auto health = std::make_shared<BossHealthUpdatePackage>();
  health->Health = boss.CurrentHealth;
  SendPackage(std::move(health), hit);
  CheckForStun(boss);
}

/// Stages reached during a stun start with the first hit after the stun.
void BossHitMechanic::CheckForStun(Boss& boss) {
  if (boss.IsStunned) return logger.Debug("Boss was stunned already");
  logger.Debug("Check Boss For Stun");
  if (!boss.AttemptMoveToNewStage()) return;
  logger.Debug("Boss is now stunned");
  auto stun = std::make_shared<BossStunUpdatePackage>();
  stun->IsStunned = true;
  SendPackage(std::move(stun));
}

// ---- The boss's turn

BossAiMechanic::BossAiMechanic() {
  AddRequiredCommunicator<StageCommunicator>();
  AddRequiredCommunicator<BoardCommunicator>();
  AddRequiredCommunicator<BoosterCommunicator>();
}

bool BossAiMechanic::Act() {
  // Sets the flag before the other checks, so a turn with a dead boss or a booster is used up too,
  // and a second call does nothing.
  if (std::exchange(_hasActedThisTurn, true)) return false;
  Boss* boss = GetBoss(*this);
  if (!boss || boss->CurrentHealth < 1 || GetCommunicator<BoosterCommunicator>()->UsedMidGameBoosterThisTurn)
    return false;
  BossAttack* attack = boss->GetActiveAttack();
  logger.Debug("Check to Un-Stun Boss ");
  if (boss->AttemptUnstun()) {
    logger.Debug("Did Un-Stun the boss");
    auto recovery = std::make_shared<BossStunUpdatePackage>();
    // True for the slap and the swipe, false for other attacks or none. IsStunned keeps its
    // default of false, which marks the end of the stun.
    recovery->DoesNextStageUseArms = As<BossBoardSlapAttack>(attack) || As<BossSwipeAttack>(attack);
    logger.Debug("Check Uses Arms: Attack - {0}", attack ? attack->GetType() : "");
    SendPackage(std::move(recovery));
    if (attack) EvaluateTell(*boss, *attack);
    // Ending the stun takes up the turn: an attack that is due is announced at most.
    return false;
  }
  return !boss->IsStunned && attack && ProcessAttack(*boss, *attack);
}

bool BossAiMechanic::ProcessAttack(Boss& boss, BossAttack& attack) {
  // With 2 turns between attacks the counter runs 0, 1, 2: the first turn just counts, the second
  // also announces, and the third attacks and resets the counter.
  if (boss.TurnsSinceLastAttack < attack.GetNumberOfTurnsBetweenAttacks()) {
    EvaluateTell(boss, attack);
    ++boss.TurnsSinceLastAttack;
    return false;
  }
  // The praise would appear over the attack.
  for (const auto& praise : AssociatedSequence->GetQueuedPackagesOfType<BigMatchFeedbackPackage>())
    praise->ShouldSuppressAnimation = true;
  attack.DoAttack(boss, GetCommunication(), *AssociatedSequence);
  // Temporarily -1, so that EvaluateTell announces the next attack now only if the boss attacks in every
  // turn.
  boss.TurnsSinceLastAttack = -1;
  EvaluateTell(boss, attack);
  boss.TurnsSinceLastAttack = 0;
  return true;
}

void BossAiMechanic::EvaluateTell(const Boss& boss, const BossAttack& attack) {
  // With 2 turns between attacks, a counter of 0 is too early and 1 sends the tell. ProcessAttack
  // therefore calls this before it raises the counter.
  if (boss.TurnsSinceLastAttack < attack.GetNumberOfTurnsBetweenAttacks() - 1) return;
  auto tell = std::make_shared<BossTellUpdatePackage>();
  tell->BossAttackType = attack.GetType();
  SendPackage(std::move(tell));
}

// ---- Health and temper

BossRoundHealthDropMechanic::BossRoundHealthDropMechanic() {
  AddRequiredCommunicator<StageCommunicator>();
}

bool BossRoundHealthDropMechanic::Act() {
  const Boss* boss = GetBoss(*this);
  // _lastHealth starts at -1, so the first call with a living boss reports its initial health.
  if (!boss || boss->CurrentHealth == _lastHealth) return false;
  auto drop = std::make_shared<BossRoundHealthDropUpdatePackage>();
  drop->NewHealth = boss->CurrentHealth;
  drop->PreviousHealth = std::exchange(_lastHealth, boss->CurrentHealth);
  SendPackage(std::move(drop));
  return true;
}

BossTauntMechanic::BossTauntMechanic() {
  AddRequiredCommunicator<StageCommunicator>();
}

bool BossTauntMechanic::Act() {
  auto* stage = GetCommunicator<StageCommunicator>()->GetModuleAs<BossModule>();
  if (!stage) return false;
  // Reads and clears the flag in one step, so a hit counts for one turn. This must precede the
  // subtraction below, which then gives 0 for a turn with a hit.
  if (std::exchange(stage->ActiveBoss.DidGetHitThisTurn, false)) LastTurnGotHit = TurnCount;
  const int patience = stage->BossPresetInfo ? stage->BossPresetInfo->MaxIgnoredTurnsBeforeCustomerTaunt : 0;
  const int ignored = TurnCount - LastTurnGotHit;
  // With a patience of 3 and no hits, taunts come in turns 3 and 6; a hit in turn 4 delays the
  // next one to turn 7. The first condition also prevents a remainder by 0 when the preset is
  // missing.
  if (patience >= 1 && ignored >= 1 && ignored % patience == 0)
    SendPackage(std::make_shared<BossTauntUpdatePackage>());
  ++TurnCount;
  return true;
}
