/*
 * Sets up the picture of a line clear cannon on its first usable display update and keeps its
 * counter current on later ones. ObstacleViewExtension passes the updates to UpdateDisplay, which
 * turns the skeleton and builds the counter once, then fills in the text and plays the delivery
 * animation. Cleanup removes the counter and the mirroring.
 */
#include "level/view/board/LineClearCannonViewExtension.h"

#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/TextRenderer.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "framework/values/NormalNumberFormatter.h"
#include "level/match3/elements/DirectionalExtension.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/content/CellElementContent.h"
#include "level/view/content/ContentAccessor.h"

bool LineClearCannonViewExtension::Supports(const CellElement& element) const {
  return As<LineClearCannon>(&element);
}

void LineClearCannonViewExtension::Cleanup() {
  if (_counter) _counter->Destroy();
  _counter = nullptr;
  auto* view = dynamic_cast<KQCellElementView*>(View);
  // The mirroring is set on the view's skeleton, not in this extension, so removing the counter
  // doesn't undo it.
  if (Skeleton* skeleton = view ? view->SpineAdapter->Skel() : nullptr) skeleton->IsMirrored = false;
}

void LineClearCannonViewExtension::UpdateDisplay(const LineClearCannonDisplayUpdate& update) {
  auto* view = dynamic_cast<KQCellElementView*>(View);
  const auto* direction =
      view && view->LastElement ? view->LastElement->GetExtension<DirectionalExtension>() : nullptr;
  // Must come before _didSetup is set: an update that finds no direction or skeleton leaves the
  // setup to a later one.
  if (!direction || !view->SpineAdapter->Skel()) return;
  if (!std::exchange(_didSetup, true)) {
    SetupSpineDisplay(update, *view, direction->DirectionValue);
    MakeCounter(update, *view);
  }
  if (auto* text = _counter ? _counter->GetComponentInChildren<TextRenderer>() : nullptr) {
    // With 10 required and 7 delivered the text is 3; from 10 delivered on it's empty.
    const int missing = update.Components.RequiredAmount - update.AmountDelivered;
    text->Text = missing > 0 ? SpaceNumberFormatter::DisplayInt(missing, "n0") : "";
  }
  view->RemovePersistantAnimation(ElementAnimationOptions::Waiting, true);
  // The exchange stores the new amount and returns the old one, so the animation plays only if the
  // amount changed. A first update with 0 delivered plays none, as _lastAmount starts at 0.
  if (std::exchange(_lastAmount, update.AmountDelivered) != update.AmountDelivered)
    view->QueueAnimation(ElementAnimationOptions::Delivery);
}

void LineClearCannonViewExtension::SetupSpineDisplay(const LineClearCannonDisplayUpdate& update,
                                                     KQCellElementView& view, int direction) {
  Skeleton& skeleton = *view.SpineAdapter->Skel();
  skeleton.SetSkin(update.Matchable);
  const ElementStateOptions state = KQCellElementView::GetElementStateForSquareDirection(direction);
  // The rig faces left.
  const float turn = state == ElementStateOptions::Down ? 90 : state == ElementStateOptions::Up ? -90 : 0;
  Transform& display = *view.ActiveDisplayAdapter->GetTransform();
  // Down and up turn the display by 90 and -90. Left and right keep its rotation, and right is
  // reached by mirroring instead, which Cleanup takes back.
  display.SetLocalRotation(display.LocalRotation() + turn);
  if (state == ElementStateOptions::Right) skeleton.IsMirrored = true;
  view.AddState(state);
}

void LineClearCannonViewExtension::MakeCounter(const LineClearCannonDisplayUpdate& update,
                                               KQCellElementView& view) {
  const auto* board = dynamic_cast<KQBoardView*>(Accessor);
  if (!board || !board->PrefabTextObject) return;
  EngineObject& counter = board->PrefabTextObject->Instantiate(&view.Object());
  _counter = &counter;
  if (auto* follower = counter.GetComponent<BoneFollower>()) {
    follower->Skeleton = view.SpineAdapter->Renderer.Get();
    follower->Bone = "TARGET_NUMBER";
    follower->Follow();
  }
  const int order = view.SpineAdapter->Renderer->LayerOrder();
  // Shifts the parts by the same amount, so they keep their order among themselves: with the
  // cannon at 10, a part at 2 gets 12.
  for (Renderer* part : counter.GetComponentsInChildren<Renderer>())
    part->SetLayerOrder(order + part->LayerOrder());
  const ContentAccessor* accessor = ContentAccessor::Instance();
  auto* content = accessor ? accessor->GetContent<DisplayCellElementContent>() : nullptr;
  auto* picture = counter.GetComponentInChildren<SpriteRenderer>();
  if (!content || !picture) return;
  const ElementSet required = ElementSet::MakeFromKey(update.Components.RequiredSetKey);
  for (const ElementOption& option : required.Options()) {
    // The first option with a sprite wins, and a sprite that the picture already has is kept.
    if (!picture->Sprite) picture->Sprite = content->GetSpriteForElementSet(ElementSet({option}));
  }
}
