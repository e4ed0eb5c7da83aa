/*
 * Turns a text with markup into textured letters placed in a box. MarkupReader decodes the bytes
 * into letters with their looks, ReadDirections adds levels and joined forms, and BreakLines
 * measures the letters and cuts them into lines. Set repeats the line breaking at smaller sizes
 * until the result fits, then converts pixels to units and stores one quad per letter for Draw.
 * Letters stay in reading order until the lines are complete, because PlaceFromLeft can sort only
 * finished lines for the screen.
 */
#include "engine/graphics/TextLayout.h"

#include <fribidi.h>

#include <charconv>
#include <span>
#include <tuple>

namespace {

/// Formatting set by markup.
struct Look {
  bool IsBold = false, IsItalic = false;
  ::Color Color;
  float Scale = 1;  // relative to the style's size
};

struct MarkedLetter {
  uint32_t Code;
  Look How;
  /// Odd in text that is read from right to left. Larger in text of the other direction within it.
  int Level = 0;
};

// Decodes one UTF-8 letter and moves `at` past it. In hexadecimal, e2 82 ac gives 2, then 82, then
// 20ac. Bytes past the end count as 0, which can't continue a letter, so one that is cut off
// becomes fffd.
uint32_t NextLetter(std::string_view text, size_t& at) {
  const auto byte = [&](size_t i) { return i < text.size() ? static_cast<uint8_t>(text[i]) : 0u; };
  const uint32_t first = byte(at++);
  if (first < 0x80) return first;
  const int more = first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : first >= 0xc0 ? 1 : 0;
  // Keeps the five, four or three low bits of the first byte that belong to the code. A stray
  // continuation byte becomes the replacement character.
  uint32_t code = more == 0 ? 0xfffd : first & (0x3fu >> more);
  for (int i = 0; i < more; ++i, ++at) {
    // Leaves `at` on the unexpected byte, so that the next call reads it as the start of a letter.
    if ((byte(at) & 0xc0) != 0x80) return 0xfffd;
    code = code << 6 | (byte(at) & 0x3f);
  }
  return code;
}

std::optional<Color> ReadColor(std::string_view text) {
  static constexpr std::pair<std::string_view, std::string_view> names[] = {
      {"white", "ffffff"},  {"black", "000000"},  {"red", "ff0000"},
      {"green", "008000"},  {"blue", "0000ff"},   {"yellow", "ffff00"},
      {"orange", "ff8000"}, {"purple", "a020f0"}, {"grey", "808080"}};
  for (const auto& [name, digits] : names) {
    if (text == name) return ReadColor(digits);
  }
  // Digits work with or without the leading #.
  return Color::Parse(text.starts_with('#') ? std::string(text) : "#" + std::string(text));
}

/// Splits a text with markup into formatted letters.
class MarkupReader {
 public:
  MarkupReader(const Color& color, float size) : _size(size) {
    Look plain;
    plain.Color = color;
    // The bottom entry is the style's own look. Take doesn't remove it, so `_open.back()` stays
    // valid.
    _open.push_back({"", plain});
  }

  std::vector<MarkedLetter> Read(std::string_view text) {
    std::vector<MarkedLetter> letters;
    for (size_t at = 0; at < text.size();) {
      if (text[at] == '<') {
        const size_t end = text.find('>', at);
        if (end != text.npos) {
          const std::string_view tag = text.substr(at + 1, end - at - 1);
          if (tag == "br") letters.push_back({'\n', _open.back().second});
          // If Take refuses the tag, its first character is added below as an ordinary letter.
          if (tag == "br" || Take(tag)) {
            at = end + 1;
            continue;
          }
        }
      }
      if (text.substr(at, 4) == "&lt;") {
        letters.push_back({'<', _open.back().second});
        at += 4;
      } else if (text.substr(at, 5) == "&amp;") {
        letters.push_back({'&', _open.back().second});
        at += 5;
      } else {
        const uint32_t code = NextLetter(text, at);
        if (code != '\r') letters.push_back({code, _open.back().second});
      }
    }
    return letters;
  }

