#pragma once

#include "guidance/missions/model/MissionProgress.h"

using MissionProgressPtr = std::shared_ptr<MissionProgress>;

/// Provides missions of one kind and stores the player's progress. Registers with `MissionLifecycle`.
class IMissionService {
 public:
  virtual ~IMissionService() = default;
  /// Called once, when the player's document is loaded.
  virtual void Initialize() = 0;
  /// Missions that the player has started. Their progress is modified in place, so it must be part of the
  /// player's document.
  virtual std::vector<MissionProgressPtr> GetAllActiveMissions() = 0;
  /// Returns null if the player hasn't started the mission. Must also find expired missions that
  /// GetAllActiveMissions leaves out, since the level that counts may have started in time.
  virtual MissionProgressPtr FindMission(const std::string& uniqueId) {
    for (auto& progress : GetAllActiveMissions()) {
      if (progress && progress->UniqueId() == uniqueId) return progress;
    }
    return nullptr;
  }
  /// Name of the kind: "Story", "LiveOps", "Categorized".
  virtual std::string GetProviderCategoryKey() const = 0;
  /// Called after each level, when its missions have been updated.
  virtual void AfterLevel() {}
};
