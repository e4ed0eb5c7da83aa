/*
 * Looks up scores by element set and describes the fields of the scoring rules for reading and
 * writing. ElementScores keeps two forms of the same data: the map with text keys, which is what
 * gets stored, and a list of parsed sets, which lookups use. Both ways of changing the map rebuild
 * the list, and the two must stay in step.
 */
#include "level/rules/scoring/KQScoringRulesProfile.h"

void ElementScores::Set(const std::string& elementSetKey, int score) {
  _scoresByKey.Set(elementSetKey, score);
  // Rebuilding the whole list avoids a stale second entry when an existing key gets a new score.
  _sets.clear();
  for (const auto& [key, value] : _scoresByKey) _sets.emplace_back(ElementSet::MakeFromKey(key), value);
}

// Sets may overlap, and the order of the map decides. If an element is in a set worth 100 and a
// later one worth 300, it scores 100. Without a matching set it scores 0.
int ElementScores::GetScoreForOption(const ElementOption& option) const {
  for (const auto& [set, score] : _sets) {
    if (set.ContainsOption(option)) return score;
  }
  return 0;
}

void VisitField(Fields& fields, ElementScores& scores) {
  fields.Visit(scores._scoresByKey);
  // Writing leaves the map unchanged, so the parsed list is still valid.
  if (!fields.IsReading()) return;
  scores._sets.clear();
  for (const auto& [key, score] : scores._scoresByKey) {
    scores._sets.emplace_back(ElementSet::MakeFromKey(key), score);
  }
}

void ScoringRulesProfile::Describe(Fields& fields) {
  fields("ClearScoresByElementSetKey", ClearScoresByElementSetKey);
  fields("DeliveryScoresByElementSetKey", DeliveryScoresByElementSetKey);
}

int ScoringRulesProfile::GetClearScoreForElement(const CellElement& element) const {
  if (ClearScoresByElementSetKey.empty()) return 0;
  return ClearScoresByElementSetKey.GetScoreForOption(ElementOption(element));
}

int ScoringRulesProfile::GetDeliveryScoreForElement(const CellElement& element) const {
  // Goes through the virtual option method, so overriding that one changes both lookups.
  return GetDeliveryScoreForOption(ElementOption(element));
}

int ScoringRulesProfile::GetDeliveryScoreForOption(const ElementOption& option) const {
  return DeliveryScoresByElementSetKey.GetScoreForOption(option);
}

void KQScoringRulesProfile::Describe(Fields& fields) {
  ScoringRulesProfile::Describe(fields);
  fields("DefaultScoreForMatch", DefaultScoreForMatch);
  fields("WhenToStartAdditionalIncreasesInMatch", WhenToStartAdditionalIncreasesInMatch);
  fields("IncreasePerAdditionElementInMatch", IncreasePerAdditionElementInMatch);
  fields("ScorePerBooster", ScorePerBooster);
  fields("ScorePerExtraMoveLeft", ScorePerExtraMoveLeft);
  fields("ScorePerBossHp", ScorePerBossHp);
  fields("ScoreForBasicCombo", ScoreForBasicCombo);
  fields("ScoreForFullClearCombo", ScoreForFullClearCombo);
  fields("ScoreForNormalDeliveriesInSpecialMode", ScoreForNormalDeliveriesInSpecialMode);
  fields("MaxComboMultiplier", MaxComboMultiplier);
}
