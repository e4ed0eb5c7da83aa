#pragma once

#include "engine/widgets/UiElement.h"

/// Marks an object below a dimming plane whose rectangle is cut out of it.
class PlaneHole : public Component {
 public:
  static constexpr const char* ClassName = "PlaneHole";
  /// From 0, as dark as the plane, to 1. Only planes with soft holes show what lies between.
  float Openness = 1;
  bool LetsTouchesThrough = true;
};

/// Darkens what lies below it but for its holes, the rectangles of the active `PlaneHole` objects below it.
/// Touches pass through the holes too.
class DimmingPlane : public UiElement {
 public:
  static constexpr const char* ClassName = "DimmingPlane";
  /// Over how many units the dark sets in at the edge of a hole, whose corners are then round; holes that
  /// meet flow together. 0: they have sharp edges.
  float Softness = 0;
  /// Lights up the soft edges.
  ::Color Rim{1, 1, 1, 0};

  void Describe(Fields& fields) override;
  void Draw(const UiPaint& paint) override;
  bool IsHit(Vec2 local) const override;

 private:
  struct Hole {
    Rect Area;
    float Openness;
    bool LetsTouchesThrough;
    bool operator==(const Hole&) const = default;
  };
  std::vector<Hole> Holes() const;
  void PaintMask(const Rect& plane, const std::vector<Hole>& holes);

  std::shared_ptr<Texture> _mask;
  // What the mask was painted from.
  Rect _maskedPlane;
  std::vector<Hole> _maskedHoles;
  ::Color _maskedColor;
};
