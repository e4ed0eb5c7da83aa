#pragma once

#include "engine/graphics/TextLayout.h"
#include "engine/widgets/UiElement.h"

/// Shows a text in its rectangle. Supports simple markup (see `TextLayout`); use `TextLayout::Escape` for
/// external text.
class Label : public UiElement {
 public:
  static constexpr const char* ClassName = "Label";
  std::string Text;
  TextStyle Style;

  Label() { TakesTouches = false; }

  /// Returns the letters in local coordinates. Their corners can be moved to bend the text, which lasts until
  /// the text, style or rectangle changes.
  std::vector<TextLayout::Letter>& Letters();
  int LineCount();

  void Draw(const UiPaint& paint) override;
  Vec2 PreferredSize(float width) const override;
  void Describe(Fields& fields) override;

 private:
  void Refresh();
  /// All inputs of the layout.
  struct Shown {
    std::string Text;
    std::shared_ptr<::Font> Font;
    float Size = 0, SmallestSize = 0, Outline = 0, LineSpacing = 0, PixelsPerUnit = 0;
    ::Color Color, OutlineColor;
    TextAcross Across = TextAcross::Middle;
    TextUpright Upright = TextUpright::Middle;
    bool WrapsLines = false, KeepsWords = false;
    Rect Box;
    bool operator==(const Shown&) const = default;
  };
  TextLayout _layout;
  Shown _shown;
  float _pixelsPerUnit = 1;
  /// The letters were accessed through `Letters`, so their corners may have been moved.
  bool _isBent = false;
};
