/*
 * Declares the scoring of this game on top of ScoreModule. The AddScoreFor methods, despite their
 * names, only calculate and return points; AddScore alone changes the running score.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "level/engine/session/ScoreModule.h"
#include "level/rules/scoring/KQScoringRulesProfile.h"

class BoardEvent;
class Booster;
class CellElement;
class ComboSwapEvent;
class ElementClear;
class MatchEvent;

/// Calculates the score, and reports the score and the stars.
class KQScoreModule : public ScoreModule {
 public:
  // The rules must not be null, because scoring uses them without a check. Points already added
  // are not recalculated.
  void LoadProfile(std::shared_ptr<const KQScoringRulesProfile> rules) { _rules = std::move(rules); }
  void AddScore(const std::shared_ptr<RuleObject>& object, const std::string& packageReferenceId,
                LevelMechanic* mechanic, LevelCommunicationAccessor& communication,
                LevelSequence* sequence) override;

  int AddScoreForEvent(const BoardEvent& event) const;
  int AddScoreForMatch(const MatchEvent& match) const;
  int AddScoreForCombo(const ComboSwapEvent& combo) const;
  int AddScoreForClear(const ElementClear& clear) const;
  int AddScoreForDelivery(const ElementClear& clear) const;
  int AddScoreForBooster(const Booster& booster) const;

  /// For modes with special deliveries: returns whether a delivery is an ordinary one.
  std::function<bool(const CellElement& delivered)> IsNormalDeliveryInSpecialMode;

 private:
  // The mechanic matters only for clears, where it tells deliveries from other clears.
  int CalculateScore(const RuleObject& object, const LevelMechanic* mechanic) const;

  // Starts with the default values, so scoring works even before a profile is loaded.
  std::shared_ptr<const KQScoringRulesProfile> _rules = std::make_shared<KQScoringRulesProfile>();
};
