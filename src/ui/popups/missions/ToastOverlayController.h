#pragma once

#include <deque>

#include "guidance/missions/IMissionService.h"
#include "presentation/popups/PopupController.h"
#include "presentation/skeletons/StaticSpineCharacter.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "ui/rewards/RewardableItemGroupView.h"

/// Announces a completed mission and disappears automatically.
class DeliveryTaskToastPopup : public Popup {
 public:
  static constexpr const char* ClassName = "DeliveryTaskToastPopup";
  Handle<Label> DeliveryDescription;
  /// Optional: the delivery's character.
  Handle<StaticSpineCharacter> SpineCharacter;
  Handle<RewardableItemGroupView> DeliveryTaskRewards;

  void Describe(Fields& fields) override;
  void Populate(const MissionProgress& mission);
};

/// A separate popup layer for short messages about completed missions. Shows them only on the map and one at
/// a time; others wait. Of the messages that are waiting when the map opens, only the first is shown.
/// Persists across scenes.
class ToastOverlayController : public PopupController {
 public:
  static constexpr const char* ClassName = "ToastOverlayController";
  static ToastOverlayController* Instance() { return _instance.Get(); }

  /// Seconds after the opening animation.
  float ToastDuration = 2;

  void Describe(Fields& fields) override;
  /// Shows the message immediately or queues it.
  void ShowMissionToast(MissionProgressPtr mission);
  /// Shows the first waiting message. onClosed runs when it closes. Returns false if no message is waiting or
  /// none can be shown now.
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
