#pragma once

#include "guidance/narrative/NarrativeViewManager.h"
#include "guidance/story/CharacterChatView.h"
#include "presentation/controls/ClickyButton.h"
#include "presentation/popups/PopupController.h"

/// The layer of the chat pages. They are known by the number of their bubbles.
class DeliveryNarrativeOverlayController : public PopupController {
 public:
  static constexpr const char* ClassName = "DeliveryNarrativeOverlayController";
  /// Shown at once. Null for any other number than 1, 2 and 3.
  DeliveryCharacterChatPageView* DisplayPageView(size_t chatCount);
  void CleanUpFromSequence() { ClosePopup(); }

 protected:
  const char* GetClassName() const override { return ClassName; }
};

/// Plays the chats of the deliveries over the map. There is one at a time.
class DeliveryNarrativeViewManager : public NarrativeViewManager<>, public IDeliveryNarrativeView {
 public:
  static constexpr const char* ClassName = "DeliveryNarrativeViewManager";
  /// Null where there is none.
  static DeliveryNarrativeViewManager* Instance() { return _instance.Get(); }
  /// Somebody speaks to the player.
  static bool IsActive() { return _instance && _instance->SequenceRunner; }

  Handle<AnimatedDimmer> Dimmer;
  Handle<EngineObject> NextButtonContainer;
  Handle<ClickyButton> NextButton;
  Handle<DeliveryNarrativeOverlayController> Controller;
  /// After the dimmer, in seconds.
  float TimeBeforeStartPageView = 0;

  void Describe(Fields& fields) override;
  /// Ends one that still runs. The action runs when all was said.
  void RunNarrativeSequence(std::shared_ptr<NarrativeSequence> sequence, Action onDone);

  void DisplayCharacterChatViewPage(const std::vector<ChatViewData>& chats, Action doneAction) override;
  void RespondToSequenceIsDone(const ActiveSequencePtr& sequence) override;
  void CleanUpFromSequence(const ActiveSequencePtr& sequence) override;

 protected:
  void OnCreate() override;

 private:
  void ShowPage(const std::vector<ChatViewData>& chats, const Action& doneAction);

  static inline Handle<DeliveryNarrativeViewManager> _instance;
  Subscription _next;
};
