#pragma once

#include <memory>
#include <string>

#include "engine/graphics/DrawList.h"
#include "engine/resources/Resource.h"

/// A picture ready to be drawn. Lengths are in design pixels, whatever scale it was rasterised for.
/// Made by the art library and shared by everything that shows it.
class Sprite : public Resource {
 public:
  /// World units are this many design pixels.
  static constexpr float PixelsPerUnit = 100;

  std::shared_ptr<Texture> Page;
  float U0 = 0, V0 = 0, U1 = 0, V1 = 0;
  float Width = 0, Height = 0;
  /// The point that lies on the owner's position, in shares of the size from the lower left.
  float PivotX = 0.5f, PivotY = 0.5f;
  /// The widths of the frame that keeps its size when the sprite is stretched; all zero for a plain picture.
  struct {
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
  } Border;

  bool HasBorder() const { return Border.Left + Border.Top + Border.Right + Border.Bottom > 0; }

  /// Submits the sprite stretched over a rectangle of a space whose y grows upwards.
  void Draw(DrawList& list, DrawPlace place, const Rect& rect, const Color& tint,
            DrawBlend blend = DrawBlend::Normal) const;
  /// The same with the frame's corners kept; `unit` is the length of a design pixel in that space.
  void DrawStretched(DrawList& list, DrawPlace place, const Rect& rect, const Color& tint, float unit,
                     bool isFilled = true) const;
};
