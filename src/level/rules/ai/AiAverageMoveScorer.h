#pragma once

#include <functional>

#include "level/engine/extensions/AiResponder.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/match3/matching/MatchEvent.h"

struct SwapMoveResult;

/// Scores possible swaps like an average player.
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
  /// Returns the elements that the match would hit, without hitting them.
  Elements GetAllElementsHitByMatch(const std::shared_ptr<MatchEvent>& match, const Elements& swapped) const;
  static int ComputeScoreOfIndividualElements(const Elements& hit);
  int ComputeScoreOfStageWithElements(Elements hit) const;
  /// Removes accepted elements from `hit`, so that no other customer counts them. Obstacles that only release
  /// accepted elements stay in `hit`.
  int ComputeScoreOfCharacterDelivery(const AcceptanceTest& accepts, Elements& hit, int amountNeeded) const;
  int ComputeImprovementOfMode(const Elements& hit, const Elements& swapped) const;
  /// Scores hits that can bring movers, such as collectors, closer to their targets.
  static int CalculateScoresByDistance(const Elements& hit, const Elements& swapped,
                                       const std::vector<Cell*>& movers, const std::vector<Cell*>& targets,
                                       bool shouldChooseBestTarget);

  ILevelSessionAccessor* _accessor = nullptr;
};
