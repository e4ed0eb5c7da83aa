#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/DrawList.h"
#include "engine/resources/Resource.h"

/// A picture for rendering. Lengths are in design pixels, independent of the rasterised resolution.
class Sprite : public Resource {
 public:
  /// Design pixels per world unit.
  static constexpr float PixelsPerUnit = 100;

  std::shared_ptr<Texture> Page;
  /// Copies of the page, each half as large as the one before. They keep a large picture smooth when it is
  /// drawn small. Optional; not used for pictures with a border.
  std::vector<std::shared_ptr<Texture>> SmallerPages;
  float U0 = 0, V0 = 0, U1 = 0, V1 = 0;
  float Width = 0, Height = 0;
  /// Pivot as fractions of the size, from the lower left.
  float PivotX = 0.5f, PivotY = 0.5f;
  /// Widths of the border that isn't stretched; all zero for a plain picture.
  struct {
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
  } Border;

  bool HasBorder() const { return Border.Left + Border.Top + Border.Right + Border.Bottom > 0; }

  /// Draws the sprite stretched to a rectangle. The y axis must point up.
  void Draw(DrawList& list, DrawPlace place, const Rect& rect, const Color& tint,
            DrawBlend blend = DrawBlend::Normal) const;
  /// Draws the sprite with unstretched corners. unit: length of a design pixel in the current space.
  void DrawStretched(DrawList& list, DrawPlace place, const Rect& rect, const Color& tint, float unit,
                     bool isFilled = true, DrawBlend blend = DrawBlend::Normal) const;

 private:
  /// Returns the smallest page that has enough pixels for this rectangle.
  Texture* ChoosePage(const DrawList& list, const Rect& rect) const;
};
