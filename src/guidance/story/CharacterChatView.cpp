/*
 * Shows a popup page of speech bubbles that are created once, filled with chat data and revealed
 * in turn by a routine. DisplayChats starts a page, and Close stops the reveal, fades the bubbles
 * out together and then closes the popup. The page's done action waits until DidClose.
 */
#include "guidance/story/CharacterChatView.h"

#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/SafeInvoke.h"

void CharacterChatView::Describe(Fields& fields) {
  fields("Animate", Animate, FieldRule::Required);
  fields("ChatViewCloseAnimationName", ChatViewCloseAnimationName);
  fields("Text", Text, FieldRule::Required);
  fields("ViewToFlip", ViewToFlip, FieldRule::Required);
  fields("Character", Character, FieldRule::Required);
}

void CharacterChatView::Populate(const ChatViewData& chat) {
  Character->InitializeWithDisplayData(chat.CharacterDisplayData);
  Text->Text = chat.Text.GetText();
  SetMirrored(chat.ShouldFlip);
}

// The text is inside the mirrored object, so it is mirrored back.
void CharacterChatView::SetMirrored(bool isMirrored) {
  const Vec3 scale{isMirrored ? -1.0f : 1.0f, 1, 1};
  ViewToFlip->GetTransform().SetLocalScale(scale);
  Text->GetTransform().SetLocalScale(scale);
}

void CharacterChatView::AnimateClosing() {
  Animate->Play(ChatViewCloseAnimationName);
}

void CharacterChatView::Clean() {
  Text->Text.clear();
  SetMirrored(false);
}

void DeliveryCharacterChatPageView::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("CharacterChatExample", CharacterChatExample, FieldRule::Required);
  fields("ChatViewLocations", ChatViewLocations, FieldRule::Required);
  fields("TimeBetweenChatDisplay", TimeBetweenChatDisplay);
  fields("TimeBetweenLastChatAndButtonDisplays", TimeBetweenLastChatAndButtonDisplays);
  fields("TimeCharacterChatAnimationFadeOut", TimeCharacterChatAnimationFadeOut);
}

void DeliveryCharacterChatPageView::SetUpInitialViews() {
  // Existing bubbles are reused, so showing another page does not add a second set at the same
  // locations.
  if (!_chatViews.empty() || !CharacterChatExample) return;
  for (const auto& location : ChatViewLocations) {
    EngineObject& bubble = HelperEngine::MakeFromPrefab(*CharacterChatExample, &location->Object(), true);
    bubble.SetActive(false);
    _chatViews.push_back(bubble.GetComponent<CharacterChatView>());
  }
}

void DeliveryCharacterChatPageView::DisplayChats(Action showCloseButton, std::vector<ChatViewData> chats,
                                                 Action pageDoneAction) {
  SetUpInitialViews();
  // The shorter list sets the count, so neither is read past its end.
  const size_t count = std::min(chats.size(), _chatViews.size());
  for (size_t i = 0; i < count; ++i) _chatViews[i]->Populate(chats[i]);
  _pageDoneAction = std::move(pageDoneAction);
  _isLeaving = false;
  StartRoutine(AnimateInChats(std::move(showCloseButton)));
}

Routine DeliveryCharacterChatPageView::AnimateInChats(Action showCloseButton) {
  for (size_t i = 0; i < _chatViews.size(); ++i) {
    // The first bubble appears at once. With a delay of 0.5 seconds, three bubbles appear at 0,
    // 0.5 and 1 second.
    if (i > 0) co_await Seconds(TimeBetweenChatDisplay);
    _chatViews[i]->Object().SetActive(true);
  }
  co_await Seconds(TimeBetweenLastChatAndButtonDisplays);
  SafeInvoke(showCloseButton);
}

void DeliveryCharacterChatPageView::Close() {
  // Repeated calls do nothing until DisplayChats resets the flag, so the fade-out is not
  // restarted.
  if (std::exchange(_isLeaving, true)) return;
  // Without this, the reveal could go on showing bubbles, or the close button, during the
  // fade-out.
  StopRoutines();
  if (!IsRunning()) return Popup::Close();
  StartRoutine(AnimateOutChats());
}

Routine DeliveryCharacterChatPageView::AnimateOutChats() {
  for (const auto& bubble : _chatViews) {
    // Closing early can leave bubbles that have not appeared yet, and these need no closing
    // animation.
    if (bubble->IsRunning()) bubble->AnimateClosing();
  }
  co_await Seconds(TimeCharacterChatAnimationFadeOut);
  for (const auto& bubble : _chatViews) {
    bubble->Object().SetActive(false);
    // The text is cleared after the wait, because it must stay visible during the fade-out.
    bubble->Clean();
  }
  Popup::Close();
}

void DeliveryCharacterChatPageView::DidClose() {
  Popup::DidClose();
  // The member is emptied before the call, so the action runs once per page and may itself store a
  // new one through DisplayChats.
  SafeInvoke(std::exchange(_pageDoneAction, nullptr));
}
