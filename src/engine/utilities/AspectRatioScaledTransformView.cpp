/*
 * Checks the screen's ratio class each frame and, when it changes, derives the object's scale and
 * position from the values it had at first.
 */
#include "engine/utilities/AspectRatioScaledTransformView.h"

#include "engine/core/EngineObject.h"
#include "engine/utilities/DeviceSize.h"

void AspectRatioScaledTransformView::Option::Describe(Fields& fields) {
  fields("AspectRatio", AspectRatio);
  fields("Offset", Offset);
}

void AspectRatioScaledTransformView::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("Options", Options);
}

void AspectRatioScaledTransformView::OnFrame() {
  const std::string ratio = DeviceSize::NameOf(DeviceSize::GetAspectRatio());
  if (ratio == _ratio) return;
  Transform& place = GetTransform();
  // An empty name means that nothing was applied yet. Saving the originals only then keeps changes
  // from piling up.
  if (_ratio.empty()) {
    _scale = place.LocalScale();
    _position = place.LocalPosition();
  }
  _ratio = ratio;
  const auto option = std::ranges::find(Options, ratio, &Option::AspectRatio);
  // Without a matching option, the empty offset restores the original scale and position.
  const PlacementOffset offset = option != Options.end() ? option->Offset : PlacementOffset();
  Vec3 scale = _scale;
  if (offset.Width > 0) scale.X *= offset.Width;
  if (offset.Height > 0) scale.Y *= offset.Height;
  place.SetLocalScale(scale);
  place.SetLocalPosition(_position + Vec3(offset.X, offset.Y));
}
