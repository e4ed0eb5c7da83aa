/*
 * Lists the fields of the automatic play records and turns a group of plays into statistics. Each
 * play holds lists of trackers, oldest first, and its last goal entry decides whether it was won.
 * AddRecording collects plays in the group; Analyze sorts their values into won, lost and shared
 * lists and computes one analyzer from each. It has to run again after a play is added.
 */
#include "level/rules/ai/KQAutoPlayRecording.h"

#include <algorithm>

namespace {

// The pointer refers to an element of the vector, so it holds only until the vector grows. Among
// entries for 20, 19 and 19 moves, 19 finds the second.
template <class T>
const T* FindByMoves(const std::vector<T>& trackers, int moves) {
  const auto found = std::ranges::find(trackers, moves, &T::Moves);
  return found == trackers.end() ? nullptr : &*found;
}

}  // namespace

// Describe isn't virtual in MoveTracker, so the base has to be called by name to keep Moves among
// the fields.
void ScoreTracker::Describe(Fields& fields) {
  MoveTracker::Describe(fields);
  fields("Score", Score);
  fields("Stars", Stars);
}

void GoalTracker::Describe(Fields& fields) {
  MoveTracker::Describe(fields);
  fields("GoalProgress", GoalProgress);
}

void CascadeTracker::Describe(Fields& fields) {
  MoveTracker::Describe(fields);
  fields("Cascades", Cascades);
}

void KQAutoPlayLevelRecording::Describe(Fields& fields) {
  AutoPlayLevelRecording::Describe(fields);
  fields("ScoreProgress", ScoreProgress);
  fields("GoalProgress", GoalProgress);
  fields("CascadeProgress", CascadeProgress);
  fields("MovesLeft", MovesLeft);
  fields("ExtraMovesUsed", ExtraMovesUsed);
  fields("Reshuffles", Reshuffles);
  fields("CascadesDuringWinSequence", CascadesDuringWinSequence);
  // The cast hands the tracker over as its base class, a plain map of counts.
  fields("PowerupsCreated", static_cast<OrderedMap<std::string, int>&>(PowerupsCreated));
  fields("PowerupsLaunched", static_cast<OrderedMap<std::string, int>&>(PowerupsLaunched));
}

// A play without goal entries counts as lost, and so does one that ends at 75 percent.
bool KQAutoPlayLevelRecording::DidWin() const {
  return GetFinalProgress() && GetFinalProgress()->GoalProgress >= 100;
}

const ScoreTracker* KQAutoPlayLevelRecording::GetScoreForMoves(int moves) const {
  return FindByMoves(ScoreProgress, moves);
}

const GoalTracker* KQAutoPlayLevelRecording::GetGoalForMoves(int moves) const {
  return FindByMoves(GoalProgress, moves);
}

void KQAutoPlayGroupRecording::Describe(Fields& fields) {
  AutoPlayGroupRecording::Describe(fields);
  fields("Recordings", Recordings);
  fields("SuccessRate", SuccessRate);
  fields("SuccessScore", SuccessScore);
  fields("SuccessStar", SuccessStar);
  fields("SuccessMovesLeft", SuccessMovesLeft);
  fields("SuccessExtraMovesUsed", SuccessExtraMovesUsed);
  fields("FailureGoal", FailureGoal);
  fields("SharedReshuffles", SharedReshuffles);
  fields("SharedPowerupsCreated", SharedPowerupsCreated);
  fields("SharedPowerupsLaunched", SharedPowerupsLaunched);
  fields("SharedCascadesDuringMoves", SharedCascadesDuringMoves);
  fields("SharedCascadesPostMoves", SharedCascadesPostMoves);
}

std::vector<std::shared_ptr<AutoPlayLevelRecording>> KQAutoPlayGroupRecording::GetRecordings() const {
  return {Recordings.begin(), Recordings.end()};
}

void KQAutoPlayGroupRecording::AddRecording(std::shared_ptr<AutoPlayLevelRecording> recording) {
  if (auto ours = std::dynamic_pointer_cast<KQAutoPlayLevelRecording>(recording))
    Recordings.push_back(std::move(ours));
}

// Duplicates each play as well, so changing the lists of a copied play leaves this group alone.
// Run Analyze on the copy to get its statistics.
std::shared_ptr<AutoPlayGroupRecording> KQAutoPlayGroupRecording::Copy() const {
  auto copy = AutoPlayGroupRecording::Copy();
  for (const auto& recording : Recordings) copy->AddRecording(recording->Copy());
  return copy;
}

void KQAutoPlayGroupRecording::Initialize() {
  SuccessRate = 0;
  for (ValueAnalyzer* analyzer :
       {&SuccessScore, &SuccessStar, &SuccessMovesLeft, &SuccessExtraMovesUsed, &FailureGoal,
        &SharedReshuffles, &SharedPowerupsCreated, &SharedPowerupsLaunched, &SharedCascadesDuringMoves,
        &SharedCascadesPostMoves}) {
    *analyzer = {};
  }
}

void KQAutoPlayGroupRecording::Analyze() {
  Initialize();
  using Values = std::vector<double>;
  Values score, stars, movesLeft, extraMoves, lostGoal, reshuffles, created, launched, cascades, lastCascades;
  for (const auto& play : Recordings) {
    if (play->DidWin()) {
      // Sums 100 per win and divides by the number of plays below: three wins in four plays give
      // 300 / 4 = 75 percent.
      SuccessRate += 100;
      if (const ScoreTracker* last = play->GetFinalScore()) {
        score.push_back(last->Score);
        stars.push_back(last->Stars);
      }
      movesLeft.push_back(play->MovesLeft);
      extraMoves.push_back(play->ExtraMovesUsed);
    } else {
      // A lost play without a goal entry counts as 0 percent, so every loss contributes one value.
      lostGoal.push_back(play->GetFinalProgress() ? play->GetFinalProgress()->GoalProgress : 0);
    }
    reshuffles.push_back(play->Reshuffles);
    // Counts the different powerups, not how often each was created or launched.
    created.push_back(static_cast<double>(play->PowerupsCreated.size()));
    launched.push_back(static_cast<double>(play->PowerupsLaunched.size()));
    // Adds one value per recorded turn, not per play: plays with 20 and 10 entries contribute 30
    // values, so long plays weigh more.
    for (const CascadeTracker& turn : play->CascadeProgress) cascades.push_back(turn.Cascades);
    lastCascades.push_back(play->CascadesDuringWinSequence);
  }
  // An empty group skips the division, which would be 0 / 0, and keeps the rate at 0.
  if (!Recordings.empty()) SuccessRate /= static_cast<double>(Recordings.size());
  SuccessScore.Compute(std::move(score), 100);
  SuccessStar.Compute(std::move(stars), 1);
  SuccessMovesLeft.Compute(std::move(movesLeft), 1);
  SuccessExtraMovesUsed.Compute(std::move(extraMoves), 1);
  FailureGoal.Compute(std::move(lostGoal), 10);
  SharedReshuffles.Compute(std::move(reshuffles), 1);
  SharedPowerupsCreated.Compute(std::move(created), 1);
  SharedPowerupsLaunched.Compute(std::move(launched), 1);
  SharedCascadesDuringMoves.Compute(std::move(cascades), 1);
  SharedCascadesPostMoves.Compute(std::move(lastCascades), 1);
}
