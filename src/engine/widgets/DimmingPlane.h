#pragma once

#include "engine/widgets/UiElement.h"

/// Marks an object below a dimming plane whose rectangle is cut out of it.
class PlaneHole : public Component {
 public:
  static constexpr const char* ClassName = "PlaneHole";
};

/// Darkens what lies below it but for its holes, the rectangles of the active `PlaneHole` objects below it.
/// Touches pass through the holes too.
class DimmingPlane : public UiElement {
 public:
  static constexpr const char* ClassName = "DimmingPlane";
  void Draw(const UiPaint& paint) override;
  bool IsHit(Vec2 local) const override;

 private:
  std::vector<Rect> Holes() const;
};