 private:
  // Applies a start or end tag to the stack of looks. Returns false for an unknown tag, a bad
  // value or an end tag without a start, and leaves the stack unchanged then.
  bool Take(std::string_view tag) {
    if (tag.starts_with('/')) {
      const auto opened = std::find_if(_open.rbegin(), _open.rend() - 1,
                                       [&](const auto& open) { return open.first == tag.substr(1); });
      if (opened == _open.rend() - 1) return false;
      // Also closes tags opened later: if b and then i are open, the end of b closes both. The
      // base of the next reverse iterator points at the found entry itself.
      _open.erase(std::next(opened).base(), _open.end());
      return true;
    }
    const size_t equals = tag.find('=');
    const std::string_view name = tag.substr(0, equals);
    std::string_view value = equals == tag.npos ? "" : tag.substr(equals + 1);
    if (value.size() > 1 && value.front() == '"' && value.back() == '"')
      value = value.substr(1, value.size() - 2);
    // Copies the innermost look, so that nested tags combine.
    Look look = _open.back().second;
    if (tag == "b") {
      look.IsBold = true;
    } else if (tag == "i") {
      look.IsItalic = true;
    } else if (name == "color") {
      const auto color = ReadColor(value);
      if (!color) return false;
      // Multiplies by the alpha of the style's colour, so a half transparent text stays so where a
      // tag colours it.
      look.Color = {color->R, color->G, color->B, color->A * _open.front().second.Color.A};
    } else if (name == "size") {
      float size = 0;
      const auto read = std::from_chars(value.data(), value.data() + value.size(), size);
      // The negated comparison refuses NaN too.
      if (read.ec != std::errc() || !(size > 0) || size > 1000) return false;
      // Relative to the style, not to the surrounding tag. If the style's size is 32, both 40 and
      // 125% give 1.25. Reading stops after the number, so the % needs its own check.
      look.Scale = value.ends_with('%') ? size / 100 : size / std::max(_size, 0.01f);
    } else {
      return false;
    }
    _open.push_back({std::string(name), look});
    return true;
  }

  float _size;
  // Names of the open tags with the looks they lead to, outermost first.
  std::vector<std::pair<std::string, Look>> _open;
};

/// Finds the directions of a paragraph's letters, and gives Arabic ones the form in which they are joined.
void ReadDirections(std::span<MarkedLetter> paragraph) {
  const auto count = static_cast<FriBidiStrIndex>(paragraph.size());
  std::vector<FriBidiChar> codes;
  for (const MarkedLetter& letter : paragraph) codes.push_back(letter.Code);
  std::vector<FriBidiCharType> types(paragraph.size());
  std::vector<FriBidiBracketType> brackets(paragraph.size());
  std::vector<FriBidiJoiningType> joins(paragraph.size());
  std::vector<FriBidiLevel> levels(paragraph.size());
  fribidi_get_bidi_types(codes.data(), count, types.data());
  fribidi_get_bracket_types(codes.data(), count, types.data(), brackets.data());
  fribidi_get_joining_types(codes.data(), count, joins.data());
  // The game's own sentences are read from left to right, even if they start with a Hebrew name.
  const bool isLeftToRight = std::ranges::find(types, FRIBIDI_TYPE_LTR) != types.end();
  FriBidiParType direction = isLeftToRight ? FRIBIDI_PAR_LTR : FRIBIDI_PAR_RTL;
  // On failure the letters keep level 0 and their codes, and thus run from left to right.
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data()))
    return;
  // Joining needs the levels, and shaping needs the joins updated here.
  fribidi_join_arabic(types.data(), count, levels.data(), joins.data());
  // Replaces codes in place without changing their number, so each code still matches the look at
  // its index.
  fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), count, joins.data(),
                codes.data());
  for (size_t i = 0; i < paragraph.size(); ++i) {
    paragraph[i].Code = codes[i];
    paragraph[i].Level = levels[i];
  }
}

