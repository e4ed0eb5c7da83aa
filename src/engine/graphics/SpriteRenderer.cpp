/*
 * Draws a sprite by changing the list's space for one call and restoring it afterwards. Draw gets
 * its rectangle from LocalRect, which puts the pivot at the origin.
 */
#include "engine/graphics/SpriteRenderer.h"

void SpriteRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("Sprite", Sprite);
  fields("Tint", Tint);
  fields("Accent", Accent);
  fields("Size", Size);
  fields("IsFlippedX", IsFlippedX);
  fields("IsFlippedY", IsFlippedY);
  fields("IsLight", IsLight);
}

Rect SpriteRenderer::LocalRect() const {
  if (!Sprite) return {};
  const Vec2 size = Size == Vec2{} ? Vec2{Sprite->Width, Sprite->Height} / Sprite::PixelsPerUnit : Size;
  // A picture of 200 by 100 pixels with its pivot at 0.5, 0 gives {-1, 0, 2, 1}.
  return {-size.X * Sprite->PivotX, -size.Y * Sprite->PivotY, size.X, size.Y};
}

void SpriteRenderer::Draw(DrawList& list) {
  const Color color = Tint * Accent;
  if (!Sprite || color.A <= 0) return;
  const Affine outer = list.Space();
  // Acts before the object's transform, so the picture is mirrored about its pivot.
  const Affine flip{IsFlippedX ? -1.0f : 1.0f, 0, 0, IsFlippedY ? -1.0f : 1.0f, 0, 0};
  list.SetSpace(outer * GetTransform().ToWorld() * flip);
  const DrawBlend blend = IsLight ? DrawBlend::Additive : DrawBlend::Normal;
  if (Size == Vec2{} || !Sprite->HasBorder()) {
    Sprite->Draw(list, Place(), LocalRect(), color, blend);
  } else {
    Sprite->DrawStretched(list, Place(), LocalRect(), color, 1 / Sprite::PixelsPerUnit, true, blend);
  }
  list.SetSpace(outer);
}
