#pragma once

#include <atomic>
#include <cstdint>

#include "meta/progress/MapAnimationData.h"

/// What lasts as long as the game runs and is never saved.
struct ClientSessionData {
  /// Levels won in the shop that is being played.
  static inline int CurrentShopDefeatedLevels = 0;
  // Of the current level; its session writes them.
  static inline std::atomic<int> NumberOfOutOfMovesAttempts = 0;
  /// When the moves last ran out; from 0 to 1, or -1 without a goal.
  static inline std::atomic<float> CurrentLevelGoalProgress = 0;
  /// Where the map shows the truck.
  static inline std::optional<NodeLocation> LastPlayedNodeLocationDuringThisSession;
  /// For the gate's popup, which then lets the truck drive on.
  static inline bool NeedToAnimateGateTruckMovingToNextLevel = false;
  /// The map may ask a player who wants no notifications whether that has changed.
  static inline bool ShouldAskForNotifications = false;
  /// For the next visit of the map.
  static inline ::MapAnimationData MapAnimationData;
  /// The device's time when the game last ran; 0 when it isn't known.
  static inline int64_t PreviousSessionClientTime = 0;

  static void PrepareAnimationsForLevelCompletion(const RecordProgressResult& result,
                                                  SagaMapProgressProfile* progress, const NodeProfile* node);
  static void PrepareAnimationsForLevelCompletionAfterChangingAccounts(SagaMapProgressProfile* progress,
                                                                       const NodeProfile* node);
};