/// Returns the letters in reading order.
std::vector<MarkedLetter> ReadLetters(std::string_view text, const TextStyle& style) {
  std::vector<MarkedLetter> letters = MarkupReader(style.Color, style.Size).Read(text);
  const auto isRightToLeft = [](const MarkedLetter& letter) {
    // The Hebrew block starts at 590 hexadecimal, so Latin text skips the lookup.
    return letter.Code >= 0x590 && FRIBIDI_IS_RTL(fribidi_get_bidi_type(letter.Code));
  };
  for (auto start = letters.begin(); start != letters.end();) {
    const auto end = std::ranges::find(start, letters.end(), U'\n', &MarkedLetter::Code);
    // Paragraphs are handled one at a time, as each has its own direction. The line break stays
    // outside the span.
    if (std::any_of(start, end, isRightToLeft)) ReadDirections({start, end});
    start = end == letters.end() ? end : end + 1;
  }
  // Two Arabic letters may be written as one, which leaves a gap.
  std::erase_if(letters, [](const MarkedLetter& letter) { return letter.Code == FRIBIDI_CHAR_FILL; });
  return letters;
}

// A letter with its size and place. X follows the reading order until PlaceFromLeft sets it anew.
struct PlacedLetter {
  MarkedLetter Mark;
  int Size;          // in pixels
  float X, Advance;  // in pixels
};
// Height is the distance from the baseline above to this line's own, so that of the first line
// doesn't count.
struct Line {
  std::vector<PlacedLetter> Letters;
  float Width = 0, Ascent = 0, Descent = 0, Height = 0;
};

/// Changes the letters of a line from reading order to their order on the screen.
void PlaceFromLeft(std::vector<PlacedLetter>& line) {
  int highest = 0;
  for (const PlacedLetter& letter : line) highest = std::max(highest, letter.Mark.Level);
  // Reverses runs from the highest level down to 1. With levels 0 1 1 2 2 1, a B C 1 2 D becomes a
  // B C 2 1 D and then a D 1 2 C B, so the number reads forwards again.
  for (int level = highest; level > 0; --level) {
    const auto isInside = [level](const PlacedLetter& letter) { return letter.Mark.Level >= level; };
    for (auto start = line.begin(); start != line.end();) {
      start = std::find_if(start, line.end(), isInside);
      const auto end = std::find_if_not(start, line.end(), isInside);
      std::reverse(start, end);
      start = end;
    }
  }
  float x = 0;
  for (PlacedLetter& letter : line) {
    letter.X = x;
    x += letter.Advance;
  }
}

// Rounds to whole pixels from 4 to 400. Size 32 at scale 0.8 and 1.5 pixels per unit is 38.4, thus
// 38.
int PixelSize(const TextStyle& style, float size, float scale, float pixelsPerUnit) {
  return std::clamp(static_cast<int>(std::lround(size * scale * pixelsPerUnit)), 4, 400);
}

