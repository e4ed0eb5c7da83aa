#pragma once

#include "engine/graphics/Sprite.h"
#include "engine/widgets/UiElement.h"

/// Side from which a partly filled image is shown.
enum class FillFrom { Left, Right, Bottom, Top };
template <>
struct EnumNames<FillFrom> {
  static constexpr const char* Names[] = {"Left", "Right", "Bottom", "Top"};
};

/// Shows a sprite stretched to its rectangle, or a plain colour without one. Sprites with a border keep their
/// corners.
class UiImage : public UiElement {
 public:
  static constexpr const char* ClassName = "Image";
  std::shared_ptr<::Sprite> Sprite;
  /// Shows the sprite as large as possible without distortion or cropping.
  bool KeepsAspect = false;
  /// Covers the whole rectangle without distortion; the sprite may extend beyond it.
  bool CoversRect = false;
  /// Visible fraction, from 0 to 1.
  float FillAmount = 1;
  ::FillFrom FillFrom = FillFrom::Left;

  void Draw(const UiPaint& paint) override;
  Vec2 PreferredSize(float width) const override;
  void Describe(Fields& fields) override;
};
