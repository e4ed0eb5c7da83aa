/*
 * Manages what a tutorial draws over the game: the dimmed plane with its cutouts, the speech
 * popup, exit buttons, pointing hands and arrows. Hands, arrows and exit buttons are copies of
 * example objects that are placed and activated on request. Hands and arrows live in containers
 * that are emptied as a whole, while exit buttons are tracked in `_exitButtons`. On each late
 * frame the overlay's layer is matched to the active popup and the speech popup is kept away from
 * the cutouts. Most parts are optional, and a missing one turns its calls into no-ops or null
 * results.
 */
#include "guidance/tutorials/TutorialOverlayController.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "guidance/tutorials/EmphasisPositionController.h"
#include "guidance/tutorials/TutorialDirectivePopup.h"
#include "level/engine/board/SquareLayout.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"

namespace {

const Logger logger("TutorialOverlayController");

/// Direction codes are anticlockwise from the upper left. The arrow's picture points to the left.
float GetDegreesRotationForArrowFromDirection(int direction) {
  constexpr int all = SquareDirection::MaxDirections;
  // Counts steps of 45 degrees from `Left`: `Left` itself gives 0 and the next code 45. Adding
  // `all` before the remainder keeps it from going negative for codes below `Left`. Codes out of
  // range leave the arrow unrotated.
  return direction >= 0 && direction < all ? (direction - SquareDirection::Left + all) % all * 45.0f : 0;
}

// Spares the example, since later copies are made from it and it may sit in the same container.
void DestroyAllBut(const Handle<EngineObject>& container, const EngineObject* example) {
  if (!container) return;
  // Works on its own copy of the list, so destroying children can't disturb the loop.
  const std::vector<EngineObject*> made = container->Children();
  for (EngineObject* object : made) {
    if (object != example) object->Destroy();
  }
}

}  // namespace

void TutorialOverlayController::Describe(Fields& fields) {
  PopupController::Describe(fields);
  fields("TutorialOverlayCanvas", TutorialOverlayCanvas);
  fields("Blocker", Blocker);
  fields("CutoutPlane", CutoutPlane);
  fields("ExitButtonTemplate", ExitButtonTemplate);
  fields("PointerContainer", PointerContainer);
  fields("ExamplePointer", ExamplePointer);
  fields("ArrowContainer", ArrowContainer);
  fields("ExampleArrow", ExampleArrow);
}

void TutorialOverlayController::LoadAtAwake() {
  Dimmer = nullptr;
  PopupController::LoadAtAwake();
  // Gives the cutout plane the popups' default animation duration, so that dimming and popups keep
  // the same pace.
  if (CutoutPlane) CutoutPlane->Prepare(Popup::DefaultAnimationDuration);
}

// Dimming

void TutorialOverlayController::SetBlocker(bool isUp) {
  if (Blocker) Blocker->SetActive(isUp);
}

void TutorialOverlayController::DisplayVignetteWithPlacements() {
  if (CutoutPlane) CutoutPlane->AnimateVignetteIn();
}

void TutorialOverlayController::HideVignette() {
  if (CutoutPlane) CutoutPlane->AnimateVignetteOut();
}

// Adds one cutout per placement and removes none. Without a cutout plane the placements are
// ignored.
void TutorialOverlayController::PrepareVignetteCutouts(const std::vector<AdvancePlacement>& places) {
  for (const AdvancePlacement& place : places) {
    EngineObject* hole = CutoutPlane ? CutoutPlane->MakeCutout() : nullptr;
    if (hole) EmphasisPositionController::MovePosition(hole->MakeRect(), &place, false, true);
  }
}

void TutorialOverlayController::EnsureTutorialOverlayRelationToPopups(bool isInFront) {
  if (TutorialOverlayCanvas)
    TutorialOverlayCanvas->LayerName = isInFront ? "Tutorial_Overlay" : "Game_Overlay";
}

// Clears hands, arrows, speech, dimming and the blocker. Exit buttons are not included;
// `CloseExitConditionButton` removes those.
void TutorialOverlayController::Cleanup() {
  CleanUpPointers();
  CleanUpArrows();
  CloseTutorialDirectivePopup();
  HideVignette();
  SetBlocker(false);
}

// Speech popup and exit buttons

TutorialDirectivePopup* TutorialOverlayController::ShowDirectivePopup(const ChatViewData& chat,
                                                                      Action onOpened,
                                                                      const AdvancePlacement& placement) {
  auto* popup = dynamic_cast<TutorialDirectivePopup*>(MakePopupPrefab("TutorialDirectivePopup"));
  if (!popup) return nullptr;
  // Filling the popup before it is shown makes sure that `onOpened` is registered when the opening
  // completes.
  popup->Populate(chat, std::move(onOpened), placement);
  ShowPopup(popup, true);
  return popup;
}

void TutorialOverlayController::CloseTutorialDirectivePopup() {
  ClosePopup();
}

void TutorialOverlayController::OnLateFrame() {
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  const Popup* popup = popups ? popups->GetActivePopup() : nullptr;
  // The overlay stays in front if there is no active popup or if that popup is `PopupBelow`. Any
  // other popup moves the overlay to the game layer.
  EnsureTutorialOverlayRelationToPopups(!popup || PopupBelow == popup);
  auto* speech = dynamic_cast<TutorialDirectivePopup*>(GetActivePopup());
  if (!speech || !CutoutPlane) return;
  // Collected anew each time, because cutouts can move or disappear while the speech popup is
  // open. Handles that have become empty are skipped.
  std::vector<Rect> shown;
  for (const auto& hole : CutoutPlane->Cutouts) {
    if (hole) shown.push_back(hole->MakeRect().WorldRect());
  }
  speech->KeepClearOf(shown);
}

