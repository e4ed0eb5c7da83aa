#pragma once

#include "guidance/narrative/NarrativeViewManager.h"
#include "guidance/story/CharacterChatView.h"
#include "presentation/controls/ClickyButton.h"
#include "presentation/popups/PopupController.h"

/// Popup layer of the chat pages. Pages are identified by their number of speech bubbles.
class DeliveryNarrativeOverlayController : public PopupController {
 public:
  static constexpr const char* ClassName = "DeliveryNarrativeOverlayController";
  /// Shows the page immediately. Returns null if there is no page for this number of speech bubbles.
  DeliveryCharacterChatPageView* DisplayPageView(size_t chatCount);
  void CleanUpFromSequence() { ClosePopup(); }

 protected:
  const char* GetClassName() const override { return ClassName; }
};

/// Plays the chats of deliveries. Exists only on the map.
class DeliveryNarrativeViewManager : public NarrativeViewManager<>, public IDeliveryNarrativeView {
 public:
  static constexpr const char* ClassName = "DeliveryNarrativeViewManager";
  /// Returns null if it doesn't exist.
  static DeliveryNarrativeViewManager* Instance() { return _instance.Get(); }
  /// Returns whether a chat is being played. False while it waits for popups to close.
  static bool IsActive() { return _instance && _instance->SequenceRunner && !_instance->_isCovered; }

  Handle<AnimatedDimmer> Dimmer;
  Handle<EngineObject> NextButtonContainer;
  Handle<ClickyButton> NextButton;
  Handle<DeliveryNarrativeOverlayController> Controller;
  /// Seconds between the dimmer's animation and the page.
  float TimeBeforeStartPageView = 0;

  void Describe(Fields& fields) override;
  /// Ends a running chat first. onDone only runs if this chat is played to its end.
  void RunNarrativeSequence(std::shared_ptr<NarrativeSequence> sequence, Action onDone);

  void DisplayCharacterChatViewPage(const std::vector<ChatViewData>& chats, Action doneAction) override;
  void RespondToSequenceIsDone(const ActiveSequencePtr& sequence) override;
  void CleanUpFromSequence(const ActiveSequencePtr& sequence) override;

 protected:
  void OnCreate() override;

 private:
  /// Popups would cover a chat. Does nothing if the runner has ended by then.
  Routine RunAfterPopups(std::shared_ptr<NarrativeSequenceRunner> runner, Action action);
  void ShowPage(const std::vector<ChatViewData>& chats, const Action& doneAction);

  static inline Handle<DeliveryNarrativeViewManager> _instance;
  bool _isCovered = false;
  Subscription _next;
};
