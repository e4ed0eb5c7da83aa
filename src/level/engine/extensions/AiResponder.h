#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/session/SessionResponder.h"

/// A possible move of the computer player.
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

/// The computer player: makes a move whenever the session waits for input. Uses only the session's random
/// source, so a seed reproduces the play.
class AiResponder : public SessionResponder {
 public:
  KIND(AiResponder, SessionResponder)
  static constexpr int MaxStrength = 100;
  static constexpr const char* AiLevelToddler = "ai_toddler";
  static constexpr const char* AiLevelAverage = "ai_average";
  static constexpr const char* AiLevelExpert = "ai_expert";

  void Act() override;
  /// Skill levels that can be chosen.
  virtual std::vector<std::string> GetAllAiOptions() const = 0;
  /// Returns false if `AiLevel` isn't one of the options.
  virtual bool DoMoveAi();
  /// Returns null if the skill level isn't one of the options.
  virtual std::shared_ptr<IAiMoveScorer> GetMoveScorer(const std::string& level) = 0;
  /// Throws if no move is possible.
  virtual void DoScoringAi(IAiMoveScorer& scorer);
  virtual std::shared_ptr<AiMove> ChooseMoveBasedOnStrength(const IAiMoveScorer::Moves& moves) const;

  /// Id of the sequence in which the player can move.
  std::string SequencePlayerInput;
  std::string AiLevel;
  /// From 0 (always the worst move) to 100 (always the best).
  int Strength = 0;
};
