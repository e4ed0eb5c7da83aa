/*
 * Gathers the progress of running missions, keeping only events whose record is a mission record
 * and whose profile still has the mission extension. Other events are skipped silently.
 */
#include "liveops/events/LiveOpsMissionService.h"

#include "liveops/events/LiveOpsManager.h"
#include "liveops/events/MissionLiveOps.h"

std::vector<MissionProgressPtr> LiveOpsMissionService::GetAllActiveMissions() {
  std::vector<MissionProgressPtr> missions;
  for (const LiveOpsEventTracker& event : _events.GetActiveEvents()) {
    const auto data = std::dynamic_pointer_cast<MissionLiveOpsData>(event.Data);
    if (data && event.Profile->GetExtension<MissionLiveOpsExtension>(event.Id)) {
      missions.push_back(data->EventMissionProgress);
    }
  }
  return missions;
}
