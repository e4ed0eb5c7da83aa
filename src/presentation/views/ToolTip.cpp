/*
 * Opens, places and closes a speech bubble. Opening dismisses the bubble opened last, shows the
 * text and starts a timer that ends in the same closing path as the close button: play the closing
 * animation, wait, then deactivate the object. Each late frame recomputes the place from the
 * positions stored at creation, so that the bubble fits on the screen.
 */
#include "presentation/views/ToolTip.h"

#include "engine/resources/ObjectLink.h"
#include "engine/widgets/Label.h"
#include "presentation/controls/ClickyButton.h"

namespace {

constexpr float PauseAfterClosing = 0.1f;
/// Margin to the edge of the screen, and minimum distance of the tail to the edge of the bubble, in canvas
/// units.
constexpr float Margin = 6, TailRoom = 34;

/// Returns the offset that brings the range [`low`, `high`] within the limits [`lowest`, `highest`].
float OffsetIntoRange(float low, float high, float lowest, float highest) {
  // With limits 6 to 94, a range from -4 to 50 gives 10, and one from 60 to 100 gives -6. If both
  // ends stick out, only the low one is corrected.
  return low < lowest ? lowest - low : std::min(0.0f, highest - high);
}

}  // namespace

void ToolTip::Describe(Fields& fields) {
  fields("Animator", Animator);
  fields("DisplayTimeBeforeAutoDismiss", DisplayTimeBeforeAutoDismiss);
  fields("TextLabel", TextLabel, FieldRule::Required);
  fields("Paper", Paper, FieldRule::Required);
  fields("CloseButton", CloseButton);
  fields("RoomAbove", RoomAbove);
  fields("ClosingAnimationTime", ClosingAnimationTime);
  fields("DisplayAnimationName", DisplayAnimationName);
  fields("CloseAnimationName", CloseAnimationName);
}

void ToolTip::OnCreate() {
  _place = GetRect()->AnchoredPosition();
  _paperPlace = Paper->AnchoredPosition();
}

void ToolTip::ClampToScreen() {
  const EngineObject* screen = &Object();
  while (screen->Parent() && screen->Parent()->GetRect()) screen = screen->Parent();
  // Starts from the stored places on every call; otherwise the last frame's shift would count as
  // part of the layout and the bubble couldn't return.
  GetRect()->SetAnchoredPosition(_place);
  Paper->SetAnchoredPosition(_paperPlace);
  const Rect limits = screen->GetRect()->WorldRect(), paper = Paper->WorldRect();
  // If the explained element leaves the screen, the bubble leaves with it.
  if (!limits.Contains(Object().Parent()->GetTransform().Position().XY())) return;
  const Affine toWorld = Object().Parent()->GetTransform().ToWorld();
  const float unit = screen->GetTransform().WorldScale().X, margin = unit * Margin;
  const Vec2 way = toWorld.Inverse().ApplyDirection(
      {OffsetIntoRange(paper.X, paper.Right(), limits.X + margin, limits.Right() - margin),
       OffsetIntoRange(paper.Y, paper.Top(), limits.Y + margin, limits.Top() - unit * RoomAbove)});
  // Moves only the bubble until the tail reaches the bubble's edge, and then both.
  const float most = std::max(0.0f, Paper->Size().X / 2 - TailRoom);
  // With a width of 200, `most` is 66: a shift of 80 moves the bubble by 66 and the whole tooltip
  // by 14.
  const float ofPaper = std::clamp(way.X, -most, most);
  Paper->SetAnchoredPosition(_paperPlace + Vec2{ofPaper * (GetTransform().LocalScale().X < 0 ? -1 : 1), 0});
  GetRect()->SetAnchoredPosition(_place + Vec2{way.X - ofPaper, way.Y});
}

void ToolTip::SetUp() {
  // The flag makes sure that the click is listened to only once, however often the tooltip opens.
  if (std::exchange(_hasBeenSetUp, true) || !CloseButton) return;
  _closing = CloseButton->Clicked.Listen([this] { Dismiss(); });
}

void ToolTip::DisplayTriggered(const std::string& text) {
  if (!CloseIfAlreadyOpen()) DisplayToolTip(text);
}

void ToolTip::DisplayToolTip(const std::string& text) {
  SetUp();
  if (_latest && _latest != this) _latest->Dismiss();
  _latest = this;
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
  // By default 0.1 + 0.1 = 0.2 seconds, which leaves the closing animation time to play before the
  // object is deactivated.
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
