#pragma once

#include "level/match3/input/SwapAiResponder.h"
#include "level/rules/ai/AiAutomation.h"

/// A tap on one cell, for a selected booster.
class TapAiMove : public AiMove {
 public:
  explicit TapAiMove(Cell* tapCell) : TapCell(tapCell) {}
  void DoMove(ILevelSessionAccessor& accessor) override;

  Cell* TapCell;
};

/// Plays a whole level: makes moves, and answers the offer of extra moves.
class KQPlayerAiResponder : public SwapAiResponder {
 public:
  KIND(KQPlayerAiResponder, SwapAiResponder)
  /// Key for extra moves in `NumberOfBoostersAllowed`.
  static constexpr const char* ExtraMoves = "extra_moves";

  static std::vector<std::string> GetAllAiOptionsWithoutInstance() {
    return {AiLevelToddler, AiLevelAverage};
  }
  std::vector<std::string> GetAllAiOptions() const override { return GetAllAiOptionsWithoutInstance(); }
  std::shared_ptr<IAiMoveScorer> GetMoveScorer(const std::string& level) override;
  void PrepareForStart() override;
  void Act() override;

  /// Sequence in which more moves are offered.
  std::string SequenceContinueGame;
  int NumberOfExtraMovesTaken = 0;
  int MaxAmountOfExtraMovesToTake = 0;

 private:
  bool IsWaitingIn(const std::string& sequence) const;
  void DoMoveOfTutorial();
  /// Returns false if the move isn't possible yet.
  bool HandleBoardTutorialLazyLevelAi(const AiAutomation::Locations& locations);
  bool DoLazyAiTap(Cell* cell);
  void AnswerContinuePrompt();
};
