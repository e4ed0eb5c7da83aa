#pragma once

#include "guidance/missions/model/MissionProgress.h"

/// The place for one mission of a category: offers one, then rests until the next.
class CategorizedMissionSlot : public PlayerRecord<CategorizedMissionSlot> {
 public:
  std::string Category;
  bool DidStartTimer = false;
  int64_t CooldownFinishUnixTime = 0;
  /// Not offered again until the list is reset.
  std::vector<std::string> RecentlySeenMissionIds;
  /// Never offered again.
  std::vector<std::string> NoRepeatMissionIds;
  std::shared_ptr<MissionProgress> CurrentMission;
  std::vector<std::string> CompletedAttemptIds;
  /// How often the list was reset.
  int32_t NumberOfListRefreshes = 0;

  /// In milliseconds; below 0 once it has passed.
  int64_t TimeLeft() const;
  void Merge(const CategorizedMissionSlot& local, const CategorizedMissionSlot& cache,
             const CategorizedMissionSlot& remote) override;
  bool HasSameValues(const CategorizedMissionSlot& other) const;
  void Describe(Fields& fields) override;
};

/// The player's missions by category. The game offers none yet.
class MissionSaveData : public PlayerRecord<MissionSaveData> {
 public:
  OrderedMap<std::string, std::shared_ptr<CategorizedMissionSlot>> ProgressesByCategory;
  int32_t NumberOfMissionsCompleted = 0;

  void Merge(const MissionSaveData& local, const MissionSaveData& cache,
             const MissionSaveData& remote) override;
  void Describe(Fields& fields) override;
};
