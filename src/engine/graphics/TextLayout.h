#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Font.h"

enum class TextAcross { Left, Middle, Right };
template <>
struct EnumNames<TextAcross> {
  static constexpr const char* Names[] = {"Left", "Middle", "Right"};
};
enum class TextUpright { Top, Middle, Bottom };
template <>
struct EnumNames<TextUpright> {
  static constexpr const char* Names[] = {"Top", "Middle", "Bottom"};
};

/// How a text looks. Lengths are in the units of the space it is drawn in.
struct TextStyle : Describable {
  std::shared_ptr<::Font> Font;
  float Size = 32;
  /// Above 0: a text that doesn't fit its box shrinks, down to this size.
  float SmallestSize = 0;
  ::Color Color;
  float Outline = 0;
  ::Color OutlineColor{0, 0, 0, 1};
  TextAcross Across = TextAcross::Middle;
  TextUpright Upright = TextUpright::Middle;
  bool WrapsLines = true;
  float LineSpacing = 1;

  void Describe(Fields& fields) override;
  bool operator==(const TextStyle& other) const;
};

/// A text broken into lines and letters, ready to be drawn again and again.
///
/// Markup: <b>, <i>, <color=#FF8800> or <color=red>, <size=40> or <size=80%>, each with its end tag, and
/// <br>. A tag that isn't one of these is shown as it stands. Text from outside goes through `Escape`.
class TextLayout {
 public:
  struct Letter {
    uint32_t Code = 0;
    bool IsVisible = false;
    /// Lower left, upper left, upper right, lower right. May be moved after `Set`, to bend a text.
    Vec2 Corners[4];
    float Baseline = 0;
    ::Color Color;
    const Glyph* Face = nullptr;
    const Glyph* Outline = nullptr;
  };

  /// Lays the text out inside the box; costs nothing when nothing has changed, and a bent text then stays
  /// bent. `pixelsPerUnit` is the sharpness: pixels of the screen for a unit of the space.
  void Set(std::string_view text, const TextStyle& style, const Rect& box, float pixelsPerUnit);
  /// The size the text wants, with lines no wider than `width` when that is above 0.
  static Vec2 Measure(std::string_view text, const TextStyle& style, float width, float pixelsPerUnit);

  /// Makes the next `Set` lay out anew.
  void Forget() { _isCurrent = false; }

  std::vector<Letter>& Letters() { return _letters; }
  const std::vector<Letter>& Letters() const { return _letters; }
  Vec2 Size() const { return _size; }
  int LineCount() const { return _lineCount; }

  void Draw(DrawList& list, DrawPlace place, const ::Color& tint = {}) const;

  static std::string Escape(std::string_view text);
  /// The text without its markup.
  static std::string Plain(std::string_view text);

 private:
  std::vector<Letter> _letters;
  Vec2 _size;
  int _lineCount = 0;

  // What it was laid out from.
  std::string _text;
  TextStyle _style;
  Rect _box;
  float _pixelsPerUnit = 0;
  bool _isCurrent = false;
};
