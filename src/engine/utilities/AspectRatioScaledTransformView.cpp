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

void AspectRatioScaledTransformView::OnFirstFrame() {
  const std::string ratio = DeviceSize::NameOf(DeviceSize::GetAspectRatio());
  const auto option = std::ranges::find(Options, ratio, &Option::AspectRatio);
  if (option == Options.end()) return;
  const PlacementOffset& offset = option->Offset;
  Transform& place = GetTransform();
  Vec3 scale = place.LocalScale();
  if (offset.Width > 0) scale.X *= offset.Width;
  if (offset.Height > 0) scale.Y *= offset.Height;
  place.SetLocalScale(scale);
  place.SetLocalPosition(place.LocalPosition() + Vec3(offset.X, offset.Y));
}
