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

/// Counts what happens in one play of a level, and completes its analytics events with what goes with all of
/// them. Made on the main thread, then counted into on the session's.
class KQStandardLevelAnalytics {
 public:
  std::atomic<int> NumberOfBoostersUsedThisLevel = 0;
  std::atomic<int> NumberOfShufflesThisLevel = 0;
  /// Kept here, since a session may go on for a moment while the game ends.
  const std::shared_ptr<ClientSessionData> Run = Services::Share<ClientSessionData>();

  /// The selection is that of the play; null for a level that isn't on the map.
  explicit KQStandardLevelAnalytics(const LevelSelection* selection);

  /// Before the moves that are left turn into score.
  void SaveFinalMovesLeft(ILevelSessionAccessor& session);
  /// What the sender gave stays.
  void AddStandardParametersIfMissing(AnalyticsParameters& data, ILevelSessionAccessor& session) const;
  void AddMovesRelatedStandardParameters(AnalyticsParameters& data, ILevelSessionAccessor& session) const;
  static void AddPercentCompleteParameterIfApplicable(AnalyticsParameters& data,
                                                      ILevelSessionAccessor& session);
  /// From 0 to 1; -1 without a goal.
  static float GetLevelGoalProgress(ILevelSessionAccessor& session);
  static std::string GetLevelMode(const std::string& setupId);

  /// Before this play.
  bool HasWonThisLevelBefore() const { return _hasWonBefore; }
  bool IsHardLevel() const { return _isHard; }
  /// Null for a level that isn't on the map. Main thread only.
  std::shared_ptr<LevelHistoryData> GetLevelHistory() const;

 private:
  std::shared_ptr<const NodeProfile> _node;
  LevelLocation _location;
  bool _hasWonBefore = false;
  bool _isHard = false;
  std::atomic<int> _finalMovesLeft = 0;
};
