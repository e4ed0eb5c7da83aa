#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "framework/core/Fields.h"
#include "framework/core/OrderedMap.h"
#include "level/engine/profiles/ElementSet.h"

/// Points by element set. The first set that contains an element counts.
class ElementScores {
 public:
  /// The key is the set's text form.
  void Set(const std::string& elementSetKey, int score);
  int GetScoreForOption(const ElementOption& option) const;
  bool empty() const { return _sets.empty(); }

 private:
  friend void VisitField(Fields& fields, ElementScores& scores);

  OrderedMap<std::string, int> _scoresByKey;
  /// The same with the keys read. Complete before any level plays: sessions on several threads share the
  /// rules.
  std::vector<std::pair<ElementSet, int>> _sets;
};

void VisitField(Fields& fields, ElementScores& scores);

/// What clearing and delivering elements is worth. Part of the data that all levels share.
class ScoringRulesProfile : public Describable {
 public:
  void Describe(Fields& fields) override;
  virtual int GetClearScoreForElement(const CellElement& element) const;
  virtual int GetDeliveryScoreForElement(const CellElement& element) const;
  virtual int GetDeliveryScoreForOption(const ElementOption& option) const;

  ElementScores ClearScoresByElementSetKey;
  ElementScores DeliveryScoresByElementSetKey;
};

/// What everything is worth in this game.
class KQScoringRulesProfile : public ScoringRulesProfile {
 public:
  void Describe(Fields& fields) override;

  int DefaultScoreForMatch = 50;
  /// The size of a match from which on each piece adds points.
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
