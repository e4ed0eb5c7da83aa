#pragma once

#include <optional>
#include <string>

#include "engine/core/Transform.h"
#include "framework/core/OrderedMap.h"
#include "framework/values/PlacementOffset.h"

/// Where content puts a rectangle of the user interface: on a place that the screen names, moved by an offset
/// that may depend on the shape of the screen.
class AdvancePlacement : public Describable {
 public:
  std::string OverrideId;
  std::optional<PlacementOffset> DefaultOffset;
  /// By the names of `DeviceSize`.
  OrderedMap<std::string, PlacementOffset> AspectRatioOffsets;

  void Describe(Fields& fields) override;
  AdvancePlacement Copy() const { return *this; }

  /// The overrides are the screen's named places and sizes.
  void MoveRectTransform(RectTransform& trans,
                         const OrderedMap<std::string, Handle<RectTransform>>& overridePlacement = {},
                         const OrderedMap<std::string, Vec2>& overrideSize = {}) const;
};
