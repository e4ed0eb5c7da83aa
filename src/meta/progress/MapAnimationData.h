#pragma once

#include "meta/progress/RecordProgressResult.h"

class NodeProfile;
class SagaMapProgressProfile;

/// Changes caused by the last level, to be animated by the map.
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
  /// Destination of the truck.
  std::optional<NodeLocation> TruckNextLevelLocation;
  std::optional<NodeLocation> ReplayedMainPathNodeWithNewAchievedStars;

  bool WillDoAMapAnimation() const { return ShouldShowEnteringPortal || ShouldAnimateTruckMoving; }
  /// Sets the data after a level of the node was won. progress and node may be null.
  void SetupLevelPlayedState(const RecordProgressResult& result, SagaMapProgressProfile* progress,
                             const NodeProfile* node);

 private:
  void SetupNodeCompletionState(const RecordProgressResult& result, const SagaMapProgressProfile& progress,
                                const NodeProfile& node);
};
