/*
 * Finds text on the screen that a player couldn't read properly, because it is unfilled, too
 * small, cut, broken, out of place or covered. A SeenText measures its label once, when it is
 * constructed, and the other methods judge those measurements, so it holds for that moment's
 * layout only. FindLostTexts builds one for each label, skips what isn't seen, and reports at most
 * one fault of the text itself and each overlap with a text before it.
 */
#include "LostTexts.h"

#include <regex>

#include <spdlog/fmt/fmt.h>

#include "engine/core/Engine.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "presentation/views/ToolTip.h"

// Climbs through the parents as long as they have a rectangle, so _screen ends as the topmost of
// them. The opacities are multiplied on the way: a label with 0.8 in a group with 0.5 has 0.4 and
// counts as not seen.
SeenText::SeenText(Label& label) : _label(label), _text(TextLayout::Plain(label.Text)) {
  float alpha = label.Color.A;
  for (const EngineObject* object = &label.Object(); object && object->GetRect(); object = object->Parent()) {
    _screen = object;
    if (const auto* group = object->GetComponent<UiGroup>()) alpha *= group->Alpha;
  }
  // Text in a list isn't checked, because it can be scrolled into view.
  const EngineObject& place = label.Object();
  _isTip = place.GetComponentInParent<ToolTip>();
  // A tip inside a list is checked nevertheless.
  const bool isRolled = place.GetComponentInParent<ScrollView>() && !_isTip;
  IsSeen = !_text.empty() && !isRolled && alpha >= 0.5f && _screen;
  if (_screen) Measure();
}

// Returns the first fault found, or an empty string.
std::string SeenText::FindFault() const {
  // Matches what is left of unfilled text: two dollar signs, a brace before a digit as in {0, or
  // words joined by an underscore.
  static const std::regex placeholder(R"(\$\$|\{\d|[A-Za-z]+_[A-Za-z_]+)");
  if (std::regex_search(_text, placeholder)) return "isn't written";
  const Rect box = _label.GetRect()->LocalRect();
  // Glyphs may extend slightly beyond the label's rectangle, but whole lines may not.
  if (_low.X < box.X - 4 || _high.X > box.Right() + 4 || _low.Y < box.Y - 8 || _high.Y > box.Top() + 8)
    return "leaves its place";
  if (const Button* button = FindButton(); button && !IsWithin(button->GetRect()->WorldRect(), 0))
    return "leaves its button";
  if (_isCut) return "is cut short";
  if (_isBroken) return "breaks within a word";
  // 12 units are eight pixels on the smallest tested screen, 360 x 640.
  if (_size < 12) return fmt::format("is too small ({:.1f})", _size);
  return "";
}

bool SeenText::LeavesScreen() const {
  return !IsWithin(_screen->GetRect()->WorldRect(), 1);
}

bool SeenText::Covers(const SeenText& other) const {
  if (_isTip || other._isTip || _screen != other._screen) return false;
  // Texts may overlap by up to two units. At scale 1, a text from 0 to 100 and one from 99 to 200
  // don't collide, because 99 + 2 isn't below 100.
  const float unit = _screen->GetTransform().WorldScale().X * 2;
  return Place.X + unit < other.Place.Right() && other.Place.X + unit < Place.Right() &&
         Place.Y + unit < other.Place.Top() && other.Place.Y + unit < Place.Top();
}

std::string SeenText::Describe() const {
  return _label.Object().Path() + " \"" + _text + "\"";
}

void SeenText::Measure() {
  // The limits start reversed, so the first visible corner replaces them. Without a visible
  // letter, the box stays inverted, fits all limits and overlaps nothing.
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  _low = low, _high = high;
  const auto grow = [](Vec2& from, Vec2& to, Vec2 point) {
    from = {std::min(from.X, point.X), std::min(from.Y, point.Y)};
    to = {std::max(to.X, point.X), std::max(to.Y, point.Y)};
  };
  size_t breaks = 0;
  const std::vector<TextLayout::Letter>& letters = _label.Letters();
  for (size_t i = 0; i < letters.size(); ++i) {
    const TextLayout::Letter& letter = letters[i];
    // An ellipsis that the text itself doesn't contain was added by the layout.
    if (letter.Code == 0x2026 && _text.find("\u2026") == _text.npos) _isCut = true;
    if (i > 0 && letter.Baseline != letters[i - 1].Baseline) ++breaks;
    if (!letter.IsVisible) continue;
    for (const Vec2 corner : letter.Corners) {
      grow(_low, _high, corner);
      grow(low, high, _label.GetTransform().ToWorld().Apply(corner));
    }
    // The height at size 100 turns the drawn height into a font size: a glyph 70 high there and 14
    // high here has size 20. The smallest one counts.
    const float drawn = _label.Style.Font->GetGlyph(letter.Code, 100, false, 0)->Height;
    if (std::isalnum(static_cast<int>(letter.Code & 127)))
      _size = std::min(_size, (letter.Corners[1].Y - letter.Corners[0].Y) / drawn * 100);
  }
  Place = {low.X, low.Y, high.X - low.X, high.Y - low.Y};
  // A line break between words replaces the space.
  const auto isLetter = [](char byte) { return (byte & 0xc0) != 0x80; };
  // Broken at its space, "ab cd" has 4 letters and 1 break, which equals its 5 characters. Broken
  // inside, "abcd" has 4 + 1 against 4.
  _isBroken = letters.size() + breaks > static_cast<size_t>(std::ranges::count_if(_text, isLetter));
}

bool SeenText::IsWithin(const Rect& limits, float units) const {
  const float margin = units * _screen->GetTransform().WorldScale().X;
  return Place.X >= limits.X - margin && Place.Right() <= limits.Right() + margin &&
         Place.Y >= limits.Y - margin && Place.Top() <= limits.Top() + margin;
}

// Returns the nearest parent button that contains the middle of the text. Another element in
// between ends the search, since the text then belongs to that.
const Button* SeenText::FindButton() const {
  for (const EngineObject* object = _label.Object().Parent(); object; object = object->Parent()) {
    const auto* button = object->GetComponent<Button>();
    if (button && button->GetRect()->WorldRect().Contains(Place.Center())) return button;
    if (object->GetComponent<UiElement>()) return nullptr;
  }
  return nullptr;
}

std::vector<std::string> FindLostTexts(const Engine& game) {
  std::vector<std::string> lost;
  std::vector<SeenText> seen;
  for (Label* label : game.FindComponents<Label>()) {
    const SeenText text(*label);
    if (!text.IsSeen) continue;
    const std::string fault = text.LeavesScreen() ? "leaves the screen" : text.FindFault();
    if (!fault.empty()) lost.push_back(text.Describe() + " " + fault);
    for (const SeenText& other : seen) {
      // Only earlier texts are compared, so each pair is reported once at most.
      if (text.Covers(other)) lost.push_back(text.Describe() + " lies on " + other.Describe());
    }
    seen.push_back(text);
  }
  return lost;
}

bool MatchesPattern(const std::string& text, const std::string& pattern) {
  // The pattern must match the whole text, not just a part.
  return std::regex_match(text, std::regex(pattern));
}
