#pragma once

#include "engine/widgets/UiElement.h"

/// Cuts its rectangle out of a dimming plane on one of its parents.
class PlaneHole : public Component {
 public:
  static constexpr const char* ClassName = "PlaneHole";
  /// From 0 (as dark as the plane) to 1. Only used by planes with soft holes; sharp holes are always fully
  /// open.
  float Openness = 1;
  bool LetsTouchesThrough = true;

  void Describe(Fields& fields) override { fields("LetsTouchesThrough", LetsTouchesThrough); }
};

/// Darkens everything that is drawn before it, except in the rectangles of active `PlaneHole` objects in its
/// tree. Touches pass through holes with `LetsTouchesThrough`.
class DimmingPlane : public UiElement {
 public:
  static constexpr const char* ClassName = "DimmingPlane";
  /// Width of the transition at the edge of a hole. Soft holes have round corners, and overlapping ones
  /// merge. 0: sharp edges.
  float Softness = 0;
  /// Colour of light along soft edges.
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
  // Input from which the mask was created.
  Rect _maskedPlane;
  std::vector<Hole> _maskedHoles;
  ::Color _maskedColor, _maskedRim;
  float _maskedSoftness = 0;
};
