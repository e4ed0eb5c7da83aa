/*
 * Shows a speaking character in a popup and positions it on the screen. `Populate` resets the
 * popup, registers the opening callback, applies the requested placement and fills in the chat.
 * `KeepClearOf` can later move the same view if it hides areas the player should see. Both resolve
 * location ids to places through `EmphasisPositions`.
 */
#include "guidance/tutorials/TutorialDirectivePopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "guidance/tutorials/EmphasisPositionController.h"

void TutorialDirectivePopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("ViewToAnimateMoving", ViewToAnimateMoving, FieldRule::Required);
  fields("CharacterChatView", CharacterChatView, FieldRule::Required);
  fields("EmphasisPositions", EmphasisPositions);
}

std::vector<std::string> TutorialDirectivePopup::GetSavedPositionIds() {
  return {TopLocationId,   BottomLocationId,     GateLocationId,
          StageLocationId, UnderStageLocationId, PopupLocationId};
}

void TutorialDirectivePopup::Populate(const ChatViewData& chat, Action onOpened,
                                      const AdvancePlacement& placement) {
  // Must come first: `Clean` also empties the chat view that is filled below.
  Clean();
  OnOpenCompletion.ListenForever([onOpened = std::move(onOpened)] { SafeInvoke(onOpened); });
  placement.MoveRectTransform(
      ViewToAnimateMoving->MakeRect(),
      EmphasisPositionController::MakePositionalOverrides(EmphasisPositions, GetSavedPositionIds()));
  CharacterChatView->Populate(chat);
}

void TutorialDirectivePopup::Clean() {
  Popup::Clean();
  CharacterChatView->Clean();
}

void TutorialDirectivePopup::KeepClearOf(const std::vector<Rect>& shown) {
  RectTransform& view = ViewToAnimateMoving->MakeRect();
  // Sums the overlaps with the areas. A place spanning 0 to 10 and an area spanning 6 to 14
  // overlap by 10 - 6 = 4 in that direction; a negative result means a gap. Areas that overlap
  // each other count twice.
  const auto covered = [&shown](const Rect& place) {
    float area = 0;
    for (const Rect& one : shown) {
      const float width = std::min(place.Right(), one.Right()) - std::max(place.X, one.X);
      const float height = std::min(place.Top(), one.Top()) - std::max(place.Y, one.Y);
      if (width > 0 && height > 0) area += width * height;
    }
    return area;
  };
  float least = covered(view.WorldRect());
  if (least <= 0) return;
  // The gate and popup positions are not candidates.
  for (const auto& [id, place] : EmphasisPositionController::MakePositionalOverrides(
           EmphasisPositions, {TopLocationId, StageLocationId, UnderStageLocationId, BottomLocationId})) {
    const float area = covered(place->WorldRect());
    // Only a strictly better place moves the view. On a tie the earlier one stays, which avoids
    // needless jumps.
    if (area >= least) continue;
    least = area;
    AdvancePlacement free;
    free.OverrideId = id;
    free.MoveRectTransform(view, {{id, place}});
  }
}
