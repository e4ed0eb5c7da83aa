/*
 * Runs the steps of a tutorial that wait for the player, either through a popup or through a
 * pointing hand. The general `Start` unpacks the trigger data and view manager, then calls the
 * `Start` of the concrete extension with the action that reports completion. `Cleanup` drops the
 * references to the view manager, popup or hand, so that the next run of the reused object begins
 * empty.
 */
#include "guidance/tutorials/TutorialExtension.h"

#include "framework/core/SafeInvoke.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "presentation/views/CoversRect.h"

void TutorialExtension::Start(const StartExtensionData& data) {
  const auto* own = dynamic_cast<const StartTutorialExtensionData*>(&data);
  auto* view = dynamic_cast<ITutorialViewManager*>(data.View);
  // Without usable data the step reports completion at once, so the sequence goes on.
  if (!own || !own->Trigger || !view) return SafeInvoke(data.DoneAction);
  ViewManager = view;
  Start(*own->Trigger, data.DoneAction);
}

void PopupTutorialExtension::Describe(Fields& fields) {
  TutorialExtension::Describe(fields);
  fields("Identifier", Identifier);
}

void PopupTutorialExtension::Start(TutorialTriggerExecutionData&, Action done) {
  if (!Identifier.empty()) Popup = StartPopup(done);
  // Covers both an empty identifier and a popup that could not be created; nobody would call
  // `done` otherwise.
  if (!Popup) SafeInvoke(done);
}

void PopupTutorialExtension::Cleanup(bool isAnimated) {
  TutorialExtension::Cleanup(isAnimated);
  Popup = nullptr;
}

void PopupTutorialExtension::ForceButtonClick() {
  // The member is emptied before closing, so code that runs during `Close` no longer finds the
  // popup here.
  const Handle popup = std::exchange(Popup, nullptr);
  if (popup) popup->Close();
}

bool PopupTutorialExtension::IsButtonClickable() const {
  return Popup && !Popup->IsOpening && !Popup->IsClosing;
}

void PointerInteractiveTutorialExtension::Describe(Fields& fields) {
  TutorialExtension::Describe(fields);
  fields("PointerState", PointerState);
}

void PointerInteractiveTutorialExtension::Cleanup(bool isAnimated) {
  TutorialExtension::Cleanup(isAnimated);
  Pointer = nullptr;
  _pointerButtonClickAction = nullptr;
}

void PointerInteractiveTutorialExtension::ShowPointer(Vec3 location, Vec2 size, Action onClick) {
  TutorialOverlayController* overlay = ViewManager ? ViewManager->GetOverlayController() : nullptr;
  // The same action serves a real tap and `ForceButtonClick`. It holds a handle to the overlay,
  // which is tested again when the action runs, as the overlay may be gone by then.
  _pointerButtonClickAction = [overlay = Handle(overlay), onClick = std::move(onClick)] {
    if (overlay) overlay->CleanUpPointers();
    SafeInvoke(onClick);
  };
  Pointer =
      overlay ? overlay->ShowPointerWithOptionalClick(location, size, PointerState, _pointerButtonClickAction)
              : nullptr;
  if (!Pointer) TutorialViewManager::ForceQuitTutorial();
}

void PointerInteractiveTutorialExtension::ShowPointer(const RectTransform& target, Action onClick,
                                                      float sizeFactor) {
  const Rect seen = target.WorldRect();
  ShowPointer(seen.Center(), seen.Size(), std::move(onClick));
  // The first overload may have failed and ended the tutorial, hence the test.
  if (Pointer) Pointer->Object().AddComponent<CoversRect>().Follow(target, sizeFactor);
}

void PointerInteractiveTutorialExtension::ForceButtonClick() {
  Pointer = nullptr;
  // Taking the action out first keeps it alive while it runs, even if it leads to `Cleanup`, and a
  // second forced click does nothing.
  SafeInvoke(std::exchange(_pointerButtonClickAction, nullptr));
}

bool PointerInteractiveTutorialExtension::IsButtonClickable() const {
  return Pointer && Pointer->PointerButton && Pointer->PointerButton->IsRunning();
}
