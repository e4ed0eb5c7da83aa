#pragma once

#include <functional>

#include "level/engine/extensions/AiResponder.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/match3/matching/MatchEvent.h"

struct SwapMoveResult;

/// Rates every possible swap as an average player does: combos and powerups first, then what customers want
/// and what lies in their way.
class AiAverageMoveScorer : public IAiMoveScorer {
 public:
  static constexpr int ScoreComboLaunch = 65;
  static constexpr int ScoreFacePowerupLaunch = 15;
  static constexpr int ScoreSnowPowerupLaunch = 13;
  static constexpr int ScoreBombPowerupLaunch = 10;
  static constexpr int ScoreAnyPowerupLaunch = 5;
  static constexpr int ScoreCustomerDelivery = 5;
  static constexpr int ScoreFutureCustomerDelivery = 2;
  static constexpr int ScoreBreakObstacle = 1;

  Moves ComputeAllPossibleMoves(ILevelSessionAccessor& accessor) override;

 private:
  using Elements = std::vector<CellElementPtr>;
  using AcceptanceTest = std::function<bool(const ElementOption&)>;

  int ComputeScore(const SwapMoveResult& move) const;
  int ComputeScoreOfMatchEvent(const std::shared_ptr<MatchEvent>& match, const Elements& swapped) const;
  /// What the match would reach. Each element is asked, and nothing is hit.
  Elements GetAllElementsHitByMatch(const std::shared_ptr<MatchEvent>& match, const Elements& swapped) const;
  static int ComputeScoreOfIndividualElements(const Elements& hit);
  int ComputeScoreOfStageWithElements(Elements hit) const;
  /// Takes out of the list what is delivered.
  int ComputeScoreOfCharacterDelivery(const AcceptanceTest& accepts, Elements& hit, int amountNeeded) const;
  int ComputeImprovementOfMode(const Elements& hit, const Elements& swapped) const;
  /// How well the hit cells lie between what is moved and where it has to go.
  static int CalculateScoresByDistance(const Elements& hit, const Elements& swapped,
                                       const std::vector<Cell*>& movers, const std::vector<Cell*>& targets,
                                       bool shouldChooseBestTarget);

  ILevelSessionAccessor* _accessor = nullptr;
};
