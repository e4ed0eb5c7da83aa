/*
 * Builds a row of hearts by cloning an example heart, and later passes the remaining lives to each
 * heart so that the right one can break. ActiveHearts connects the two steps: index i holds heart
 * number i + 1. AnimateWithHearts therefore does nothing until PopulateWithHearts has filled the
 * list.
 */
#include "ui/popups/lives/HeartDisplayPopupComponentView.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"

void HeartDisplayPopupComponentView::Describe(Fields& fields) {
  fields("HeartContainer", HeartContainer, FieldRule::Required);
  fields("ExampleHeart", ExampleHeart, FieldRule::Required);
}

void HeartDisplayPopupComponentView::PopulateWithHearts(int activeHearts, int maxHearts) {
  // Called again when the number of lives changes.
  for (const auto& old : std::exchange(ActiveHearts, {})) {
    // The exchange has already emptied the member, so it holds no old hearts while they are
    // destroyed.
    if (old) old->Object().Destroy();
  }
  for (int number = 1; number <= maxHearts; ++number) {
    EngineObject& made = GetEngine().Clone(ExampleHeart->Object(), HeartContainer.Get());
    made.SetActive(true);
    auto* heart = made.GetComponent<AnimatedHeartView>();
    heart->Populate(activeHearts, number);
    ActiveHearts.push_back(heart);
  }
}

void HeartDisplayPopupComponentView::AnimateWithHearts(int activeHearts) {
  for (size_t i = 0; i < ActiveHearts.size(); ++i) {
    if (ActiveHearts[i]) ActiveHearts[i]->Animate(activeHearts, static_cast<int>(i) + 1);
  }
}
