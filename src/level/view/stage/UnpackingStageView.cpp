/*
 * Shows customers with "Box" in their name through a view that fades out in place instead of
 * walking off. The stage view hands its template to the extension, the extension picks a template
 * for each customer, and the character stops turning once its final animation is queued.
 */
#include "level/view/stage/UnpackingStageView.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"

static constexpr float FadeSeconds = 0.3f;

void UnpackingCharacterView::MoveTo(bool isIn, Vec3 toPosition, float duration, float multiplier,
                                    Action action) {
  if (isIn) {
    KQCustomerView::MoveTo(isIn, toPosition, duration, multiplier, std::move(action));
  } else {
    StartRoutine(FadeAway(std::move(action)));
  }
}

Routine UnpackingCharacterView::FadeAway(Action end) {
  // Alpha drops by the share of 0.3 seconds that the last frame took. With frames of 0.15 seconds
  // it is shown at 1 and 0.5, and then the action runs.
  for (float alpha = 1; alpha > 0; alpha -= GetEngine().Time().Delta / FadeSeconds) {
    SpineAdapter->SetAlpha(alpha);
    co_await NextFrame();
  }
  // The action may destroy this view.
  if (end) end();
}

void UnpackingCharacterView::FlipCharacter(bool value) {
  if (!_isLeaving) KQCustomerView::FlipCharacter(value);
}

void UnpackingCharacterView::QueueAnimations(const std::vector<Animation>& animations, Action completion) {
  if (std::ranges::find(animations, Animation::Complete) != animations.end()) {
    // Turned to the unflipped side before the flag is set, because the flag blocks all later
    // flips, including this one.
    FlipCharacter(false);
    _isLeaving = true;
  }
  KQCustomerView::QueueAnimations(animations, std::move(completion));
}

CustomerView& UnpackingFulfillOrdersStageExtension::BuildCustomer(const Customer& customer) {
  const bool getsBoxes = customer.Name.find("Box") != std::string::npos;
  CustomerView& view =
      BuildCustomer(customer, getsBoxes ? *PrefabUnpackingCharacterView : *PrefabCustomerView);
  // UpdateOrder finds the customer's order in the HUD by this id.
  view.UniqueCharacterId = customer.UniqueId;
  return view;
}

void UnpackingStageView::Describe(Fields& fields) {
  FulfillOrdersStageView::Describe(fields);
  fields("PrefabUnpackingCharacterView", PrefabUnpackingCharacterView, FieldRule::Required);
}

StandardFulfillOrdersStageExtension* UnpackingStageView::MakeFulfillOrdersStageExtension() {
  auto* extension = AddExtension<UnpackingFulfillOrdersStageExtension>();
  extension->PrefabUnpackingCharacterView = PrefabUnpackingCharacterView;
  AddStartCelebratoryDance(*extension);
  return extension;
}
