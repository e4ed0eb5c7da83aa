/*
 * Serializes the optional settings of one play and condenses them into a short text for display or
 * logs.
 */
#include "level/rules/session/KQLevelAdditions.h"

void AiLevelAddition::Describe(Fields& fields) {
  fields("AiLevel", AiLevel);
  fields("Strength", Strength);
  fields("NumberOfBoostersAllowed", NumberOfBoostersAllowed);
}

void KQLevelAdditions::Describe(Fields& fields) {
  fields("IncludedPreBoosters", IncludedPreBoosters);
  fields("DynamicDifficulty", DynamicDifficulty);
  fields("Ai", Ai);
}

// Unset options are left out but the booster count is always appended, so default settings give
// "additions: _boosters-0".
std::string KQLevelAdditions::ToString() const {
  std::string text = "additions: ";
  if (Ai) text += "_ai-" + Ai->AiLevel + "-" + std::to_string(Ai->Strength);
  if (DynamicDifficulty) text += "_dd-On";
  return text + "_boosters-" + std::to_string(IncludedPreBoosters.size());
}
