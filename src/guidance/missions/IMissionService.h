#pragma once

#include "guidance/missions/model/MissionProgress.h"

using MissionProgressPtr = std::shared_ptr<MissionProgress>;

/// Offers missions of one kind, and keeps the player's progress with them. Registers with `MissionLifecycle`.
class IMissionService {
 public:
  virtual ~IMissionService() = default;
  /// Once, when the player's document is there.
  virtual void Initialize() = 0;
  /// Those that the player is at. Their progress is changed in place, so it is that of the player's document.
  virtual std::vector<MissionProgressPtr> GetAllActiveMissions() = 0;
  /// Null when the player isn't at it. Unlike the list, this also finds one whose time ran out, since the
  /// level that counts for it may have begun in time.
  virtual MissionProgressPtr FindMission(const std::string& uniqueId) {
    for (auto& progress : GetAllActiveMissions()) {
      if (progress && progress->UniqueId() == uniqueId) return progress;
    }
    return nullptr;
  }
  /// Tells the kinds apart: "Story", "LiveOps", "Categorized".
  virtual std::string GetProviderCategoryKey() const = 0;
  /// After each level that was played, once its missions have moved on.
  virtual void AfterLevel() {}
};