/// Breaks the letters into lines of at most `width` pixels, if it is positive. Lengths in the result are in
/// pixels.
std::vector<Line> BreakLines(const std::vector<MarkedLetter>& letters, const TextStyle& style, float size,
                             float width, float pixelsPerUnit) {
  Font& font = *style.Font;
  // Starts with one line, so the result is never empty and callers may use front() and back().
  std::vector<Line> lines(1);
  size_t lastGap = 0;  // number of letters up to and including the last space
  // If words are kept, a long one sticks out at larger sizes, which makes Set shrink the text. Set
  // ends exactly at SmallestSize, where splitting is allowed.
  const bool splitsWords = !style.KeepsWords || size <= style.SmallestSize;
  const auto place = [&](Line& line, const MarkedLetter& mark) {
    const int pixels = PixelSize(style, size, mark.How.Scale, pixelsPerUnit);
    const float advance = font.Advance(mark.Code, pixels, mark.How.IsBold);
    line.Letters.push_back({mark, pixels, line.Width, advance});
    line.Width += advance;
  };
  for (const MarkedLetter& mark : letters) {
    if (mark.Code == '\n') {
      lines.emplace_back();
      lastGap = 0;
      continue;
    }
    place(lines.back(), mark);
    // A space doesn't cause a break itself. It may stick out at the end of a line and is removed
    // below.
    if (mark.Code == ' ') {
      lastGap = lines.back().Letters.size();
    } else if (width > 0 && lines.back().Width > width + 0.5f && lines.back().Letters.size() > 1 &&
               (lastGap > 0 || splitsWords)) {
      // Moves the last word to the next line. Words longer than a line are split.
      Line& full = lines.back();
      // Without a space in the line, just the last letter moves. If "ab cde" gets too wide at e,
      // lastGap is 3 and cde moves. At least one letter stays, which the use of back() relies on.
      const size_t keep = lastGap > 0 ? lastGap : full.Letters.size() - 1;
      const std::vector<PlacedLetter> moved(full.Letters.begin() + static_cast<ptrdiff_t>(keep),
                                            full.Letters.end());
      full.Letters.resize(keep);
      full.Width = full.Letters.back().X + full.Letters.back().Advance;
      lines.emplace_back();
      // Places the letters again, because X and Width count from the start of the new line.
      for (const PlacedLetter& letter : moved) place(lines.back(), letter.Mark);
      lastGap = 0;
    }
  }
  const int plain = PixelSize(style, size, 1, pixelsPerUnit);
  for (Line& line : lines) {
    // Must precede PlaceFromLeft: X is still in reading order, so that of the removed space is the
    // width without it. A single line keeps its trailing spaces.
    while (!line.Letters.empty() && line.Letters.back().Mark.Code == ' ' && lines.size() > 1) {
      line.Width = line.Letters.back().X;
      line.Letters.pop_back();
    }
    PlaceFromLeft(line.Letters);
    // An empty line is as high as one in the plain style, others follow their largest letter.
    int largest = line.Letters.empty() ? plain : 0;
    for (const PlacedLetter& letter : line.Letters) largest = std::max(largest, letter.Size);
    line.Ascent = font.Ascent(largest);
    line.Descent = font.Descent(largest);
    line.Height = font.LineHeight(largest) * style.LineSpacing;
  }
  return lines;
}

size_t CountLetters(const std::vector<Line>& lines) {
  size_t count = 0;
  for (const Line& line : lines) count += line.Letters.size();
  return count;
}

/// Makes the lines similarly long without adding a line, which avoids a single word in the last one.
std::vector<Line> Balance(std::vector<Line> lines, const std::vector<MarkedLetter>& letters,
                          const TextStyle& style, float size, float width, float pixelsPerUnit) {
  // Searches for a smaller width that gives as many lines. For two lines in 600 pixels, it starts
  // between 200 and 600 and tries 400, then 300 or 500. Six halvings leave a range of about 6
  // pixels.
  float tooNarrow = width / static_cast<float>(lines.size() + 1);
  for (int i = 0; i < 6; ++i) {
    const float middle = (tooNarrow + width) / 2;
    std::vector<Line> narrower = BreakLines(letters, style, size, middle, pixelsPerUnit);
    // A line break removes a space unless it splits a word. A different number of letters thus reveals a
    // split word, and the result is rejected.
    if (narrower.size() == lines.size() && CountLetters(narrower) == CountLetters(lines)) {
      width = middle;
      lines = std::move(narrower);
    } else {
      tooNarrow = middle;
    }
  }
  return lines;
}

