#include "meta/progress/AppRatingManager.h"

#include "context/KQConstants.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/RatingHistoryData.h"

void AppRatingManager::RecordWin(const LevelSelection& selection, RatingHistoryData& history) const {
  if (history.RatingGiven > 0 || selection.Index.Universe != KQConstants::MAIN_UNIVERSE_KEY) return;
  const auto isHere = [&](const AppRatingTrigger& trigger) {
    return trigger.World == selection.Index.World && trigger.Level == selection.Index.Node;
  };
  if (!std::ranges::any_of(GetTriggers().Triggers, isHere)) return;
  history.Source = KQUniverseManager::GetAnalyticsNumberForSelection(&selection);
  history.PopupShouldTrigger = true;
}
