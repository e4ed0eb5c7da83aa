/*
 * Shows text and lays it out again only when something that affects the letters has changed.
 * Reading letters or lines and drawing all pass through Refresh first, so they work on a current
 * layout.
 */
#include "engine/ui/Label.h"

void Label::Refresh() {
  // Any new input of the layout must be part of this snapshot, or a change to it would go
  // unnoticed.
  Shown now{Text,
            Style.Font,
            Style.Size,
            Style.SmallestSize,
            Style.Outline,
            Style.LineSpacing,
            _pixelsPerUnit,
            Style.Color,
            Style.OutlineColor,
            Style.Across,
            Style.Upright,
            Style.WrapsLines,
            GetRect()->LocalRect()};
  if (now == _shown) return;
  _layout.Set(Text, Style, now.Box, _pixelsPerUnit);
  _shown = std::move(now);
}

std::vector<TextLayout::Letter>& Label::Letters() {
  Refresh();
  return _layout.Letters();
}

int Label::LineCount() {
  Refresh();
  return _layout.LineCount();
}

void Label::Draw(const UiPaint& paint) {
  // A label that grows for a moment keeps its letters; only a real change of sharpness makes new ones.
  const float ratio = paint.PixelsPerUnit / _pixelsPerUnit;
  // From 100 pixels per unit, 140 keeps the letters (ratio 1.4), while 160 or 50 replaces them.
  if (paint.PixelsPerUnit > 0 && (ratio > 1.5f || ratio < 0.6f)) _pixelsPerUnit = paint.PixelsPerUnit;
  Refresh();
  _layout.Draw(paint.List, paint.Place, Tint(paint));
}

Vec2 Label::PreferredSize(float width) const {
  // Measures apart from the cached layout. A label that doesn't wrap ignores the given width.
  return TextLayout::Measure(Text, Style, Style.WrapsLines ? width : 0, _pixelsPerUnit);
}

void Label::Describe(Fields& fields) {
  UiElement::Describe(fields);
  fields("Text", Text);
  fields("Style", Style);
}
