/*
 * Connects the boss's data to the HUD: it fills the health and weakness views at the start and
 * forwards hits to both.
 */
#include "level/view/boss/BossHudStageWindowExtension.h"

#include "engine/resources/ObjectLink.h"
#include "level/rules/boss/Boss.h"
#include "level/view/content/CellElementContent.h"

void BossHudStageWindowExtension::Describe(Fields& fields) {
  fields("CharacterPlacement", CharacterPlacement, FieldRule::Required);
  fields("Spotlight", Spotlight, FieldRule::Required);
  fields("HealthView", HealthView, FieldRule::Required);
  fields("WeaknessView", WeaknessView, FieldRule::Required);
}

void BossHudStageWindowExtension::InitializeWithBoss(const Boss& boss) {
  // Sets up the health view before any hit is shown; each call also adds another set of stage
  // marks.
  HealthView->InitializeWithMaxHealth(boss.MaxHealth);
  HealthView->AddStunBars(boss.GetStagePercentages());
  const ContentAccessor* contents = ContentAccessor::Instance();
  WeaknessView->InitializeWithItems(contents ? contents->GetContent<ElementPresetIconContent>() : nullptr,
                                    boss.Weaknesses);
}

// Plays animations only; the health value is updated through the health view itself.
void BossHudStageWindowExtension::ReactToBossGettingHit(const CellElement& piece) {
  HealthView->PlayHitAnimation();
  WeaknessView->PlayWeaknessHitAnimation(piece);
}
