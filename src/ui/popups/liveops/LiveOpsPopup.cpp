/*
 * Fills the parts shared by event messages and keeps them current while the popup is open.
 * Populate stores the tracker and the prompt, which the other methods use to identify the event
 * and fetch its latest state. OnFrame closes the popup once the event is over or its prompt is
 * spent, and otherwise refreshes the countdown. Button taps go through DoAction, and Close reports
 * to LiveOpsManager before the popup itself closes.
 */
#include "ui/popups/liveops/LiveOpsPopup.h"

#include "context/KQAnalyticsOptions.h"
#include "context/KQTimeUtils.h"
#include "engine/resources/ObjectLink.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/player/LiveOpsTrackingData.h"
#include "ui/popups/liveops/LiveOpsPlacement.h"

void LiveOpsPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("Title", Title);
  fields("Description", Description);
  fields("TimerContainer", TimerContainer);
  fields("TimerLabel", TimerLabel);
}

bool LiveOpsPopup::Populate(const LiveOpsEventTracker& tracker,
                            const std::shared_ptr<LiveOpsPrompt>& prompt) {
  // Stored before the check, so that Id() names the right event even if Populate fails and the
  // caller closes the popup.
  _tracker = tracker;
  _prompt = prompt;
  const auto simple = std::dynamic_pointer_cast<SimpleLiveOpsPrompt>(prompt);
  if (!simple) return false;
  if (Title) {
    Title->Text = simple->Title.GetText();
    const Handle<EngineObject> ribbon = Title->Object().Parent();
    ribbon->SetActive(!Title->Text.empty());
    MoveByPlacement(ribbon, simple->Title.OptionalPlacement);
  }
  if (Description) {
    Description->Text = simple->Description.GetText();
    MoveByPlacement(Description, simple->Description.OptionalPlacement);
  }
  if (CloseButton) CloseButton->Object().SetActive(simple->XButton.has_value());
  // Concerns only the back key: it works if there is an XButton or if the prompt isn't of the
  // non-closeable kind.
  _isCloseable = simple->XButton || !std::dynamic_pointer_cast<NonCloseableLiveOpsPrompt>(prompt);
  if (const auto timer = tracker.Profile->GetExtension<TimedLiveOpsExtension>(tracker.Id)) {
    _usesLongFormat = timer->ShouldUseLongDaysFormat;
    _usesHoursFormat = timer->ShouldUseHoursFormat;
    TextBeforeTimer = timer->OptionalBeforeTimerText.GetText();
  }
  return true;
}

LiveOpsEventTracker LiveOpsPopup::GetTracker() const {
  LiveOpsEventTracker now = Services::Need<LiveOpsManager>().GetTracker(_tracker.Id);
  if (!now.Data) now.Data = _tracker.Data;
  return now;
}

// Sends the analytics event for a dismissal by the player. Code that closes the popup for other
// reasons calls Close directly and sends none.
void LiveOpsPopup::Back() {
  AnalyticsEventService::Send(KQAnalyticsEventOptions::MessagesClose,
                              {{KQAnalyticsParameterOptions::MessageId, Id().Key}});
  Close();
}

void LiveOpsPopup::Close() {
  Services::Need<LiveOpsManager>().DidClose(Id());
  Popup::Close();
}

void LiveOpsPopup::DoAction(const std::shared_ptr<LiveOpsPromptAction>& action) {
  if (!action) return Back();
  _hasActed = true;
  // The action may answer when the popup is already gone, so the callback holds a handle and
  // checks it.
  action->StartAction(GetTracker(), [popup = Handle(this)](bool closes) {
    if (popup && closes) popup->Close();
  });
}

void LiveOpsPopup::OnFrame() {
  // Another device may have taken the rewards of a button.
  const auto isOver = [this] {
    return Services::Need<LiveOpsManager>().IsEventInvalidated(Id()) ||
           (!_hasActed && _prompt && _prompt->IsSpent(GetTracker()));
  };
  if (AllowInvalidationToAutoDimissPopup && isOver()) {
    // During the opening or closing animation nothing happens, and the check is repeated on the
    // next frame.
    if (!IsOpening && !IsClosing) Close();
    return;
  }
  if (!TimerContainer || !TimerLabel) return;
  const std::string left = TimeLeft();
  TimerContainer->SetActive(!left.empty());
  TimerLabel->Object().SetActive(!left.empty());
  if (!left.empty()) SetTimerLabel(left);
}

std::string LiveOpsPopup::TimeLeft() const {
  const LiveOpsEventTracker now = GetTracker();
  const int64_t end = now.Data ? now.Data->GetInvalidationTime(*now.Profile) : 0;
  const int64_t left = end - TimeUtils::GetTimeNowInMilliseconds();
  // An end of 0 means that the event has no countdown. OnFrame hides the timer for the empty text.
  if (end <= 0 || left <= 0) return "";
  return _usesLongFormat || _usesHoursFormat ? KQTimeUtils::GetLongFormat(_usesHoursFormat, left)
                                             : KQTimeUtils::GetShortFormat(left);
}

void LiveOpsPopup::SetTimerLabel(const std::string& timer) {
  const std::string text = TextBeforeTimer.empty() ? timer : TextBeforeTimer + " " + timer;
  // Runs on each frame, so an unchanged text skips the measuring below.
  if (text == TimerLabel->Text) return;
  TimerLabel->Text = text;
  // A text that doesn't even fit in small letters widens the container, at most to the width of the window.
  RectTransform& container = *TimerContainer->GetRect();
  const Vec2 size = container.Size();
  const float room = TimerLabel->Object().GetRect()->Size().X;
  const float needed = TimerLabel->PreferredSize(0).X;
  // Compares the width at the smallest letter size with the room. With a room of 200, a size of 40
  // and a smallest size of 20, a needed width of 400 still fits, but 500 doesn't. A container of
  // 260 then grows to 500 + 260 - 200 = 560, or to its parent's width if that is less. It is never
  // made narrower.
  if (needed * TimerLabel->Style.SmallestSize <= room * TimerLabel->Style.Size) return;
  const float widest = TimerContainer->Parent()->GetRect()->Size().X;
  container.SetSize({std::max(size.X, std::min(needed + size.X - room, widest)), size.Y});
}
