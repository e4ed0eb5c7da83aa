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

/// Format of a text. Lengths are in units of the space in which it is drawn.
struct TextStyle : Describable {
  std::shared_ptr<::Font> Font;
  float Size = 32;
  /// If positive, text shrinks to fit its box, but not below this size.
  float SmallestSize = 0;
  ::Color Color;
  float Outline = 0;
  ::Color OutlineColor{0, 0, 0, 1};
  TextAcross Across = TextAcross::Middle;
  TextUpright Upright = TextUpright::Middle;
  bool WrapsLines = true;
  /// Shrinks the text down to `SmallestSize` before splitting a word. Not the default, since texts without
  /// spaces, such as Chinese ones, would shrink instead of wrapping.
  bool KeepsWords = false;
  float LineSpacing = 1;

  void Describe(Fields& fields) override;
  bool operator==(const TextStyle& other) const;
};

/// A text split into lines and letters, which can be drawn repeatedly.
/// Markup: <b>, <i>, <color=#FF8800> or <color=red>, <size=40> or <size=80%>, each with an end tag, and <br>.
/// Unknown tags are shown as text. Use `Escape` for external text.
class TextLayout {
 public:
  struct Letter {
    uint32_t Code = 0;
    bool IsVisible = false;
    /// Lower left, upper left, upper right, lower right. Can be moved after `Set` to bend the text.
    Vec2 Corners[4];
    float Baseline = 0;
    ::Color Color;
    std::shared_ptr<const Glyph> Face, Outline;
  };

  /// Lays out the text in the box. Does nothing if all arguments are unchanged, so bent texts stay bent.
  /// pixelsPerUnit: resolution of the letters, in screen pixels per unit.
  void Set(std::string_view text, const TextStyle& style, const Rect& box, float pixelsPerUnit);
  /// Returns the preferred size. width: maximum length of a line if the style wraps lines; 0: unlimited.
  static Vec2 Measure(std::string_view text, const TextStyle& style, float width, float pixelsPerUnit);

  /// Forces the next `Set` to lay out the text again.
  void Forget() { _isCurrent = false; }

  std::vector<Letter>& Letters() { return _letters; }
  const std::vector<Letter>& Letters() const { return _letters; }
  Vec2 Size() const { return _size; }
  int LineCount() const { return _lineCount; }

  void Draw(DrawList& list, DrawPlace place, const ::Color& tint = {}) const;

  static std::string Escape(std::string_view text);
  /// Returns the text without markup.
  static std::string Plain(std::string_view text);
  /// Returns the text without the letters that the font doesn't have.
  static std::string Printable(std::string_view text, const Font& font);

 private:
  std::vector<Letter> _letters;
  Vec2 _size;
  int _lineCount = 0;

  // Arguments of the last layout.
  std::string _text;
  TextStyle _style;
  Rect _box;
  float _pixelsPerUnit = 0;
  bool _isCurrent = false;
};