/// Truncates a line that is too long even at the smallest size, and adds an ellipsis.
std::vector<Line> CutShort(std::vector<MarkedLetter> letters, const TextStyle& style, float size, float width,
                           float pixelsPerUnit) {
  constexpr uint32_t ellipsis = 0x2026;
  std::vector<Line> lines;
  do {
    // Each pass drops the last letter and turns the one before it into the ellipsis, so Hello
    // becomes Hel and then He, each with an ellipsis. Needs two letters at the start, and stops at
    // two even if they are too wide.
    letters.pop_back();
    letters.back().Code = ellipsis;
    // A width of 0 turns wrapping off, so the first line holds the whole text.
    lines = BreakLines(letters, style, size, 0, pixelsPerUnit);
  } while (letters.size() > 2 && lines.front().Width > width);
  return lines;
}

/// Returns the width, and the height from the top of the first line to the bottom of the last one.
Vec2 SizeOf(const std::vector<Line>& lines) {
  // With an ascent of 30, a descent of 8 and a line height of 40, two lines are 78 high.
  Vec2 size{0, lines.front().Ascent + lines.back().Descent};
  for (const Line& line : lines) size.X = std::max(size.X, line.Width);
  for (size_t i = 1; i < lines.size(); ++i) size.Y += lines[i].Height;
  return size;
}

}  // namespace

void TextStyle::Describe(Fields& fields) {
  fields("Font", Font);
  fields("Size", Size);
  fields("SmallestSize", SmallestSize);
  fields("Color", Color);
  fields("Outline", Outline);
  fields("OutlineColor", OutlineColor);
  fields("Across", Across);
  fields("Upright", Upright);
  fields("WrapsLines", WrapsLines);
  fields("KeepsWords", KeepsWords);
  fields("LineSpacing", LineSpacing);
}

bool TextStyle::operator==(const TextStyle& other) const {
  const auto all = [](const TextStyle& s) {
    // Set keeps its old layout if the styles are equal, so a new field must be added here too.
    // Fonts are compared by pointer.
    return std::tie(s.Font, s.Size, s.SmallestSize, s.Color, s.Outline, s.OutlineColor, s.Across, s.Upright,
                    s.WrapsLines, s.KeepsWords, s.LineSpacing);
  };
  return all(*this) == all(other);
}

// Measures at the style's full size. Shrinking, balancing and the ellipsis happen only in `Set`.
Vec2 TextLayout::Measure(std::string_view text, const TextStyle& style, float width, float pixelsPerUnit) {
  if (!style.Font || !style.Font->IsUsable() || !(pixelsPerUnit > 0)) return {};
  const auto letters = ReadLetters(text, style);
  const float limit = style.WrapsLines ? width * pixelsPerUnit : 0;
  return SizeOf(BreakLines(letters, style, style.Size, limit, pixelsPerUnit)) / pixelsPerUnit;
}

