#pragma once

#include "framework/core/Services.h"
#include "guidance/missions/IMissionService.h"

class LiveOpsManager;

/// Provides the missions of running events.
class LiveOpsMissionService : public IMissionService {
 public:
  static constexpr const char* ProviderKey = "LiveOps";

  /// events must outlive this object.
  explicit LiveOpsMissionService(LiveOpsManager& events) : _events(events) {}
  /// Returns null if it doesn't exist.
  static LiveOpsMissionService* Instance() { return Services::Get<LiveOpsMissionService>(); }

  /// Set while the mission's progress popup presents a reward. Meanwhile no other reward is announced and no
  /// event expires.
  bool ShouldBlockMissionRewarding = false;

  void Initialize() override {}
  std::vector<MissionProgressPtr> GetAllActiveMissions() override;
  std::string GetProviderCategoryKey() const override { return ProviderKey; }

 private:
  LiveOpsManager& _events;
};
