#pragma once

#include <deque>

#include "guidance/missions/IMissionService.h"
#include "presentation/popups/PopupController.h"
#include "presentation/skeletons/StaticSpineCharacter.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "ui/rewards/RewardableItemGroupView.h"

/// Says that a task is done, and goes by itself.
class DeliveryTaskToastPopup : public Popup {
 public:
  static constexpr const char* ClassName = "DeliveryTaskToastPopup";
  Handle<Label> DeliveryDescription;
  /// The delivery's character; optional.
  Handle<StaticSpineCharacter> SpineCharacter;
  Handle<RewardableItemGroupView> DeliveryTaskRewards;

  void Describe(Fields& fields) override;
  void Populate(const MissionProgress& mission);
};

/// A layer of its own for short notes about missions that are done. They are seen on the map only, one at a
/// time: what is done elsewhere waits. Lives across scenes.
class ToastOverlayController : public PopupController {
 public:
  static constexpr const char* ClassName = "ToastOverlayController";
  static ToastOverlayController* Instance() { return _instance.Get(); }

  /// In seconds, once it has opened.
  float ToastDuration = 2;

  void Describe(Fields& fields) override;
  /// At once, or when its turn comes.
  void ShowMissionToast(MissionProgressPtr mission);
  /// Shows the first one that waits; the action runs when it closes. False: none is shown.
  bool CheckCanShowToast(Action onClosed);
  void ClearToastQueue() { _queue.clear(); }

  void DestroyPopup(Popup& popup) override;
  void PlayPopupOpenAudio() override {}
  void PlayPopupCloseAudio() override {}

 protected:
  void LoadAtAwake() override;
  const char* GetClassName() const override { return ClassName; }
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  bool CanShowToast() const;
  void DisplayMissionToast(const MissionProgress& mission, Action onClosed);
  MissionProgressPtr TakeNextMission();

  static inline Handle<ToastOverlayController> _instance;
  std::deque<MissionProgressPtr> _queue;
  Subscription _completed;
};
