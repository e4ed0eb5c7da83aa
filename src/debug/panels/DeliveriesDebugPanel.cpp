/*
 * Shows the state of the current delivery and offers rows that change it through
 * KQStoryMissionService. ChangeOption wraps such a change with the steps that must follow: saving,
 * reloading the deliveries window, and either closing the menu or rebuilding this page. The window
 * may be absent, in which case the reload and the narrative are skipped.
 */
#include "debug/panels/DeliveriesDebugPanel.h"

#include <sstream>

#include "debug/DebugManager.h"
#include "debug/menu/DebugPopup.h"
#include "engine/core/Engine.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/story/KQStoryMissionService.h"
#include "services/online/GameSparksService.h"
#include "ui/drawer/DeliveriesNavigatorWindow.h"

namespace {

void ReloadWindow() {
  if (auto* window = Engine::Current().FindComponent<DeliveriesNavigatorWindow>()) window->Reload();
}

/// Reloads the deliveries window and shows the narrative of the active task, if it is due.
void StartNarrative() {
  ReloadWindow();
  if (auto* window = Engine::Current().FindComponent<DeliveriesNavigatorWindow>()) window->ShowNarrative();
}

// Tasks that stay below their goal are advanced normally, while reaching the goal goes through the
// completion cheat. With progress 3 of 5 and amount 1, 4 is below 5 and the objective advances;
// from 4 of 5 the sum is 5, so the task is completed.
void AdvanceTask(KQStoryMissionService& service, int amount) {
  for (const auto& task : service.GetAllActiveMissions()) {
    if (task->GetCurrentProgress() + amount < task->GetRequiredProgress()) {
      Services::Need<MissionLifecycle>().AdvanceObjective(*task, amount, true);
    } else {
      service.Debug_CheatTaskCompletion(false);
    }
  }
  // The narrative is passed as a callback, so the claim decides when it starts.
  if (service.WillShowClaimReward()) service.ClaimDeliveryTaskRewards(StartNarrative);
}

}  // namespace

void DeliveriesDebugPanel::ChangeOption(const std::string& title,
                                        std::function<void(KQStoryMissionService&)> change, bool closes) {
  ActionOption(title, [this, change = std::move(change), closes] {
    change(Services::Need<KQStoryMissionService>());
    // Overwrites the server's document, since a merge with it could undo the change.
    if (Services::Need<GameSparksService>().IsLoggedIn()) DebugManager::Debug_OverrideSave();
    // A closing row returns here, since rebuilding a page that is being closed is pointless.
    if (closes) {
      StartNarrative();
      return DebugPopup::CloseAll();
    }
    ReloadWindow();
    // Rebuilds the rows, so that the mission and state lines at the top show the change.
    Load();
  });
}

void DeliveriesDebugPanel::AddOptions() {
  KQStoryMissionService& service = Services::Need<KQStoryMissionService>();
  const ChainMissionProgress* chain = service.GetActiveChainMission();
  ActionOption(chain && chain->Data ? "Current: " + chain->Data->DesignNotes : "No Current Mission");
  if (chain) {
    // The window is reloaded before its DebugText is read, and that text is split into one row per
    // line.
    ReloadWindow();
    std::istringstream state(DeliveriesNavigatorWindow::DebugText);
    for (std::string line; std::getline(state, line);) ActionOption(line);
  }
  ActionOption(Separator);
  ChangeOption(
      "Clear All Delivery Data", [](auto& story) { story.Debug_StartFreshDeliverySaveFile(); }, true);
  ChangeOption("Restart Timer", [](auto& story) { story.Debug_ResetTimer(); });
  ChangeOption("Set Timer To One Minute Left",
               [](auto& story) { story.Debug_SetTimerToExpireInOneMinute(); });
  ChangeOption("Advance Task By 1", [](auto& story) { AdvanceTask(story, 1); });
  ChangeOption("Complete Task", [](auto& story) { AdvanceTask(story, std::numeric_limits<int16_t>::max()); });
  ActionOption(Separator);
  for (const auto& delivery : service.Debug_GetListOfAllDeliveries()) {
    ChangeOption(
        delivery->DesignNotes,
        [id = delivery->UniqueID](auto& story) { story.Debug_OverrideSetNewDelivery(id); }, true);
  }
}
