/*
 * Decides what the map shows after a level, from the recorded result and the updated progress.
 * `ClientSessionData` starts with empty animation data and lets `SetupLevelPlayedState` fill it;
 * the details follow only if the whole node is complete. The progress must therefore already
 * contain the win. After a change of accounts there is no real result, so one is built from the
 * new progress.
 */
#include "meta/progress/MapAnimationData.h"

#include "framework/core/Services.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"

void MapAnimationData::SetupLevelPlayedState(const RecordProgressResult& result,
                                             SagaMapProgressProfile* progress, const NodeProfile* node) {
  if (!progress || !node) return;
  // Gates continue with their next level.
  ShowNextLevelPopup = dynamic_cast<const GateNodeProfile*>(node);
  const auto record = progress->GetNodeProgress(node, true);
  // After the first of a gate's three levels the node isn't complete, so the popup for its next
  // level is all that is set.
  if (record && record->DidComplete()) SetupNodeCompletionState(result, *progress, *node);
}

void MapAnimationData::SetupNodeCompletionState(const RecordProgressResult& result,
                                                const SagaMapProgressProfile& progress,
                                                const NodeProfile& node) {
  const UniverseAccessor& accessor = Services::Need<UniverseAccessor>();
  // Also replaces the highest unlocked node in the check below if there is none.
  const NodeLocation here(&node);
  // The next node may be outside the part of the map that is available.
  const bool isAllPlayed = progress.HasPlayedAllAvailableNodes() ||
                           !accessor.GetManager().IsOnTheMap(progress.HighestNodeUnlocked.value_or(here));
  // Replaces the value set for gates: a completed gate leads to the next node, unless everything
  // available has been played.
  ShowNextLevelPopup = !isAllPlayed && !dynamic_cast<const ShopNodeProfile*>(&node);
  StarsJustEarned = result.StarsJustEarned;
  if (result.WasFirstTimeNextLinearPathNodeUnlocked) {
    TruckNextLevelLocation = progress.HighestNodeUnlocked;
    ShouldAnimateTruckMoving = !isAllPlayed;
    const auto world = UniverseAccessor::GetCatalogue().GetWorldByLocation(here);
    const auto last = world ? world->GetTheLastMainPathNode() : nullptr;
    // The portal appears only if the played node is the last on the main path of its world and
    // there is somewhere to go.
    ShouldShowEnteringPortal = !isAllPlayed && last && NodeLocation(last.get()) == here;
  } else if (result.StarsJustEarned > 0 && dynamic_cast<const LevelNodeProfile*>(&node)) {
    // A replay that earned new stars is marked at its own node, and the player isn't led on to
    // another level.
    ReplayedMainPathNodeWithNewAchievedStars = here;
    ShowNextLevelPopup = false;
  }
  // While shops are inactive, both locations stay empty even if the result contains them.
  if (accessor.AreIceCreamShopsActive()) {
    CompletedShop = result.CompletedShop;
    UnlockedShop = result.UnlockedShop;
  }
}

void ClientSessionData::PrepareAnimationsForLevelCompletion(const RecordProgressResult& result,
                                                            SagaMapProgressProfile* progress,
                                                            const NodeProfile* node) {
  // Starting afresh removes animations left from the previous level. The `::` is needed because
  // the member has the same name as its type.
  MapAnimationData = ::MapAnimationData();
  NeedToAnimateGateTruckMovingToNextLevel = dynamic_cast<const GateNodeProfile*>(node);
  MapAnimationData.SetupLevelPlayedState(result, progress, node);
}

void ClientSessionData::PrepareAnimationsForLevelCompletionAfterChangingAccounts(
    SagaMapProgressProfile* progress, const NodeProfile* node) {
  if (!progress || !node) return;
  RecordProgressResult result;
  // The node counts as just completed only if it lies directly before the highest unlocked one in
  // the new progress. Otherwise the map is prepared for the highest unlocked level, without moving
  // the truck.
  result.WasFirstTimeNextLinearPathNodeUnlocked =
      !dynamic_cast<const ShopNodeProfile*>(node) && progress->IsNodeLastBeforeHighestUnlocked(*node);
  const auto highest = progress->GetHighestUnlockedLevelNode();
  PrepareAnimationsForLevelCompletion(result, progress,
                                      result.WasFirstTimeNextLinearPathNodeUnlocked ? node : highest.get());
}
