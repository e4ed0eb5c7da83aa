/*
 * Decides after a won level which questions are due, by comparing its place with two lists of
 * triggers. The results are left as flags in the session data and in the player's rating history.
 */
#include "meta/progress/AppRatingManager.h"

#include <algorithm>

#include "context/KQConstants.h"
#include "framework/core/Services.h"
#include "meta/catalogue/KQUniverseManager.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"

namespace {

// Pairs of world and level: {3, 2} is level 2 of world 3.
constexpr AppRatingTrigger NotificationMilestones[] = {{3, 2}, {6, 10}, {8, 20}};

// A template because the milestones are an array and the rating triggers a vector.
template <class List>
bool IsAmong(const List& triggers, const NodeLocation& place) {
  return std::ranges::any_of(triggers, [&](const AppRatingTrigger& trigger) {
    return trigger.World == place.World && trigger.Level == place.Node;
  });
}

}  // namespace

void AppRatingManager::LevelWasWon(const LevelSelection& selection) {
  const NodeLocation& place = selection.Index;
  if (place.Universe != KQConstants::MAIN_UNIVERSE_KEY) return;
  const bool isOnRoad = place.Path.empty();
  // Assigned on each win in the main universe, so a win elsewhere on the road clears an earlier
  // request.
  Services::Need<ClientSessionData>().ShouldAskForNotifications =
      isOnRoad && IsAmong(NotificationMilestones, place);
  RatingHistoryData& rating = _player.PlayerData().History.AppRating;
  if (rating.RatingGiven > 0 || !isOnRoad || !IsAmong(GetTriggers().Triggers, place)) return;
  rating.Source = KQUniverseManager::GetAnalyticsNumberForSelection(&selection);
  rating.PopupShouldTrigger = true;
}

void AppRatingTrigger::Describe(Fields& fields) {
  fields("World", World);
  fields("Level", Level);
}

void AppRatingProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("Triggers", Triggers);
}
