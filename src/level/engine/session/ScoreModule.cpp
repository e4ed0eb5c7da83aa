/*
 * Derives stars and progress from the current score and the star goals at each call, so nothing
 * has to be updated when the score changes.
 */
#include "level/engine/session/ScoreModule.h"

#include <algorithm>

#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/ScorePackage.h"

void ScorePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Overall", Overall);
  fields("Points", Points);
  fields("PositionWhenScored", PositionWhenScored);
}

void StarPackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("PercentageWithinStarRange", PercentageWithinStarRange);
  fields("Stars", Stars);
}

// Searches from the highest goal down. With goals 100, 200 and 400, a score of 250 gives index 1,
// which is two stars; a score of 50 gives -1, which is none.
int ScoreModule::StarIndex() const {
  for (int i = static_cast<int>(StarGoals.size()) - 1; i >= 0; --i) {
    if (CurrentScore >= StarGoals[i]) return i;
  }
  return -1;
}

int ScoreModule::GetCurrentStars() const {
  return StarIndex() + 1;
}

float ScoreModule::GetPercentageCompleteWithinCurrentStar() const {
  const int star = StarIndex();
  // Also keeps `star + 1` below within the array. With the same goals, 250 gives (250 - 200) /
  // (400 - 200) = 0.25.
  if (star == static_cast<int>(StarGoals.size()) - 1) return 1.0f;
  const int lower = star < 0 ? 0 : StarGoals[star];
  return static_cast<float>(CurrentScore - lower) / static_cast<float>(StarGoals[star + 1] - lower);
}

float ScoreModule::GetOverallStarPercentageComplete() const {
  return static_cast<float>(CurrentScore) / static_cast<float>(StarGoals.back());
}

void ScoreModule::AwardOneStar(LevelSequence& sequence) {
  if (CurrentScore >= StarGoals[0]) return;
  // Set before the packages are built, because the star values are computed from it.
  CurrentScore = StarGoals[0];
  auto score = std::make_shared<ScorePackage>();
  score->Overall = CurrentScore;
  sequence.SendPackage(std::move(score), "");
  auto star = std::make_shared<StarPackage>();
  star->Stars = GetCurrentStars();
  star->PercentageWithinStarRange = GetPercentageCompleteWithinCurrentStar();
  sequence.SendPackage(std::move(star), "");
}

void ScoreModule::LoadStars(const std::vector<int>& stars) {
  // A shorter list leaves the remaining goals unchanged, and values after the third are ignored.
  std::copy_n(stars.begin(), std::min(stars.size(), StarGoals.size()), StarGoals.begin());
}
