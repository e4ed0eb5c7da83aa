#pragma once

#include <optional>
#include <string>

#include "engine/core/Transform.h"
#include "framework/core/OrderedMap.h"
#include "framework/values/PlacementOffset.h"

/// Position of a UI rectangle, usually from data files: a named place on the screen plus an offset, which may
/// depend on the aspect ratio.
class AdvancePlacement : public Describable {
 public:
  std::string OverrideId;
  std::optional<PlacementOffset> DefaultOffset;
  /// Keys are names of `DeviceSize` ratios.
  OrderedMap<std::string, PlacementOffset> AspectRatioOffsets;

  void Describe(Fields& fields) override;
  AdvancePlacement Copy() const { return *this; }

  /// overridePlacement, overrideSize: named places on the screen and their sizes. `OverrideId` selects one.
  void MoveRectTransform(RectTransform& trans,
                         const OrderedMap<std::string, Handle<RectTransform>>& overridePlacement = {},
                         const OrderedMap<std::string, Vec2>& overrideSize = {}) const;
};
