/*
 * Draws a sprite or a plain rectangle in the element's tinted colour. `Draw` first fits the
 * rectangle to the sprite's proportions if asked to, then clips it, so the fill fraction refers to
 * the fitted picture.
 */
#include "engine/widgets/UiImage.h"

void UiImage::Draw(const UiPaint& paint) {
  if (FillAmount <= 0) return;
  Rect rect = GetRect()->LocalRect();
  if ((KeepsAspect || CoversRect) && Sprite && Sprite->Width > 0 && Sprite->Height > 0) {
    const float across = rect.Width / Sprite->Width, upright = rect.Height / Sprite->Height;
    // For a 100 by 50 sprite in a 200 by 200 rectangle the scales are 2 and 4: covering draws 400
    // by 200, keeping the aspect 200 by 100. `CoversRect` wins if both are set.
    const float scale = CoversRect ? std::max(across, upright) : std::min(across, upright);
    const Vec2 middle = rect.Center(), size{Sprite->Width * scale, Sprite->Height * scale};
    rect = {middle.X - size.X / 2, middle.Y - size.Y / 2, size.X, size.Y};
  }
  const bool isPart = FillAmount < 1;
  if (isPart) {
    Rect shown = rect;
    const bool isAcross = FillFrom == FillFrom::Left || FillFrom == FillFrom::Right;
    (isAcross ? shown.Width : shown.Height) *= FillAmount;
    // Left and bottom need no shift, as the rectangle's origin is there.
    if (FillFrom == FillFrom::Right) shown.X = rect.Right() - shown.Width;
    if (FillFrom == FillFrom::Top) shown.Y = rect.Top() - shown.Height;
    paint.List.PushClip(shown);
  }
  if (!Sprite) {
    paint.List.AddRect(paint.Place, rect, Tint(paint));
  } else if (Sprite->HasBorder()) {
    Sprite->DrawStretched(paint.List, paint.Place, rect, Tint(paint), 1);
  } else {
    Sprite->Draw(paint.List, paint.Place, rect, Tint(paint));
  }
  if (isPart) paint.List.PopClip();
}

Vec2 UiImage::PreferredSize(float) const {
  return Sprite ? Vec2{Sprite->Width, Sprite->Height} : Vec2{};
}

void UiImage::Describe(Fields& fields) {
  UiElement::Describe(fields);
  fields("Sprite", Sprite);
  fields("KeepsAspect", KeepsAspect);
  fields("CoversRect", CoversRect);
  fields("FillAmount", FillAmount);
  fields("FillFrom", FillFrom);
}
