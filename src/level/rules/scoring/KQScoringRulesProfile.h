#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/Fields.h"
#include "framework/core/OrderedMap.h"
#include "level/engine/profiles/ElementSet.h"

/// Scores by element set. The first set that contains an element is used.
class ElementScores {
 public:
  /// elementSetKey: text form of the set.
  void Set(const std::string& elementSetKey, int score);
  int GetScoreForOption(const ElementOption& option) const;
  bool empty() const { return _sets.empty(); }

 private:
  friend void VisitField(Fields& fields, ElementScores& scores);

  OrderedMap<std::string, int> _scoresByKey;
  /// Scores with parsed keys. Filled on loading instead of on first use, because sessions on several threads
  /// share the rules.
  std::vector<std::pair<ElementSet, int>> _sets;
};

void VisitField(Fields& fields, ElementScores& scores);

/// Scores for clearing and delivering elements. Part of the data shared by all levels.
class ScoringRulesProfile : public Describable {
 public:
  void Describe(Fields& fields) override;
  virtual int GetClearScoreForElement(const CellElement& element) const;
  virtual int GetDeliveryScoreForElement(const CellElement& element) const;
  virtual int GetDeliveryScoreForOption(const ElementOption& option) const;

  ElementScores ClearScoresByElementSetKey;
  ElementScores DeliveryScoresByElementSetKey;
};

/// All scores of this game.
class KQScoringRulesProfile : public ScoringRulesProfile {
 public:
  void Describe(Fields& fields) override;

  int DefaultScoreForMatch = 50;
  /// Matches earn extra points for each piece from this number on.
  int WhenToStartAdditionalIncreasesInMatch = 4;
  int IncreasePerAdditionElementInMatch = 50;
  int ScorePerBooster = 10000;
  int ScorePerExtraMoveLeft = 10000;
  int ScorePerBossHp = 100;
  int ScoreForBasicCombo = 1000;
  int ScoreForFullClearCombo = 2000;
  int ScoreForNormalDeliveriesInSpecialMode = 60;
  int MaxComboMultiplier = 12;
};
