#include "engine/graphics/TextRenderer.h"

#include "engine/graphics/Sprite.h"

void TextRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("Text", Text);
  fields("Style", Style);
  fields("Box", Box);
  fields("Tint", Tint);
}

void TextRenderer::Draw(DrawList& list) {
  const Affine outer = list.Space();
  constexpr float unit = 1 / Sprite::PixelsPerUnit;
  // Resolution for scale 1. At other scales the letters are stretched instead of rasterised again, which is
  // faster.
  const float sharpness = std::hypot(outer.A, outer.B) * unit;
  _layout.Set(Text, Style, {-Box.X / 2, -Box.Y / 2, Box.X, Box.Y}, sharpness);
  list.SetSpace(outer * GetTransform().ToWorld() * Affine{unit, 0, 0, unit, 0, 0});
  _layout.Draw(list, Place(), Tint);
  list.SetSpace(outer);
}
