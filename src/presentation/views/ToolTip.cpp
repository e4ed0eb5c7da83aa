#include "presentation/views/ToolTip.h"

#include "engine/resources/ObjectLink.h"
#include "engine/widgets/Label.h"
#include "presentation/controls/ClickyButton.h"

namespace {
constexpr float PauseAfterClosing = 0.1f;
}

void ToolTip::Describe(Fields& fields) {
  fields("Animator", Animator);
  fields("DisplayTimeBeforeAutoDismiss", DisplayTimeBeforeAutoDismiss);
  fields("TextLabel", TextLabel, FieldRule::Required);
  fields("CloseButton", CloseButton);
  fields("ClosingAnimationTime", ClosingAnimationTime);
  fields("DisplayAnimationName", DisplayAnimationName);
  fields("CloseAnimationName", CloseAnimationName);
}

void ToolTip::SetUp() {
  if (std::exchange(_hasBeenSetUp, true) || !CloseButton) return;
  _closing = CloseButton->Clicked.Listen([this] { Dismiss(); });
}

void ToolTip::DisplayTriggered(const std::string& text) {
  if (!CloseIfAlreadyOpen()) DisplayToolTip(text);
}

void ToolTip::DisplayToolTip(const std::string& text) {
  SetUp();
  IsOpen = true;
  TextLabel->Text = text;
  Object().SetActive(true);
  if (Animator) Animator->Play(DisplayAnimationName);
  StartRoutine(CloseAfter(DisplayTimeBeforeAutoDismiss));
}

Routine ToolTip::CloseAfter(float seconds) {
  co_await Seconds(seconds);
  Dismiss();
}

void ToolTip::Dismiss() {
  if (!IsOpen) return;
  if (Animator) Animator->Play(CloseAnimationName);
  StartRoutine(HideAfter(ClosingAnimationTime + PauseAfterClosing));
}

Routine ToolTip::HideAfter(float seconds) {
  co_await Seconds(seconds);
  IsOpen = false;
  Object().SetActive(false);
}

bool ToolTip::CloseIfAlreadyOpen() {
  if (!IsOpen) return false;
  Dismiss();
  return true;
}
