#pragma once

#include "engine/graphics/Sprite.h"
#include "engine/widgets/UiElement.h"

/// Which side of a partly filled image stays.
enum class FillFrom { Left, Right, Bottom, Top };
template <>
struct EnumNames<FillFrom> {
  static constexpr const char* Names[] = {"Left", "Right", "Bottom", "Top"};
};

/// A sprite stretched over its rectangle, or the plain colour without one. A sprite with a border keeps its
/// corners.
class UiImage : public UiElement {
 public:
  static constexpr const char* ClassName = "Image";
  std::shared_ptr<::Sprite> Sprite;
  /// Shown as large as the rectangle allows without being distorted.
  bool KeepsAspect = false;
  /// Shown so large, without being distorted, that it leaves nothing of the rectangle free.
  bool CoversRect = false;
  /// From 0, nothing, to 1.
  float FillAmount = 1;
  ::FillFrom FillFrom = FillFrom::Left;

  void Draw(const UiPaint& paint) override;
  Vec2 PreferredSize(float width) const override;
  void Describe(Fields& fields) override;
};
