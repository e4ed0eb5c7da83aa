#pragma once

#include "engine/graphics/TextLayout.h"
#include "engine/widgets/UiElement.h"

/// A text in its rectangle, with simple markup (see `TextLayout`). Text from outside goes through
/// `TextLayout::Escape`.
class Label : public UiElement {
 public:
  static constexpr const char* ClassName = "Label";
  std::string Text;
  TextStyle Style;

  Label() { TakesTouches = false; }

  /// The letters as they are drawn, in this object's space. Moving their corners bends the text, until the
  /// text, its look or its rectangle change.
  std::vector<TextLayout::Letter>& Letters();
  int LineCount();

  void Draw(const UiPaint& paint) override;
  Vec2 PreferredSize(float width) const override;
  void Describe(Fields& fields) override;

 private:
  void Refresh();
  /// Everything that the laid out letters follow from.
  struct Shown {
    std::string Text;
    std::shared_ptr<::Font> Font;
    float Size = 0, SmallestSize = 0, Outline = 0, LineSpacing = 0, PixelsPerUnit = 0;
    ::Color Color, OutlineColor;
    TextAcross Across = TextAcross::Middle;
    TextUpright Upright = TextUpright::Middle;
    bool WrapsLines = false;
    Rect Box;
    bool operator==(const Shown&) const = default;
  };
  TextLayout _layout;
  Shown _shown;
  float _pixelsPerUnit = 1;
  /// Its letters were handed out and may have been moved.
  bool _isBent = false;
};