void TextLayout::Set(std::string_view text, const TextStyle& style, const Rect& box, float pixelsPerUnit) {
  if (_isCurrent && text == _text && box == _box && pixelsPerUnit == _pixelsPerUnit && style == _style)
    return;
  _isCurrent = true;
  _text = text;
  _style = style;
  _box = box;
  _pixelsPerUnit = pixelsPerUnit;
  // Cleared before the check below, so that nothing of the old text remains without a usable font.
  _letters.clear();
  _size = {};
  _lineCount = 0;
  if (!style.Font || !style.Font->IsUsable() || !(pixelsPerUnit > 0)) return;
  Font& font = *style.Font;
  const auto marked = ReadLetters(text, style);
  const float width = style.WrapsLines ? box.Width * pixelsPerUnit : 0;
  float size = style.Size;
  std::vector<Line> lines = BreakLines(marked, style, size, width, pixelsPerUnit);
  // Refers to `lines`, so each call judges the latest attempt. One pixel of tolerance absorbs
  // rounding.
  const auto fits = [&] {
    const Vec2 wanted = SizeOf(lines);
    return wanted.X <= box.Width * pixelsPerUnit + 1 && wanted.Y <= box.Height * pixelsPerUnit + 1;
  };
  while (style.SmallestSize > 0 && size > style.SmallestSize && !fits()) {
    // From 32 with a smallest size of 28, this tries 29.44 and then 28 instead of 27.08.
    size = std::max(style.SmallestSize, size * 0.92f);
    lines = BreakLines(marked, style, size, width, pixelsPerUnit);
  }
  const float room = box.Width * pixelsPerUnit;
  // The loop above has already reached the smallest size if the line is still too wide here.
  // CutShort removes a letter at once, hence the minimum length.
  if (!style.WrapsLines && style.SmallestSize > 0 && lines.size() == 1 && marked.size() > 2 &&
      lines.front().Width > room + 1) {
    lines = CutShort(marked, style, size, room, pixelsPerUnit);
  }
  // Waits until the size is final, since Balance compares line breaks at one size.
  if (width > 0 && lines.size() > 1 && style.Across == TextAcross::Middle) {
    lines = Balance(std::move(lines), marked, style, size, width, pixelsPerUnit);
  }

  const float unit = 1 / pixelsPerUnit;
  const Vec2 pixelSize = SizeOf(lines);
  _size = pixelSize * unit;
  _lineCount = static_cast<int>(lines.size());
  // A thin outline keeps at least one pixel: 0.2 units at 2 pixels per unit would otherwise round
  // to 0.
  const int outline =
      style.Outline > 0
          ? static_cast<int>(std::lround(std::clamp(style.Outline * pixelsPerUnit, 1.0f, 40.0f)))
          : 0;
  const float rest = box.Height - _size.Y;
  // The alignments count 0, 1, 2, so their halves are shares of the free space. If 60 units are
  // free, Middle starts 30 below the top. If the text is too high, `rest` is negative and Middle
  // lets it stick out evenly.
  const float top = box.Top() - rest * (static_cast<float>(style.Upright) / 2);
  float baseline = top - lines.front().Ascent * unit;
  // Aligns letters to whole pixels, which makes unscaled text sharper.
  const auto snap = [&](float value) { return std::round(value * pixelsPerUnit) * unit; };
  for (size_t i = 0; i < lines.size(); ++i) {
    if (i > 0) baseline -= lines[i].Height * unit;
    // Snaps a copy, so that rounding errors don't add up from line to line.
    const float lineBase = snap(baseline);
    const float start =
        snap(box.X + (box.Width - lines[i].Width * unit) * (static_cast<float>(style.Across) / 2));
    for (const PlacedLetter& placed : lines[i].Letters) {
      const Look& look = placed.Mark.How;
      Letter letter;
      letter.Code = placed.Mark.Code;
      letter.Baseline = lineBase;
      letter.Color = look.Color;
      letter.Face = font.GetGlyph(letter.Code, placed.Size, look.IsBold, 0);
      const Glyph& face = *letter.Face;
      // Letters without a picture stay in the list but get no outline, so Draw divides only by the
      // sizes of faces that aren't empty.
      letter.IsVisible = !face.IsEmpty();
      if (outline && letter.IsVisible)
        letter.Outline = font.GetGlyph(letter.Code, placed.Size, look.IsBold, outline);
      const float left = start + (placed.X + face.Left) * unit, right = left + face.Width * unit;
      const float low = lineBase + face.Bottom * unit, high = low + face.Height * unit;
      // Slants around the baseline: a point 10 units above it moves 2 to the right, and points
      // below it move left.
      const float slant = look.IsItalic ? 0.2f : 0;
      const float leanLow = (low - lineBase) * slant, leanHigh = (high - lineBase) * slant;
      letter.Corners[0] = {left + leanLow, low};
      letter.Corners[1] = {left + leanHigh, high};
      letter.Corners[2] = {right + leanHigh, high};
      letter.Corners[3] = {right + leanLow, low};
      _letters.push_back(std::move(letter));
    }
  }
}

