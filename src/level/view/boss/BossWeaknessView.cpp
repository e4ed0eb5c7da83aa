/*
 * Shows the boss's weaknesses as icons and animates them. InitializeWithItems picks a layout and
 * fills it; the items it gets back form the list that the enter and hit animations walk through,
 * so it has to run before them. Items left unfilled take part in neither.
 */
#include "level/view/boss/BossWeaknessView.h"

#include "engine/resources/ObjectLink.h"
#include "level/view/content/CellElementContent.h"

void BossWeaknessItem::Describe(Fields& fields) {
  fields("ItemImage", ItemImage, FieldRule::Required);
  fields("Animator", Animate, FieldRule::Required);
  fields("EnterAnimationName", EnterAnimationName);
  fields("HitAnimationName", HitAnimationName);
}

void BossWeaknessItem::PlayHitAnimation(const ElementOption& piece) {
  if (WeaknessElementSet.ContainsOption(piece)) Animate->Play(HitAnimationName);
}

std::vector<Handle<BossWeaknessItem>> BossWeaknessItemLayoutView::Populate(
    ElementPresetIconContent& icons, const std::vector<ElementSet>& sets) {
  std::vector<Handle<BossWeaknessItem>> filled;
  for (size_t i = 0; i < std::min(sets.size(), ExistingContent.size()); ++i) {
    const auto sprite = icons.GetSpriteForElementSet(sets[i]);
    // A set without a sprite leaves its slot unfilled; later sets still go to their own slots.
    if (!sprite) continue;
    ExistingContent[i]->WeaknessElementSet = sets[i];
    ExistingContent[i]->ItemImage->Sprite = sprite;
    filled.push_back(ExistingContent[i]);
  }
  return filled;
}

void BossWeaknessView::Describe(Fields& fields) {
  fields("DelayBeforeEntryAnimations", DelayBeforeEntryAnimations);
  fields("Layouts", Layouts, FieldRule::Required);
}

void BossWeaknessView::InitializeWithItems(ElementPresetIconContent* icons,
                                           const std::vector<ElementSet>& sets) {
  // The index below needs at least one set and one layout: with a size of 0, the unsigned
  // subtraction would wrap around.
  if (!icons || sets.empty() || Layouts.empty()) return;
  // With 3 layouts, 2 sets pick index 1, and 5 sets pick index 2, the last one.
  BossWeaknessItemLayoutView& layout = *Layouts[std::min(sets.size(), Layouts.size()) - 1];
  layout.Object().SetActive(true);
  ActiveWeaknessItems = layout.Populate(*icons, sets);
}

void BossWeaknessView::PlayWeaknessEnterAnimation() {
  StartRoutine(RunAfter(DelayBeforeEntryAnimations, [this] {
    for (const auto& item : ActiveWeaknessItems) {
      item->Object().SetActive(true);
      item->PlayEnterAnimation();
    }
  }));
}

void BossWeaknessView::PlayWeaknessHitAnimation(const CellElement& piece) {
  const ElementOption option(piece);
  for (const auto& item : ActiveWeaknessItems) item->PlayHitAnimation(option);
}
