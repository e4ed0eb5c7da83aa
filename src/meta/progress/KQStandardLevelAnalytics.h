#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "meta/catalogue/NodeLocation.h"
#include "meta/progress/ClientSessionData.h"

class ILevelSessionAccessor;
class LevelHistoryData;
class NodeProfile;
struct LevelSelection;

/// Counts events in one play and adds the common parameters to its analytics events. Created on the main
/// thread, updated on the session's.
class KQStandardLevelAnalytics {
 public:
  std::atomic<int> NumberOfBoostersUsedThisLevel = 0;
  std::atomic<int> NumberOfShufflesThisLevel = 0;
  /// Keeps the data alive, because a session may continue briefly while the game ends.
  const std::shared_ptr<ClientSessionData> Run = Services::Share<ClientSessionData>();

  /// selection: the played level; null if it isn't on the map.
  explicit KQStandardLevelAnalytics(const LevelSelection* selection);

  /// Call it before the remaining moves are converted to score.
  void SaveFinalMovesLeft(ILevelSessionAccessor& session);
  /// Never overwrites a parameter that the caller has set.
  void AddStandardParametersIfMissing(AnalyticsParameters& data, ILevelSessionAccessor& session) const;
  void AddMovesRelatedStandardParameters(AnalyticsParameters& data, ILevelSessionAccessor& session) const;
  static void AddPercentCompleteParameterIfApplicable(AnalyticsParameters& data,
                                                      ILevelSessionAccessor& session);
  /// From 0 to 1; -1 without a goal.
  static float GetLevelGoalProgress(ILevelSessionAccessor& session);
  static std::string GetLevelMode(const std::string& setupId);

  /// Returns whether the level was won before this play. Always false for levels of shops.
  bool HasWonThisLevelBefore() const { return _hasWonBefore; }
  bool IsHardLevel() const { return _isHard; }
  /// Returns null for a level that isn't on the map. Main thread only.
  std::shared_ptr<LevelHistoryData> GetLevelHistory() const;

 private:
  std::shared_ptr<const NodeProfile> _node;
  LevelLocation _location;
  bool _hasWonBefore = false;
  bool _isHard = false;
  std::atomic<int> _finalMovesLeft = 0;
};
