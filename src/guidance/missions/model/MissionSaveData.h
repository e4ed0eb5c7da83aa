#pragma once

#include "guidance/missions/model/MissionProgress.h"

/// State of a mission category: its current mission or, after that, the cooldown.
class CategorizedMissionSlot : public PlayerRecord<CategorizedMissionSlot> {
 public:
  std::string Category;
  bool DidStartTimer = false;
  int64_t CooldownFinishUnixTime = 0;
  /// Not offered again until the list is cleared.
  std::vector<std::string> RecentlySeenMissionIds;
  /// Never offered again.
  std::vector<std::string> NoRepeatMissionIds;
  std::shared_ptr<MissionProgress> CurrentMission;
  std::vector<std::string> CompletedAttemptIds;
  /// Number of times that RecentlySeenMissionIds was cleared.
  int32_t NumberOfListRefreshes = 0;

  /// Remaining cooldown in milliseconds. Negative after its end.
  int64_t TimeLeft() const;
  void Merge(const CategorizedMissionSlot& local, const CategorizedMissionSlot& cache,
             const CategorizedMissionSlot& remote) override;
  bool HasSameValues(const CategorizedMissionSlot& other) const;
  void Describe(Fields& fields) override;
};

/// The player's missions by category, for `CategorizedMissionService`.
class MissionSaveData : public PlayerRecord<MissionSaveData> {
 public:
  OrderedMap<std::string, std::shared_ptr<CategorizedMissionSlot>> ProgressesByCategory;
  int32_t NumberOfMissionsCompleted = 0;

  void Merge(const MissionSaveData& local, const MissionSaveData& cache,
             const MissionSaveData& remote) override;
  void Describe(Fields& fields) override;
};
