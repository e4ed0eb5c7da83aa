/*
 * Conditions about the player's present situation: the social connection and the level that is
 * selected. Each Evaluate reads the current state from a service and caches nothing, so results
 * can differ between calls. A missing selection or an unreadable setting makes a condition false.
 */
#include "guidance/missions/Prerequisites.h"

#include "framework/core/Services.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/social/SocialService.h"

namespace {

/// Returns null if no level is selected.
UniverseSelector::SelectionPtr GetSelectedLevel() {
  return Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
}

/// Returns an empty location if the id is invalid.
NodeLocation ReadNode(const std::string& levelId) {
  try {
    // Only invalid_argument is turned into an empty location; other exceptions reach the caller.
    return LevelLocation(levelId).NodeLocation;
  } catch (const std::invalid_argument&) {
    return {};
  }
}

}  // namespace

bool FBConnectedPrereq::Evaluate() const {
  return !Negative && Services::Need<ISocialService>().IsLoggedIntoFacebook();
}

bool IsInLevelPrereq::Evaluate() const {
  const auto selection = GetSelectedLevel();
  // With an empty maximum, only the node of LevelIdMin matches.
  const NodeLocation min = ReadNode(LevelIdMin), max = LevelIdMax.empty() ? min : ReadNode(LevelIdMax);
  if (!selection || min.Universe.empty() || max.Universe.empty()) return false;
  const NodeLocation& played = selection->Index;
  // Worlds 2 to 3 with nodes 5 to 10 accept node 7 of world 3, but not its node 2.
  return played.Universe == min.Universe && played.Universe == max.Universe && played.World >= min.World &&
         played.World <= max.World && played.Node >= min.Node && played.Node <= max.Node;
}

void IsInLevelPrereq::Describe(Fields& fields) {
  Prerequisite::Describe(fields);
  fields("LevelIdMin", LevelIdMin);
  fields("LevelIdMax", LevelIdMax);
}

bool LevelModePrereq::Evaluate() const {
  const auto selection = GetSelectedLevel();
  return !LevelMode.empty() && selection && selection->Setup && selection->Setup->Id == LevelMode;
}

void LevelModePrereq::Describe(Fields& fields) {
  Prerequisite::Describe(fields);
  fields("LevelMode", LevelMode);
}
