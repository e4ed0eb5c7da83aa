#pragma once

#include "framework/core/Fields.h"

/// Offset and size change of a UI rectangle, set by content.
class PlacementOffset : public Describable {
 public:
  float X = 0;
  float Y = 0;
  float Width = 0;
  float Height = 0;

  void Describe(Fields& fields) override {
    fields("X", X);
    fields("Y", Y);
    fields("Width", Width);
    fields("Height", Height);
  }
  PlacementOffset Copy() const { return *this; }

  /// A template, because this module can't use the engine's classes.
  template <class RectTransform>
  void MoveItem(RectTransform& trans) const {
    auto position = trans.AnchoredPosition();
    position.X += X;
    position.Y += Y;
    trans.SetAnchoredPosition(position);
    auto size = trans.SizeDelta();
    size.X += Width;
    size.Y += Height;
    trans.SetSizeDelta(size);
  }
};
