#pragma once

#include "framework/core/Services.h"
#include "guidance/missions/IMissionService.h"

class LiveOpsManager;

/// Offers the missions of running events to all that counts for missions.
class LiveOpsMissionService : public IMissionService {
 public:
  static constexpr const char* ProviderKey = "LiveOps";

  /// Must outlive it.
  explicit LiveOpsMissionService(LiveOpsManager& events) : _events(events) {}
  /// Null while there is none.
  static LiveOpsMissionService* Instance() { return Services::Get<LiveOpsMissionService>(); }

  /// A popup is already leading to the next reward.
  bool ShouldBlockMissionRewarding = false;

  void Initialize() override {}
  std::vector<MissionProgressPtr> GetAllActiveMissions() override;
  std::string GetProviderCategoryKey() const override { return ProviderKey; }

 private:
  LiveOpsManager& _events;
};
