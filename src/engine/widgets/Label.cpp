#include "engine/widgets/Label.h"

void Label::Refresh() {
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
            Style.KeepsWords,
            GetRect()->LocalRect()};
  if (now == _shown) return;
  // If only the resolution changes, the positions of the letters are kept, so that bent text stays bent.
  Shown onlySharper = _shown;
  onlySharper.PixelsPerUnit = now.PixelsPerUnit;
  _isBent = _isBent && onlySharper == now;
  const std::vector<TextLayout::Letter> old = _isBent ? _layout.Letters() : std::vector<TextLayout::Letter>();
  _layout.Set(Text, Style, now.Box, _pixelsPerUnit);
  std::vector<TextLayout::Letter>& letters = _layout.Letters();
  for (size_t i = 0; i < old.size() && old.size() == letters.size(); ++i) {
    std::copy(std::begin(old[i].Corners), std::end(old[i].Corners), std::begin(letters[i].Corners));
  }
  _shown = std::move(now);
}

std::vector<TextLayout::Letter>& Label::Letters() {
  Refresh();
  _isBent = true;
  return _layout.Letters();
}

int Label::LineCount() {
  Refresh();
  return _layout.LineCount();
}

void Label::Draw(const UiPaint& paint) {
  // Increased in steps and never reduced, so that a growing popup doesn't need letters in every size.
  if (paint.PixelsPerUnit > _pixelsPerUnit * 1.15f) {
    _pixelsPerUnit = std::ceil(paint.PixelsPerUnit * 2 - 0.2f) / 2;
  }
  Refresh();
  _layout.Draw(paint.List, paint.Place, Tint(paint));
}

Vec2 Label::PreferredSize(float width) const {
  return TextLayout::Measure(Text, Style, Style.WrapsLines ? width : 0, _pixelsPerUnit);
}

void Label::Describe(Fields& fields) {
  UiElement::Describe(fields);
  fields("Text", Text);
  fields("Style", Style);
}
