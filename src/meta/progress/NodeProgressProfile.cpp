/*
 * Implements how levels, gates and shops record a result. Levels keep their best values, gates
 * count wins and store a record for each level, and shops keep only a completion flag while the
 * count of the current visit lives in `ClientSessionData`. That count is therefore shared by all
 * shops and lost when the game ends.
 */
#include <algorithm>

#include "framework/core/Services.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"

bool LevelProgressProfile::RecordProgress(int, int stars, float score) {
  if (stars < 1) return false;
  // Score and stars are kept independently: 900 points with 3 stars, then 1000 with 2, leave 1000
  // and 3.
  Score = std::max(Score, static_cast<int32_t>(score));
  NumberOfStars = std::max(NumberOfStars, stars);
  return true;
}

std::shared_ptr<LevelProgressProfile> GateProgressProfile::GetLevelProgress(int indexOfLevelInNode) {
  if (indexOfLevelInNode < 1 || indexOfLevelInNode > MaxNumberLevels) return nullptr;
  auto& level = LevelProgressInLocationOrder[indexOfLevelInNode - 1];
  // Created in the gate's own list, so changes made through the returned pointer are kept.
  if (!level) level = std::make_shared<LevelProgressProfile>();
  return level;
}

bool GateProgressProfile::RecordProgress(int indexOfLevelInNode, int stars, float score) {
  const auto level = GetLevelProgress(indexOfLevelInNode);
  if (stars < 1 || !level) return false;
  // Must be checked before recording, which gives the level its stars. Winning it again then adds
  // nothing.
  if (!level->DidComplete()) ++NumberOfDefeatedLevels;
  level->RecordProgress(1, stars, score);
  // Winning the last level completes the gate whatever the count was, and keeps the count from
  // exceeding 3 here.
  if (indexOfLevelInNode == MaxNumberLevels) NumberOfDefeatedLevels = MaxNumberLevels;
  return DidComplete();
}

bool ShopProgressProfile::RecordProgress(int indexOfLevelInNode, int, float) {
  // The number of the level becomes the count, so winning level 2 sets it to 2 and repeating it
  // changes nothing.
  Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = indexOfLevelInNode;
  if (indexOfLevelInNode >= MaxNumberLevels) ForceComplete();
  return Completed;
}

void ShopProgressProfile::ForceComplete() {
  Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = 0;
  Completed = true;
}

void ShopProgressProfile::LoseAllProgress() {
  // Only the current visit is reset; a shop that was completed stays completed.
  Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = 0;
}

int ShopProgressProfile::NumberOfDefeatedLevels() {
  return Services::Need<ClientSessionData>().CurrentShopDefeatedLevels;
}
