#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

#include "meta/progress/MapAnimationData.h"

class KQSessionProfile;

/// State of the current run of the game, which isn't saved. A service.
struct ClientSessionData {
  /// Number of levels won in the current shop.
  int CurrentShopDefeatedLevels = 0;
  // For the current level; written by its session.
  std::atomic<int> NumberOfOutOfMovesAttempts = 0;
  /// Progress towards the level's goal when the moves ran out: from 0 to 1, or -1 without a goal.
  std::atomic<float> CurrentLevelGoalProgress = 0;
  /// Node at which the map opens, usually that of the last played level.
  std::optional<NodeLocation> LastPlayedNodeLocationDuringThisSession;
  /// Tells the gate's popup to move the truck.
  bool NeedToAnimateGateTruckMovingToNextLevel = false;
  /// The map may ask for permission to show notifications.
  bool ShouldAskForNotifications = false;
  /// For the next visit to the map.
  ::MapAnimationData MapAnimationData;
  /// Last known device time of the previous run, in milliseconds; 0 if unknown.
  int64_t PreviousSessionClientTime = 0;
  /// Level kept for another try, or null. Immutable, because the ending session may still use it.
  std::shared_ptr<const KQSessionProfile> CurrentReplayLevelSessionProfile;

  void ClearReplayLevelSessionProfile() { CurrentReplayLevelSessionProfile = nullptr; }
  void PrepareAnimationsForLevelCompletion(const RecordProgressResult& result,
                                           SagaMapProgressProfile* progress, const NodeProfile* node);
  void PrepareAnimationsForLevelCompletionAfterChangingAccounts(SagaMapProgressProfile* progress,
                                                                const NodeProfile* node);
};