void TextLayout::Draw(DrawList& list, DrawPlace place, const ::Color& tint) const {
  const auto draw = [&](const Letter& letter, const Glyph& glyph, const ::Color& color) {
    // Position of the outline relative to the letter's own frame, so that bent letters keep their outline.
    const Glyph& face = *letter.Face;
    // In fractions of the face, which itself spans 0 to 1. An outline reaches beyond that where it
    // is larger.
    const float left = (glyph.Left - face.Left) / face.Width, right = left + glyph.Width / face.Width;
    const float low = (glyph.Bottom - face.Bottom) / face.Height, high = low + glyph.Height / face.Height;
    // Three corners define the frame, and the upper right one follows from them.
    const Vec2 across = letter.Corners[3] - letter.Corners[0], up = letter.Corners[1] - letter.Corners[0];
    const auto corner = [&](float x, float y, float u, float v) {
      const Vec2 at = letter.Corners[0] + across * x + up * y;
      return DrawVertex{at.X, at.Y, u, v, color};
    };
    const auto& picture = glyph.Picture;
    list.AddQuad(
        place, picture.Page.get(),
        {corner(left, low, picture.Left, picture.Bottom), corner(left, high, picture.Left, picture.Top),
         corner(right, high, picture.Right, picture.Top), corner(right, low, picture.Right, picture.Bottom)});
  };
  const ::Color& outline = _style.OutlineColor;
  // All outlines come first, so that none covers the face of a neighbouring letter.
  for (const Letter& letter : _letters) {
    if (letter.Outline) draw(letter, *letter.Outline, outline.WithAlpha(outline.A * letter.Color.A) * tint);
  }
  for (const Letter& letter : _letters) {
    if (letter.IsVisible) draw(letter, *letter.Face, letter.Color * tint);
  }
}

std::string TextLayout::Escape(std::string_view text) {
  std::string escaped;
  // Works on single bytes, since those of longer UTF-8 letters are at least 80 hexadecimal. The
  // ampersand is replaced too, or an escape already in the text would be read as one.
  for (const char letter : text) {
    if (letter == '<') {
      escaped += "&lt;";
    } else if (letter == '&') {
      escaped += "&amp;";
    } else {
      escaped += letter;
    }
  }
  return escaped;
}

std::string TextLayout::Plain(std::string_view text) {
  std::string plain;
  // Uses the same reader as Set, so the same tags vanish, and br becomes a line break. Colour and
  // size don't affect the codes.
  for (const MarkedLetter& letter : MarkupReader({}, 32).Read(text)) {
    const uint32_t code = letter.Code;
    if (code < 0x80) {
      plain += static_cast<char>(code);
    } else if (code < 0x800) {
      // Encodes the code as UTF-8 again. For example, e9 becomes c3 a9 in hexadecimal.
      plain += {static_cast<char>(0xc0 | code >> 6), static_cast<char>(0x80 | (code & 63))};
    } else if (code < 0x10000) {
      plain += {static_cast<char>(0xe0 | code >> 12), static_cast<char>(0x80 | (code >> 6 & 63)),
                static_cast<char>(0x80 | (code & 63))};
    } else {
      plain += {static_cast<char>(0xf0 | code >> 18), static_cast<char>(0x80 | (code >> 12 & 63)),
                static_cast<char>(0x80 | (code >> 6 & 63)), static_cast<char>(0x80 | (code & 63))};
    }
  }
  return plain;
}

std::string TextLayout::Printable(std::string_view text, const Font& font) {
  std::string printable;
  for (size_t at = 0; at < text.size();) {
    const size_t start = at;
    // NextLetter moves `at` behind the letter, so its bytes are copied unchanged. Markup isn't
    // parsed here; its characters are tested like others.
    if (font.HasLetter(NextLetter(text, at))) printable += text.substr(start, at - start);
  }
  return printable;
}
