/*
 * Adds a sprite to a draw list, either as one quad or as a grid whose border keeps its size while
 * the middle stretches. `DrawStretched` falls back to `Draw` for sprites without a border. `Draw`
 * picks a texture page to suit the size on the target, whereas the grid uses `Page` itself.
 */
#include "engine/graphics/Sprite.h"

#include <cmath>

Texture* Sprite::ChoosePage(const DrawList& list, const Rect& rect) const {
  Texture* page = Page.get();
  if (SmallerPages.empty()) return page;
  // Measures the transformed bottom edge, so scaling and rotation in the list's space are
  // included.
  const Vec2 bottom = list.Space().ApplyDirection({rect.Width, 0});
  const float width = std::hypot(bottom.X, bottom.Y);
  // Relies on pages sorted from wide to narrow, and takes the last one at least as wide as the
  // edge. With 256, 128 and 64, a width of 100 selects 128.
  for (const auto& smaller : SmallerPages) {
    if (static_cast<float>(smaller->Width()) < width) break;
    page = smaller.get();
  }
  return page;
}

void Sprite::Draw(DrawList& list, DrawPlace place, const Rect& rect, const Color& tint,
                  DrawBlend blend) const {
  const float right = rect.X + rect.Width, top = rect.Y + rect.Height;
  list.AddQuad(place, ChoosePage(list, rect),
               {{rect.X, top, U0, V0, tint},
                {right, top, U1, V0, tint},
                {right, rect.Y, U1, V1, tint},
                {rect.X, rect.Y, U0, V1, tint}},
               blend);
}

void Sprite::DrawStretched(DrawList& list, DrawPlace place, const Rect& rect, const Color& tint, float unit,
                           bool isFilled, DrawBlend blend) const {
  if (!HasBorder()) return Draw(list, place, rect, tint, blend);
  // If the rectangle is smaller than the border, the border is scaled down.
  const float acrossFrame = (Border.Left + Border.Right) * unit,
              upFrame = (Border.Top + Border.Bottom) * unit;
  // Each axis shrinks separately: borders of 10 and 10 in a width of 10 give 0.5, so both become 5
  // and meet without overlapping.
  const float squeezeX = acrossFrame > rect.Width ? rect.Width / acrossFrame : 1;
  const float squeezeY = upFrame > rect.Height ? rect.Height / upFrame : 1;
  const float x[] = {rect.X, rect.X + Border.Left * unit * squeezeX,
                     rect.X + rect.Width - Border.Right * unit * squeezeX, rect.X + rect.Width};
  const float y[] = {rect.Y + rect.Height, rect.Y + rect.Height - Border.Top * unit * squeezeY,
                     rect.Y + Border.Bottom * unit * squeezeY, rect.Y};
  const float spanU = U1 - U0, spanV = V1 - V0;
  const float u[] = {U0, U0 + spanU * Border.Left / Width, U1 - spanU * Border.Right / Width, U1};
  const float v[] = {V0, V0 + spanV * Border.Top / Height, V1 - spanV * Border.Bottom / Height, V1};
  DrawVertex corners[16];
  // Corners are numbered row by row from the top left, four to a row.
  for (int i = 0; i < 16; ++i) corners[i] = {x[i % 4], y[i / 4], u[i % 4], v[i / 4], tint};
  uint16_t indices[54];
  size_t count = 0;
  for (uint16_t row = 0; row < 3; ++row) {
    for (uint16_t column = 0; column < 3; ++column) {
      if (row == 1 && column == 1 && !isFilled) continue;
      const uint16_t first = static_cast<uint16_t>(row * 4 + column);
      // Two triangles per cell. The middle cell starts at corner 5 and uses 5, 6, 10 and 9.
      for (const int step : {0, 1, 5, 0, 5, 4}) indices[count++] = static_cast<uint16_t>(first + step);
    }
  }
  list.Add(place, Page.get(), corners, {indices, count}, blend);
}
