#include "debug/panels/DeliveriesDebugPanel.h"

#include <sstream>

#include "debug/DebugManager.h"
#include "engine/core/Engine.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/story/KQStoryMissionService.h"
#include "services/online/GameSparksService.h"
#include "ui/drawer/DeliveriesNavigatorWindow.h"

namespace {

void CompleteTask(KQStoryMissionService& service) {
  for (const auto& task : service.GetAllActiveMissions()) {
    Services::Need<MissionLifecycle>().AdvanceObjective(*task, task->GetRequiredProgress(), true);
  }
  if (service.WillShowClaimReward()) service.ClaimDeliveryTaskRewards(nullptr);
}

void ReloadWindow() {
  if (auto* window = Engine::Current().FindComponent<DeliveriesNavigatorWindow>()) window->Reload();
}

}  // namespace

void DeliveriesDebugPanel::ChangeOption(const std::string& title,
                                        std::function<void(KQStoryMissionService&)> change) {
  ActionOption(title, [this, change = std::move(change)] {
    change(Services::Need<KQStoryMissionService>());
    // Otherwise a merge with the server's document would undo the change.
    if (Services::Need<GameSparksService>().IsLoggedIn()) DebugManager::Debug_OverrideSave();
    ReloadWindow();
    Load();
  });
}

void DeliveriesDebugPanel::AddOptions() {
  KQStoryMissionService& service = Services::Need<KQStoryMissionService>();
  const ChainMissionProgress* chain = service.GetActiveChainMission();
  ActionOption(chain && chain->Data ? "Current: " + chain->Data->DesignNotes : "No Current Mission");
  if (chain) {
    ReloadWindow();
    std::istringstream state(DeliveriesNavigatorWindow::DebugText);
    for (std::string line; std::getline(state, line);) ActionOption(line);
  }
  ActionOption(Separator);
  ChangeOption("Clear All Delivery Data", [](auto& story) { story.Debug_StartFreshDeliverySaveFile(); });
  ChangeOption("Set Timer To One Minute Left",
               [](auto& story) { story.Debug_SetTimerToExpireInOneMinute(); });
  ChangeOption("Complete Task", CompleteTask);
  ActionOption(Separator);
  for (const auto& delivery : service.Debug_GetListOfAllDeliveries()) {
    ChangeOption(delivery->DesignNotes,
                 [id = delivery->UniqueID](auto& story) { story.Debug_OverrideSetNewDelivery(id); });
  }
}
