/*
 * Keeps the state of a boss fight: health, remaining stages, the active stage and the stun. Hits
 * lower the health through AttemptHit, AttemptMoveToNewStage then turns the lower health into a
 * new stage and a stun, and AttemptUnstun counts that stun down. The profile stays unchanged, so a
 * fresh boss can be built from it at any time.
 */
#include "level/rules/boss/Boss.h"

#include "level/rules/boss/BossAttack.h"

// _profile is declared last and therefore initialised last, so the other members can still read
// the profile before it is moved.
Boss::Boss(std::shared_ptr<const BossProfile> profile, std::vector<ElementSet> weaknesses)
    : Name(profile->CharacterName),
      CurrentHealth(profile->Health),
      MaxHealth(profile->Health),
      Weaknesses(std::move(weaknesses)),
      DefaultAttack(GenerateAttackFromProfile(profile->DefaultAttack)),
      _profile(std::move(profile)) {
  for (const auto& rules : _profile->Stages) {
    // A stage without its own attack shares the default attack object.
    Stages.push_back(
        {rules, rules->AttackProfile ? GenerateAttackFromProfile(rules->AttackProfile) : DefaultAttack});
  }
  // AttemptMoveToNewStage looks at the front alone, so the highest start must come first. Equal
  // starts keep the profile's order.
  std::ranges::stable_sort(Stages, std::greater(),
                           [](const Stage& stage) { return stage.Rules->HealthPercentageStart; });
}

std::shared_ptr<BossAttack> Boss::GenerateAttackFromProfile(
    const std::shared_ptr<const BossAttackProfile>& profile) {
  if (auto chosen = std::dynamic_pointer_cast<const BossThrowAttackProfile>(profile))
    return std::make_shared<BossThrowAttack>(std::move(chosen));
  if (auto chosen = std::dynamic_pointer_cast<const BossBoardSlapAttackProfile>(profile))
    return std::make_shared<BossBoardSlapAttack>(std::move(chosen));
  if (auto chosen = std::dynamic_pointer_cast<const BossSwipeAttackProfile>(profile))
    return std::make_shared<BossSwipeAttack>(std::move(chosen));
  return nullptr;
}

void Boss::Describe(Fields& fields) {
  std::shared_ptr<const BossProfile> profile = _profile;
  fields("Profile", profile);
  fields("Weaknesses", Weaknesses);
  // Reading starts the fight anew with full health, because just the profile and the weaknesses
  // are stored.
  if (fields.IsReading() && profile) *this = Boss(std::move(profile), std::move(Weaknesses));
}

bool Boss::WouldBeHit(const ElementOption& option) const {
  return CurrentHealth > 0 &&
         std::ranges::any_of(Weaknesses, [&](const ElementSet& set) { return set.ContainsOption(option); });
}

bool Boss::AttemptHit(const ElementOption& option) {
  if (!WouldBeHit(option)) return false;
  // Stops at 0: with 3 health and 5 damage the result is 0, after which WouldBeHit refuses further
  // hits.
  CurrentHealth = std::max(0, CurrentHealth - _profile->DamagePerObject);
  DidGetHitThisTurn = true;
  return true;
}

float Boss::GetHealthPercentage() const {
  if (MaxHealth < 1) return 0;
  return std::clamp(static_cast<float>(CurrentHealth) / static_cast<float>(MaxHealth), 0.0f, 1.0f);
}

bool Boss::AttemptMoveToNewStage() {
  bool hasEntered = false;
  // One big hit can pass several stages. With starts of 0.7 and 0.4 and a health of 35 out of 100,
  // both are entered and the second stays active.
  while (!Stages.empty() && Stages.front().Rules->HealthPercentageStart >= GetHealthPercentage()) {
    ActiveStage = std::move(Stages.front());
    Stages.pop_front();
    IsStunned = true;
    TurnsSinceStun = 0;
    hasEntered = true;
  }
  return hasEntered;
}

bool Boss::AttemptUnstun() {
  if (!ActiveStage || !IsStunned) return false;
  // With a value of 2, two calls count and return false, and the third ends the stun.
  if (TurnsSinceStun < _profile->AmountOfTurnsStunIsActive) {
    ++TurnsSinceStun;
    return false;
  }
  IsStunned = false;
  TurnsSinceStun = 0;
  return true;
}

std::vector<float> Boss::GetStagePercentages() const {
  std::vector<float> percentages;
  // Reads the profile because Stages loses its entries as they are entered.
  for (const auto& stage : _profile->Stages) percentages.push_back(stage->HealthPercentageStart);
  return percentages;
}
