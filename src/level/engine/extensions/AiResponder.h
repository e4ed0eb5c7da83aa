#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/session/SessionResponder.h"

/// A move that the computer player could make.
class AiMove {
 public:
  static constexpr const char* NoMovesExceptionMessage = "No moves available for AI to use.";

  virtual ~AiMove() = default;
  virtual void DoMove(ILevelSessionAccessor& accessor) = 0;

  /// Higher is better.
  int Score = 0;
};

class IAiMoveScorer {
 public:
  using Moves = std::vector<std::shared_ptr<AiMove>>;
  virtual ~IAiMoveScorer() = default;
  virtual Moves ComputeAllPossibleMoves(ILevelSessionAccessor& accessor) = 0;
};

/// The computer player: makes a move whenever the session waits for the player's. All its chance comes from
/// the session's random source, so that the seed alone repeats the play.
class AiResponder : public SessionResponder {
 public:
  KIND(AiResponder, SessionResponder)
  static constexpr int MaxStrength = 100;
  static constexpr const char* AiLevelToddler = "ai_toddler";
  static constexpr const char* AiLevelAverage = "ai_average";
  static constexpr const char* AiLevelExpert = "ai_expert";

  void Act() override;
  /// The levels that it offers.
  virtual std::vector<std::string> GetAllAiOptions() const = 0;
  /// False when the level is not offered.
  virtual bool DoMoveAi();
  /// None when the level is not offered.
  virtual std::shared_ptr<IAiMoveScorer> GetMoveScorer(const std::string& level) = 0;
  /// Throws when there is no move to make.
  virtual void DoScoringAi(IAiMoveScorer& scorer);
  virtual std::shared_ptr<AiMove> ChooseMoveBasedOnStrength(const IAiMoveScorer::Moves& moves) const;

  /// The sequence during which the player moves.
  std::string SequencePlayerInput;
  std::string AiLevel;
  /// From 0, always a worst move, to 100, always a best one.
  int Strength = 0;
};
