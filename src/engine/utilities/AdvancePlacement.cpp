/*
 * Places a UI rectangle in two steps: it copies a named place and size, if they are known, and
 * then lets an offset move the result. The offset must come last, since the copied position would
 * overwrite it.
 */
#include "engine/utilities/AdvancePlacement.h"

#include "engine/utilities/DeviceSize.h"

void AdvancePlacement::Describe(Fields& fields) {
  fields("OverrideId", OverrideId);
  fields("DefaultOffset", DefaultOffset);
  fields("AspectRatioOffsets", AspectRatioOffsets);
}

void AdvancePlacement::MoveRectTransform(
    RectTransform& trans, const OrderedMap<std::string, Handle<RectTransform>>& overridePlacement,
    const OrderedMap<std::string, Vec2>& overrideSize) const {
  if (const Handle<RectTransform> place = overridePlacement.Get(OverrideId)) {
    trans.SetAnchors(place->AnchorMin(), place->AnchorMax());
    trans.SetPivot(place->Pivot());
    trans.SetAnchoredPosition(place->AnchoredPosition());
  }
  if (const Vec2* size = overrideSize.Find(OverrideId)) trans.SetSizeDelta(*size);

  const PlacementOffset* offset = AspectRatioOffsets.Find(DeviceSize::NameOf(DeviceSize::GetAspectRatio()));
  // An offset for the current ratio replaces the default; the two are never combined.
  if (!offset && DefaultOffset) offset = &*DefaultOffset;
  if (offset) offset->MoveItem(trans);
}
