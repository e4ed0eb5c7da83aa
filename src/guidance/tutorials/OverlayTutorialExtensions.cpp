/*
 * Carries out tutorial steps that show something over the screen. Start passes the configured data
 * to the view manager and reports completion through done: at once for cutouts, arrows and hands,
 * after the character has appeared for a banner, and on a press for a button. The Cleanup
 * overrides close what was shown, accept a missing view manager and finish with the base class.
 */
#include "guidance/tutorials/OverlayTutorialExtensions.h"

#include "framework/core/SafeInvoke.h"
#include "guidance/tutorials/TutorialOverlayController.h"
#include "level/engine/board/SquareLayout.h"

void AreaShowcaseTutorialExtension::Describe(Fields& fields) {
  TutorialExtension::Describe(fields);
  fields("ShowcaseAreaList", ShowcaseAreaList);
}

void AreaShowcaseTutorialExtension::Start(TutorialTriggerExecutionData&, Action done) {
  TutorialOverlayController* overlay = ViewManager->GetOverlayController();
  // Without an overlay no cutouts are prepared, but the step still completes.
  if (overlay) overlay->PrepareVignetteCutouts(ShowcaseAreaList);
  SafeInvoke(done);
}

void BannerTutorialExtension::Describe(Fields& fields) {
  TutorialExtension::Describe(fields);
  fields("Placement", Placement);
  fields("CharacterChatData", CharacterChatData);
}

void BannerTutorialExtension::Start(TutorialTriggerExecutionData&, Action done) {
  // The popup runs done once it has opened. With a null result there is no popup to do that, so
  // the step completes here instead.
  if (!ViewManager->ShowDirectivePopup(CharacterChatData, done, Placement)) SafeInvoke(done);
}

void BannerTutorialExtension::Cleanup(bool isAnimated) {
  if (ViewManager) ViewManager->CloseTutorialDirectivePopup();
  TutorialExtension::Cleanup(isAnimated);
}

void ButtonTutorialExtension::Describe(Fields& fields) {
  TutorialExtension::Describe(fields);
  fields("DelayBeforeAppearance", DelayBeforeAppearance);
  fields("Text", Text);
  fields("Placement", Placement);
}

void ButtonTutorialExtension::Start(TutorialTriggerExecutionData&, Action done) {
  // Capturing self keeps this step alive until the delay is over, since the action uses its
  // members.
  ViewManager->StartDelayedAction(DelayBeforeAppearance, [this, self = shared_from_this(), done] {
    // The tutorial may have ended meanwhile.
    if (!ViewManager) return;
    ExitButton = ViewManager->ShowExitConditionButton(done, Text, Placement);
    // Without a button nobody could press it, so the step completes instead of waiting for a tap.
    if (!ExitButton) SafeInvoke(done);
  });
}

void ButtonTutorialExtension::Cleanup(bool isAnimated) {
  // Clearing the handle first makes IsButtonClickable false and turns a later ForceButtonClick
  // into a no-op.
  ExitButton = nullptr;
  if (ViewManager) ViewManager->CloseExitConditionButton();
  TutorialExtension::Cleanup(isAnimated);
}

void ButtonTutorialExtension::ForceButtonClick() {
  // The handle is emptied before the press, so a second call does nothing, even if it comes from
  // within the button's action.
  const Handle button = std::exchange(ExitButton, nullptr);
  if (button) button->Invoke();
}

// Direction and type are kept as text here. GetDirection and GetType interpret them on each call.
void EmphasisComponent::Describe(Fields& fields) {
  fields("SquareDirectionToPoint", SquareDirectionToPoint);
  fields("Type", Type);
  fields("Placement", Placement);
}

int EmphasisComponent::GetDirection() const {
  static constexpr const char* Names[] = {"TopLeft",     "Left",  "BottomLeft", "Bottom",
                                          "BottomRight", "Right", "TopRight",   "Top"};
  // The index in the table is the result, so the order must match the numbers of
  // `SquareDirection`. For example, "Left" gives 1 and "Bottom" gives 3, while an empty or unknown
  // name gives Top.
  const auto* found = std::ranges::find(Names, SquareDirectionToPoint);
  return found == std::end(Names) ? SquareDirection::Top : static_cast<int>(found - Names);
}

void EmphasisComponentTutorialExtension::Describe(Fields& fields) {
  TutorialExtension::Describe(fields);
  fields("Components", Components);
}

void EmphasisComponentTutorialExtension::Start(TutorialTriggerExecutionData&, Action done) {
  IEmphasisComponentDisplay* display = ViewManager->GetEmphasisComponentDisplay();
  for (const EmphasisComponent& component : Components) {
    if (!display) break;
    if (component.GetType() == EmphasisComponent::ComponentType::Arrow) {
      display->ShowArrow(component.Placement, component.GetDirection());
    } else {
      // No click action is passed, so this step doesn't wait for a tap on the hand.
      display->ShowPointerWithOptionalClick(component.Placement, AnimatedTutorialPointer::State::Pointing,
                                            nullptr);
    }
  }
  SafeInvoke(done);
}

void EmphasisComponentTutorialExtension::Cleanup(bool isAnimated) {
  IEmphasisComponentDisplay* display = ViewManager ? ViewManager->GetEmphasisComponentDisplay() : nullptr;
  // A step without components has shown nothing, so it leaves the display's arrows and pointers
  // alone.
  if (display && !Components.empty()) {
    display->CleanUpArrows();
    display->CleanUpPointers();
  }
  TutorialExtension::Cleanup(isAnimated);
}
