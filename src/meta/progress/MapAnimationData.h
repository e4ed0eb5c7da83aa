#pragma once

#include "meta/progress/RecordProgressResult.h"

class NodeProfile;
class SagaMapProgressProfile;

/// What the map has to show of the last level when it opens next.
struct MapAnimationData {
  /// The truck leaves the world.
  bool ShouldShowEnteringPortal = false;
  bool ShouldAnimateTruckMoving = false;
  int StarsJustEarned = 0;
  bool ShowNextLevelPopup = false;
  /// Set by the map.
  bool WillShowTutorial = false;
  std::optional<NodeLocation> UnlockedShop;
  std::optional<NodeLocation> CompletedShop;
  /// Where the truck goes.
  std::optional<NodeLocation> TruckNextLevelLocation;
  std::optional<NodeLocation> ReplayedMainPathNodeWithNewAchievedStars;

  bool WillDoAMapAnimation() const { return ShouldShowEnteringPortal || ShouldAnimateTruckMoving; }
  /// After a result at the node. Progress and node may be null.
  void SetupLevelPlayedState(const RecordProgressResult& result, SagaMapProgressProfile* progress,
                             const NodeProfile* node);

 private:
  void SetupNodeCompletionState(const RecordProgressResult& result, const SagaMapProgressProfile& progress,
                                const NodeProfile& node);
};
