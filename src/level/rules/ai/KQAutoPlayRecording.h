#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "level/engine/extensions/AutoPlayLevelRecording.h"
#include "level/engine/extensions/ValueAnalyzer.h"

/// Something measured when so many moves were left; moves that were bought count below zero.
struct MoveTracker {
  void Describe(Fields& fields) { fields("Moves", Moves); }

  int Moves = 0;
};

struct ScoreTracker : MoveTracker {
  void Describe(Fields& fields);

  float Score = 0;
  int Stars = 0;
};

struct GoalTracker : MoveTracker {
  void Describe(Fields& fields);

  /// In percent.
  float GoalProgress = 0;
};

struct CascadeTracker : MoveTracker {
  void Describe(Fields& fields);

  int Cascades = 0;
};

/// How often each kind of element was counted.
class ElementTracker : public OrderedMap<std::string, int> {
 public:
  void Track(const std::string& key) { ++(*this)[key]; }
};

/// How one automatic play went.
class KQAutoPlayLevelRecording : public AutoPlayLevelRecording {
 public:
  void Describe(Fields& fields) override;
  std::shared_ptr<AutoPlayLevelRecording> Make() const override {
    return std::make_shared<KQAutoPlayLevelRecording>();
  }
  std::shared_ptr<AutoPlayLevelRecording> Copy() const override {
    return std::make_shared<KQAutoPlayLevelRecording>(*this);
  }
  /// Every goal was reached.
  bool DidWin() const override;
  const ScoreTracker* GetFinalScore() const {
    return ScoreProgress.empty() ? nullptr : &ScoreProgress.back();
  }
  const GoalTracker* GetFinalProgress() const {
    return GoalProgress.empty() ? nullptr : &GoalProgress.back();
  }
  // The first one at this count of moves; null when there is none.
  const ScoreTracker* GetScoreForMoves(int moves) const;
  const GoalTracker* GetGoalForMoves(int moves) const;

  // The oldest first.
  std::vector<ScoreTracker> ScoreProgress;
  std::vector<GoalTracker> GoalProgress;
  std::vector<CascadeTracker> CascadeProgress;
  int MovesLeft = 0;
  int ExtraMovesUsed = 0;
  int Reshuffles = 0;
  int CascadesDuringWinSequence = 0;
  ElementTracker PowerupsCreated, PowerupsLaunched;
};

/// All automatic plays of one level, and the figures by which it is tuned.
class KQAutoPlayGroupRecording : public AutoPlayGroupRecording {
 public:
  using AutoPlayGroupRecording::AutoPlayGroupRecording;
  void Describe(Fields& fields) override;
  std::vector<std::shared_ptr<AutoPlayLevelRecording>> GetRecordings() const override;
  /// Ignores the recordings of others.
  void AddRecording(std::shared_ptr<AutoPlayLevelRecording> recording) override;
  std::shared_ptr<AutoPlayGroupRecording> Make() const override {
    return std::make_shared<KQAutoPlayGroupRecording>();
  }
  /// With copies of the recordings, not analysed.
  std::shared_ptr<AutoPlayGroupRecording> Copy() const override;
  void Initialize() override;
  void Analyze() override;

  std::vector<std::shared_ptr<KQAutoPlayLevelRecording>> Recordings;
  /// In percent.
  double SuccessRate = 0;
  // Over the plays that were won.
  ValueAnalyzer SuccessScore, SuccessStar, SuccessMovesLeft, SuccessExtraMovesUsed;
  // Over those that were lost.
  ValueAnalyzer FailureGoal;
  // Over all of them.
  ValueAnalyzer SharedReshuffles, SharedPowerupsCreated, SharedPowerupsLaunched, SharedCascadesDuringMoves,
      SharedCascadesPostMoves;
};
