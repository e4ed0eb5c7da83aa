/*
 * Reads and writes the data of a level, takes over boards and settings from other profiles, and
 * converts old generator weights when a file has an older schema version.
 */
#include "level/rules/session/KQSessionProfile.h"

#include <algorithm>

#include "framework/values/NormalWeightCalculationResults.h"
#include "level/match3/cascade/GeneratorController.h"

void LevelTutorialProfile::Describe(Fields& fields) {
  fields("AtLevelBeginTutorialID", AtLevelBeginTutorialID);
  fields("InLevelTutorialConcept", InLevelTutorialConcept);
  fields("AtLevelEndTutorialID", AtLevelEndTutorialID);
}

void KQSessionProfile::Describe(Fields& fields) {
  LevelProfile::Describe(fields);
  fields("Moves", Moves);
  fields("StarGoals", StarGoals);
  fields("TutorialProfile", TutorialProfile);
  fields("Board", Board);
  // Writing stops here, so saving doesn't change the values. When reading, 50000 moves become
  // 10000 and a star goal of -5 becomes 0.
  if (!fields.IsReading()) return;
  // Clamped to prevent integer overflows in the rules.
  Moves = std::clamp(Moves, -10'000, 10'000);
  for (int& goal : StarGoals) goal = std::clamp(goal, 0, 1'000'000'000);
}

// Null or a match-three profile is stored as it is and shared with the caller. From another kind
// just the cells and board elements are taken into a new profile.
void KQSessionProfile::SetBoardProfile(std::shared_ptr<BoardProfile> profile) {
  if (!profile || As<MatchThreeBoardProfile>(profile.get())) {
    Board = std::static_pointer_cast<MatchThreeBoardProfile>(std::move(profile));
    return;
  }
  Board = std::make_shared<MatchThreeBoardProfile>();
  Board->Cells = profile->Cells;
  Board->BoardElements = profile->BoardElements;
}

void KQSessionProfile::ReplaceDataWithProfile(const LevelProfile& other) {
  LevelProfile::ReplaceDataWithProfile(other);
  if (const auto* level = dynamic_cast<const KQSessionProfile*>(&other)) {
    Moves = level->Moves;
    StarGoals = level->StarGoals;
    // The tutorial object is shared with the other level, not copied. The board isn't replaced
    // here.
    TutorialProfile = level->TutorialProfile;
  }
}

namespace {

/// Old files used another formula for probabilities. Converts their weights so that the probabilities stay
/// the same.
void UpgradeWeights(GeneratorControllerProfile& generator) {
  // The weights are gathered first because a probability depends on the whole set, not on a single
  // weight.
  Weights weights;
  for (const auto& [key, option] : generator.WeightedOptions) weights.Set(key, option.Weight);
  for (const auto& [key, weight] : ZeroBasedWeightCalculationResults::UpgradeFromOldFormula(weights)) {
    generator.WeightedOptions.At(key).Weight = weight;
  }
}

}  // namespace

bool KQSessionProfile::UpgradeSchemaVersion() {
  // Converting twice would distort the probabilities, so the version decides. Board can be null
  // after SetBoardProfile.
  if (SchemaVersion < 1 && Board) {
    for (const auto& element : Board->BoardElements) {
      if (auto* generator = As<GeneratorControllerProfile>(element.get())) UpgradeWeights(*generator);
    }
  }
  return LevelProfile::UpgradeSchemaVersion();
}