void TutorialOverlayController::DestroyPopup(Popup& popup) {
  CleanCompletions(&popup);
  PopupController::DestroyPopup(popup);
}

void TutorialOverlayController::PlayPopupOpenAudio() {
  BaseAudioManager::PlayAudio("tutorial_open");
}

Button* TutorialOverlayController::DisplayExitConditionButton(Action onPress, const LocalizedText& text,
                                                              const AdvancePlacement& placement) {
  if (!ExitButtonTemplate) return nullptr;
  EngineObject& made = ExitButtonTemplate->Instantiate(&Object());
  // Recorded right away, so that the copy can be removed later even if it turns out to have no
  // `ClickyButton` and null is returned.
  _exitButtons.push_back(&made);
  made.SetActive(true);
  if (auto* label = made.GetComponentInChildren<Label>()) label->Text = text.GetText();
  EmphasisPositionController::MovePosition(made.MakeRect(), &placement, true, false);
  auto* button = made.GetComponentInChildren<ClickyButton>();
  if (button) button->Clicked.ListenForever([onPress = std::move(onPress)] { SafeInvoke(onPress); });
  return button;
}

void TutorialOverlayController::CloseExitConditionButton() {
  // The list is emptied before the buttons are destroyed, so a repeated call finds nothing left to
  // do. Buttons that are already gone are skipped.
  for (const auto& button : std::exchange(_exitButtons, {})) {
    if (button) button->Destroy();
  }
}

// Hands and arrows

AnimatedTutorialPointer* TutorialOverlayController::SetUpPointerWithOptionalClick(State state,
                                                                                  Action onClick) {
  // The example and the container are both needed: one is cloned, the other becomes the parent
  // that `CleanUpPointers` empties.
  if (!ExamplePointer || !PointerContainer) {
    logger.Error("Pointer Not Found");
    return nullptr;
  }
  EngineObject& made = GetEngine().Clone(ExamplePointer->Object(), PointerContainer.Get());
  made.SetActive(true);
  auto* pointer = made.GetComponent<AnimatedTutorialPointer>();
  pointer->InitializePointer(state);
  // The button is only switched on if there is an action to run; otherwise the hand is just a
  // hint.
  if (onClick && pointer->PointerButton) {
    pointer->PointerButton->Object().SetActive(true);
    pointer->PointerButton->Clicked.ListenForever(std::move(onClick));
  }
  return pointer;
}

AnimatedTutorialPointer* TutorialOverlayController::ShowPointerWithOptionalClick(Vec3 location, Vec2 size,
                                                                                 State state,
                                                                                 Action onClick) {
  AnimatedTutorialPointer* pointer = SetUpPointerWithOptionalClick(state, std::move(onClick));
  if (!pointer) return nullptr;
  Transform& place = pointer->GetTransform();
  place.SetPosition({location.X, location.Y, 0});
  // The requested size is in world units, but `SetSize` works before scaling. A width of 200 at a
  // scale of 2 is therefore set as 100. If either dimension is not positive, the hand keeps the
  // example's size.
  const Vec3 scale = place.WorldScale();
  if (size.X > 0 && size.Y > 0) pointer->GetRect()->SetSize({size.X / scale.X, size.Y / scale.Y});
  return pointer;
}

AnimatedTutorialPointer* TutorialOverlayController::ShowPointerWithOptionalClick(
    const AdvancePlacement& placement, State state, Action onClick) {
  AnimatedTutorialPointer* pointer = SetUpPointerWithOptionalClick(state, std::move(onClick));
  if (!pointer) return nullptr;
  // The placement decides the position here, with the shared emphasis locations available as
  // overrides; no size is passed.
  placement.MoveRectTransform(*pointer->GetRect(),
                              EmphasisPositionController::GetEmphasisComponentPlacementLocationOverrides());
  return pointer;
}

void TutorialOverlayController::CleanUpPointers() {
  // If there is no example, nothing is spared and the container is emptied completely.
  DestroyAllBut(PointerContainer, ExamplePointer ? &ExamplePointer->Object() : nullptr);
}

EngineObject* TutorialOverlayController::SetupArrow(int direction) {
  if (!ArrowContainer || !ExampleArrow) return nullptr;
  // `CleanUpArrows` switches the container off, so it has to be switched on again for each new
  // arrow.
  ArrowContainer->SetActive(true);
  EngineObject& arrow = GetEngine().Clone(*ExampleArrow, ArrowContainer.Get());
  arrow.GetTransform().SetLocalRotation(GetDegreesRotationForArrowFromDirection(direction));
  arrow.SetActive(true);
  return &arrow;
}

void TutorialOverlayController::ShowArrow(Vec3 location, int direction) {
  if (EngineObject* arrow = SetupArrow(direction)) {
    // Only X and Y of the target count; the arrow is put at depth 0, as the hands are.
    arrow->GetTransform().SetPosition({location.X, location.Y, 0});
  }
}

void TutorialOverlayController::ShowArrow(const AdvancePlacement& placement, int direction) {
  if (EngineObject* arrow = SetupArrow(direction)) {
    placement.MoveRectTransform(arrow->MakeRect(),
                                EmphasisPositionController::GetEmphasisComponentPlacementLocationOverrides());
  }
}

void TutorialOverlayController::CleanUpArrows() {
  // Hides the arrows at once through their container, then destroys the copies and keeps the
  // example for the next `SetupArrow`.
  if (ArrowContainer) ArrowContainer->SetActive(false);
  DestroyAllBut(ArrowContainer, ExampleArrow.Get());
}
