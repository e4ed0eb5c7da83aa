/*
 * Shifts a layer by Depth times its distance from the centre of the scroll view, starting from the
 * place saved on creation, whenever the layer is enabled or the view scrolls.
 */
#include "ui/map/ParallaxLayer.h"

#include "engine/core/EngineObject.h"
#include "engine/widgets/ScrollView.h"

void ParallaxLayer::OnCreate() {
  _place = GetRect()->AnchoredPosition();
}

void ParallaxLayer::OnEnable() {
  auto* scroll = Object().GetComponentInParent<ScrollView>();
  if (!scroll) return;
  _scrolling = scroll->Changed.Listen([this](Vec2) { Follow(); });
  Follow();
}

void ParallaxLayer::Follow() {
  const auto* scroll = Object().GetComponentInParent<ScrollView>();
  if (!scroll) return;
  RectTransform& rect = *GetRect();
  // Measures from the unshifted place, otherwise the shifts would add up with each scroll.
  rect.SetAnchoredPosition(_place);
  const Vec2 middle = scroll->GetRect()->WorldRect().Center();
  const float away =
      Object().Parent()->GetTransform().InverseTransformPoint(middle).Y - GetTransform().LocalPosition().Y;
  // With a Depth of 0.2, a layer 100 below the centre moves another 20 down.
  rect.SetAnchoredPosition({_place.X, _place.Y - away * Depth});
}
