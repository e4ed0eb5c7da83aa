/*
 * Shows a toast for each completed mission that can be shown now and keeps the others in a queue.
 * Missions arrive through the subscription made in OnFrame and go to ShowMissionToast. A toast
 * closes itself when ToastDuration has passed after its opening animation, and DestroyPopup then
 * takes the next mission from the queue. Other code can also start the queue with
 * CheckCanShowToast and continue when that toast closes.
 */
#include "ui/popups/missions/ToastOverlayController.h"

#include <algorithm>

#include "context/KQConstants.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/story/StoryMissionService.h"
#include "ui/UiComponents.h"

void AddMissionPopups(ComponentClasses& classes) {
  classes.Add<DeliveryTaskToastPopup>();
  classes.Add<ToastOverlayController>();
}

void DeliveryTaskToastPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("DeliveryDescription", DeliveryDescription, FieldRule::Required);
  fields("SpineCharacter", SpineCharacter);
  fields("DeliveryTaskRewards", DeliveryTaskRewards);
}

void DeliveryTaskToastPopup::Populate(const MissionProgress& mission) {
  DeliveryDescription->Text = mission.Description().GetText();
  StoryMissionService& deliveries = Services::Need<StoryMissionService>();
  // Null without an active chain. The reward view then gets an empty list and the character is
  // hidden.
  const ChainMissionProgress* chain = deliveries.GetActiveChainMission();
  // Only deliveries have rewards and a character here.
  const bool isDelivery = chain && std::ranges::any_of(chain->ProgressesList, [&](const auto& task) {
                            return task && task->UniqueId() == mission.UniqueId();
                          });
  if (DeliveryTaskRewards) {
    const auto rewards = isDelivery ? deliveries.GetRewardsForMission(mission) : std::vector<RewardGrant>();
    DeliveryTaskRewards->Populate(rewards, true, true);
  }
  if (!SpineCharacter) return;
  const bool hasCharacter = isDelivery && chain->Data && chain->Data->CharacterData;
  SpineCharacter->Object().SetActive(hasCharacter);
  if (hasCharacter) SpineCharacter->InitializeWithDisplayData(*chain->Data->CharacterData);
}

void ToastOverlayController::Describe(Fields& fields) {
  PopupController::Describe(fields);
  fields("ToastDuration", ToastDuration);
}

void ToastOverlayController::LoadAtAwake() {
  // Only one layer may exist. A later one destroys itself before the base class sets it up, and
  // _instance keeps pointing to the first.
  if (_instance) return Object().Destroy();
  PopupController::LoadAtAwake();
  _instance = this;
}

void ToastOverlayController::OnFirstFrame() {
  // A duplicate skipped the base class in LoadAtAwake, so it must skip it here too.
  if (_instance == this) PopupController::OnFirstFrame();
}

// Subscribes here, because the mission services are created after this layer.
void ToastOverlayController::OnFrame() {
  // Once the subscription is held, the search stops; subscribing again each frame would be wasted
  // work.
  auto* missions = _completed ? nullptr : Services::Get<KQMissionLifecycle>();
  if (!missions) return;
  _completed = missions->MissionCompleted.Listen([this](const auto& mission) { ShowMissionToast(mission); });
}

void ToastOverlayController::ShowMissionToast(MissionProgressPtr mission) {
  if (!mission) return;
  // Missions keep their order: while others wait, a new one goes to the end of the queue even if a
  // toast could be shown now.
  if (_queue.empty() && CanShowToast()) return DisplayMissionToast(*mission, nullptr);
  _queue.push_back(std::move(mission));
}

bool ToastOverlayController::CanShowToast() const {
  return !GetActivePopup() && GetEngine().GetScenes().Active().Name == KQConstants::MapSceneName;
}

bool ToastOverlayController::CheckCanShowToast(Action onClosed) {
  if (_queue.empty() || !CanShowToast()) return false;
  // The pointer returned by TakeNextMission lives until the end of this statement, so the
  // reference stays valid during the call.
  DisplayMissionToast(*TakeNextMission(), std::move(onClosed));
  return true;
}

MissionProgressPtr ToastOverlayController::TakeNextMission() {
  // The queue must not be empty here; both callers check it first.
  MissionProgressPtr next = std::move(_queue.front());
  _queue.pop_front();
  return next;
}

void ToastOverlayController::DisplayMissionToast(const MissionProgress& mission, Action onClosed) {
  auto* toast = dynamic_cast<DeliveryTaskToastPopup*>(MakePopupPrefab("DeliveryTaskCompletePopup"));
  // Without a toast, the caller continues immediately.
  if (!toast) return SafeInvoke(onClosed);
  toast->Populate(mission);
  // The toast may be destroyed before the delay ends, so it is held by a handle. onClosed runs
  // even then, because the caller may be waiting for it.
  toast->OnOpenCompletion.ListenForever([this, toast = Handle<Popup>(toast), onClosed = std::move(onClosed)] {
    Delay(
        [this, toast, onClosed] {
          if (toast) toast->Close();
          SafeInvoke(onClosed);
        },
        ToastDuration);
  });
  ShowPopup(toast, false);
}

void ToastOverlayController::DestroyPopup(Popup& popup) {
  // The base class goes first, because CanShowToast returns false while a popup is still active.
  PopupController::DestroyPopup(popup);
  if (!_queue.empty() && CanShowToast()) DisplayMissionToast(*TakeNextMission(), nullptr);
}
