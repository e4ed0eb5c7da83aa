/*
 * Decides whether a tutorial may start now, from what the player has seen, owns, won and lost.
 * `ConditionalTutorialTriggerOptions` is the entry point: it checks moves left, the once-ever
 * limit and the pre-game booster, then hands over to the optional level conditions. The checks run
 * in sequence and the first failure ends them, mostly with a debug message that gives the reason.
 * Nothing is recorded here; whether a tutorial was seen is only read from `TutorialViewManager`.
 */
#include "guidance/tutorials/TutorialConditions.h"

#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "meta/catalogue/NodeLocation.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/GameHistoryData.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"

namespace {

const Logger logger("TutorialConditions");

// An empty id means that no booster is required, so the check passes without asking the player's
// inventory.
bool HasBooster(const std::string& id, const char* kind) {
  if (id.empty() || Services::Need<PlayerManager>().BoosterInventoryModule.IsBoosterAvailableForSelection(id))
    return true;
  logger.Debug("Fail Does Not Have Any of {0}: {1}", kind, id);
  return false;
}

}  // namespace

void LevelTutorialConditions::Describe(Fields& fields) {
  fields("ShowOncePerLevel", ShowOncePerLevel);
  fields("InGame_PlayerMustHaveBoosterId", InGame_PlayerMustHaveBoosterId);
  fields("MinimumCountLevelFailuresAtWhichToTrigger", MinimumCountLevelFailuresAtWhichToTrigger);
  fields("NumberMovesLeftAtWhichToTrigger", NumberMovesLeftAtWhichToTrigger);
}

// Doesn't look at `NumberMovesLeftAtWhichToTrigger`; the caller,
// `ConditionalTutorialTriggerOptions`, has already tested it.
bool LevelTutorialConditions::AreConditionsMetForTrigger(
    const std::string& idea, const LevelConditionalTriggerDeterminationData* level) const {
  if (ShowOncePerLevel) {
    if (!level || !level->NodeProfile) return false;
    // The exported location identifies the level in the seen-list, so the same concept can still
    // appear in another level.
    const LevelLocation location(level->NodeProfile.get(), level->LevelUniqueID);
    if (TutorialViewManager::HasSeenOncePerLevelTutorial(idea, location.Export())) {
      logger.Debug("Fail Show Only Once Per Level");
      return false;
    }
  }
  if (!HasBooster(InGame_PlayerMustHaveBoosterId, "MidBooster")) return false;
  // Level conditions can't be met outside a level, even if their fields all have their default
  // values.
  if (!level) return false;
  const NodeProfile* node = level->NodeProfile.get();
  const PlayerManager& player = Services::Need<PlayerManager>();
  const auto progress = player.UniverseProgressModule.GetActiveSagaMapProgressProfile();
  // Without a progress profile or a record, the level counts as not yet won.
  const auto record = progress ? progress->GetLevelProgress(node, level->LevelUniqueID, false) : nullptr;
  if (record && record->DidComplete()) {
    logger.Debug("Fail Has Won Level Before");
    return false;
  }
  if (MinimumCountLevelFailuresAtWhichToTrigger < 1) return true;
  // The loss history is looked up by node. A missing node is tolerated up to this point, so it
  // only matters if a loss count or once-per-level is configured.
  if (!node) return false;
  const int losses = player.PlayerData()
                         .History.Game.GetLevelHistory(node, LevelLocation(node, level->LevelUniqueID))
                         ->NumberOfLossesBeforeWinning;
  // With a minimum of 3, two losses fail and the third one lets the tutorial start.
  if (losses >= MinimumCountLevelFailuresAtWhichToTrigger) {
    logger.Debug("Tutorial Conditions are met - success!");
    return true;
  }
  logger.Debug("Fail Has Lost Min Times - loss count {0} trigger count {1}", losses,
               MinimumCountLevelFailuresAtWhichToTrigger);
  return false;
}

void ConditionalTutorialTriggerOptions::Describe(Fields& fields) {
  fields("ShowOnlyOnceEver", ShowOnlyOnceEver);
  fields("PreGame_PlayerMustHaveBoosterId", PreGame_PlayerMustHaveBoosterId);
  fields("OptionalLevelConditions", OptionalLevelConditions, FieldRule::OmitNone);
}

bool ConditionalTutorialTriggerOptions::AreConditionsMetForTrigger(
    const std::string& idea, const LevelConditionalTriggerDeterminationData* level) const {
  logger.Debug("Are Conditions Met For '{0}' Tutorial ", idea);
  // Missing level conditions are treated like a limit of 0, which switches the check off.
  const int movesLeft =
      OptionalLevelConditions ? OptionalLevelConditions->NumberMovesLeftAtWhichToTrigger : 0;
  if (movesLeft >= 1) {
    if (!level) return false;
    // The limit is inclusive: for 5, the tutorial is held back at 6 moves and may start at 5 or
    // fewer.
    if (level->NumMovesAtNow > movesLeft) {
      logger.Debug("Fail Num Moves Left Condition - moves now: {0} moves trigger {1}", level->NumMovesAtNow,
                   movesLeft);
      return false;
    }
  }
  // "Once per level" takes precedence over "once".
  const bool isOncePerLevel = OptionalLevelConditions && OptionalLevelConditions->ShowOncePerLevel;
  if (ShowOnlyOnceEver && !isOncePerLevel && TutorialViewManager::HasSeenLimitedToOneTimeTutorial(idea)) {
    logger.Debug("Fail Show Only Once Ever");
    return false;
  }
  return HasBooster(PreGame_PlayerMustHaveBoosterId, "PreBooster") &&
         (!OptionalLevelConditions || OptionalLevelConditions->AreConditionsMetForTrigger(idea, level));
}
