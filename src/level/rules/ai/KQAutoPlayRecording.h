#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "level/engine/extensions/AutoPlayLevelRecording.h"
#include "level/engine/extensions/ValueAnalyzer.h"

/// Base of recorded values. Stores the number of moves left at the time of recording, which is negative while
/// bought moves are played.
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

/// Counts by element id and variants.
class ElementTracker : public OrderedMap<std::string, int> {
 public:
  void Track(const std::string& key) { ++(*this)[key]; }
};

/// Record of one automatic play.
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
  // Return the first entry for this number of moves, or null.
  const ScoreTracker* GetScoreForMoves(int moves) const;
  const GoalTracker* GetGoalForMoves(int moves) const;

  // Oldest first.
  std::vector<ScoreTracker> ScoreProgress;
  std::vector<GoalTracker> GoalProgress;
  std::vector<CascadeTracker> CascadeProgress;
  int MovesLeft = 0;
  int ExtraMovesUsed = 0;
  int Reshuffles = 0;
  int CascadesDuringWinSequence = 0;
  ElementTracker PowerupsCreated, PowerupsLaunched;
};

/// The automatic plays of a level in one run, and the statistics for tuning it.
class KQAutoPlayGroupRecording : public AutoPlayGroupRecording {
 public:
  using AutoPlayGroupRecording::AutoPlayGroupRecording;
  void Describe(Fields& fields) override;
  std::vector<std::shared_ptr<AutoPlayLevelRecording>> GetRecordings() const override;
  /// Ignores recordings of other classes.
  void AddRecording(std::shared_ptr<AutoPlayLevelRecording> recording) override;
  std::shared_ptr<AutoPlayGroupRecording> Make() const override {
    return std::make_shared<KQAutoPlayGroupRecording>();
  }
  /// Also copies the recordings, but not the statistics.
  std::shared_ptr<AutoPlayGroupRecording> Copy() const override;
  void Initialize() override;
  void Analyze() override;

  std::vector<std::shared_ptr<KQAutoPlayLevelRecording>> Recordings;
  /// In percent.
  double SuccessRate = 0;
  // Statistics of won plays.
  ValueAnalyzer SuccessScore, SuccessStar, SuccessMovesLeft, SuccessExtraMovesUsed;
  // Statistics of lost plays.
  ValueAnalyzer FailureGoal;
  // Statistics of all plays.
  ValueAnalyzer SharedReshuffles, SharedPowerupsCreated, SharedPowerupsLaunched, SharedCascadesDuringMoves,
      SharedCascadesPostMoves;
};
