#pragma once

#include "guidance/missions/model/MissionProgress.h"

using MissionProgressPtr = std::shared_ptr<MissionProgress>;

/// Provides missions of one kind with the player's progress in them. Must be added to `MissionLifecycle`.
class IMissionService {
 public:
  virtual ~IMissionService() = default;
  /// Called once, when `MissionLifecycle` is initialized, or when the service is added if that is later.
  virtual void Initialize() = 0;
  /// Returns the running missions. Their progress is modified in place, so it must be part of the player's
  /// document.
  virtual std::vector<MissionProgressPtr> GetAllActiveMissions() = 0;
  /// Returns null if the mission isn't running. Services with time limits must also find an expired mission,
  /// since it may have expired during the level.
  virtual MissionProgressPtr FindMission(const std::string& uniqueId) {
    for (auto& progress : GetAllActiveMissions()) {
      if (progress && progress->UniqueId() == uniqueId) return progress;
    }
    return nullptr;
  }
  /// Name of the kind: "Story", "LiveOps", "Categorized".
  virtual std::string GetProviderCategoryKey() const = 0;
  /// Called after a level, when its progress has been added to the missions.
  virtual void AfterLevel() {}
};
