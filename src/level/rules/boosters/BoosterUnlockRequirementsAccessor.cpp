/*
 * Works out which boosters are locked by comparing their unlock levels with a level number from
 * the map, and prepares what the player sees for them. GetLockedBoosters produces the list that
 * MakeBoosterDisplayConfigurations can take as its locked ids. Level numbers arrive as text, and
 * unreadable ones count as 0.
 */
#include "level/rules/boosters/BoosterUnlockRequirementsAccessor.h"

#include <algorithm>
#include <charconv>

#include "framework/localization/LocalizationManager.h"

namespace {

// from_chars reports failure without throwing and leaves the number at 0, as for empty text. It
// stops at the first character that doesn't fit, so "12a" gives 12.
int ReadNumber(const std::string& text) {
  int number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

bool IsOnShopPath(const std::optional<BoosterLevelPlace>& place) {
  return place && place->Path == "shop";
}

bool Contains(const std::vector<std::string>& ids, const std::string& id) {
  return std::ranges::find(ids, id) != ids.end();
}

}  // namespace

int BoosterUnlockRequirementsAccessor::GetNumberOfLevel(const BoosterLevelPlace& place, int position) {
  const bool isInside = position >= 0 && position < static_cast<int>(place.AnalyticsIds.size());
  return isInside ? ReadNumber(place.AnalyticsIds[position]) : 0;
}

int BoosterUnlockRequirementsAccessor::GetCurrentLevel() const {
  return ReadNumber(_progress.GetAnalyticsNumberForHighestAchievedNode());
}

std::vector<std::string> BoosterUnlockRequirementsAccessor::GetLockedBoosters(
    const std::optional<BoosterLevelPlace>& place, const std::vector<std::string>& lockedByLevel,
    const std::vector<std::string>& considered) const {
  std::vector<std::string> locked = lockedByLevel;
  // Without a known place there is no level to compare with, so just the level's own locks apply.
  if (!place || !_progress.KnowsPlace(*place)) return locked;
  // Shop levels are numbered separately. For them, the highest level that the player has reached on the map
  // counts.
  const int reached = IsOnShopPath(place)
                          ? GetCurrentLevel()
                          : GetNumberOfLevel(*place, std::max(0, place->LocationIndexInNode - 1));
  // Checking against the growing list keeps duplicates out. With the numbers "20", "21", "22" and
  // index 2, reached is 21: a booster unlocked at 22 is locked, one unlocked at 21 isn't.
  for (const std::string& id : considered) {
    if (!Contains(locked, id) && GetUnlockForBooster(id) > reached) locked.push_back(id);
  }
  return locked;
}

std::vector<BoosterDisplayConfiguration> BoosterUnlockRequirementsAccessor::MakeBoosterDisplayConfigurations(
    const std::vector<std::string>& ids, const std::vector<std::string>& locked,
    const std::optional<BoosterLevelPlace>& place,
    const std::function<std::string(const std::string& id)>& getIcon) const {
  std::vector<BoosterDisplayConfiguration> configurations;
  for (const std::string& id : ids) {
    const bool isLocked = Contains(locked, id);
    configurations.push_back({id, isLocked, getIcon(id), isLocked ? MakeLockedText(id, place) : ""});
  }
  return configurations;
}

std::string BoosterUnlockRequirementsAccessor::MakeLockedText(
    const std::string& id, const std::optional<BoosterLevelPlace>& place) const {
  // Both comparisons are strict. Off the shop path, a booster unlocked at 12 loses its text in a
  // node starting with level 13, but keeps it if the node starts with 12. Without a place the text
  // is kept.
  const int unlock = GetUnlockForBooster(id);
  const bool isUnlockedByProgress =
      IsOnShopPath(place) ? unlock < GetCurrentLevel() : place && GetNumberOfLevel(*place, 0) > unlock;
  return isUnlockedByProgress ? "" : MakeUnlockText(id);
}

std::string BoosterUnlockRequirementsAccessor::MakeUnlockText(const std::string& boosterId) const {
  return LocalizationManager::Instance->Localize("level_short") + " " +
         std::to_string(GetUnlockForBooster(boosterId));
}
