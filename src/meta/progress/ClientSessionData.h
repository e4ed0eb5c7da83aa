#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

#include "meta/progress/MapAnimationData.h"

class KQSessionProfile;

/// What lasts as long as the game runs and is never saved. One of the game's services.
struct ClientSessionData {
  /// Levels won in the shop that is being played.
  int CurrentShopDefeatedLevels = 0;
  // Of the current level; its session writes them.
  std::atomic<int> NumberOfOutOfMovesAttempts = 0;
  /// When the moves last ran out; from 0 to 1, or -1 without a goal.
  std::atomic<float> CurrentLevelGoalProgress = 0;
  /// Where the map shows the truck.
  std::optional<NodeLocation> LastPlayedNodeLocationDuringThisSession;
  /// For the gate's popup, which then lets the truck drive on.
  bool NeedToAnimateGateTruckMovingToNextLevel = false;
  /// The map may ask a player who wants no notifications whether that has changed.
  bool ShouldAskForNotifications = false;
  /// For the next visit of the map.
  ::MapAnimationData MapAnimationData;
  /// The device's time when the game last ran; 0 when it isn't known.
  int64_t PreviousSessionClientTime = 0;
  /// The level that is kept for playing it once more; null when there is none. Shared with the session that
  /// still ends, so nobody changes it.
  std::shared_ptr<const KQSessionProfile> CurrentReplayLevelSessionProfile;

  void ClearReplayLevelSessionProfile() { CurrentReplayLevelSessionProfile = nullptr; }
  void PrepareAnimationsForLevelCompletion(const RecordProgressResult& result,
                                           SagaMapProgressProfile* progress, const NodeProfile* node);
  void PrepareAnimationsForLevelCompletionAfterChangingAccounts(SagaMapProgressProfile* progress,
                                                                const NodeProfile* node);
};
