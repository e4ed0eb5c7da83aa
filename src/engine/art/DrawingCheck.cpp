/*
 * Scans the tags of a drawing from start to end without building a tree, and stops at the first
 * problem. Each start tag is checked by its name, then attribute by attribute. A stack of open
 * elements hands the accumulated scale and the clip state down to the children, while the counts
 * of elements and line lengths run over the whole drawing.
 */
#include "engine/art/DrawingCheck.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numeric>
#include <vector>

namespace {

constexpr std::string_view Elements[] = {"svg",  "defs",     "g",    "path",           "ellipse",
                                         "rect", "clipPath", "stop", "linearGradient", "radialGradient"};
// MaxNumber applies to each single number, MaxScale to the product of nested scales, MinDashLength
// to the sum of a dash pattern, and MaxTotalLength to the sum of the numbers in all path data.
constexpr double MaxNumber = 10000, MaxScale = 100, MinDashLength = 2, MaxTotalLength = 3e7;
constexpr size_t MaxNesting = 50, MaxElements = 20000;

// Includes the colon, so that "xlink:href" is one name and the test for "href" at its end finds
// it.
bool IsPartOfName(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_' ||
         c == ':' || c == '.';
}

/// Returns the absolute values of the numbers in an attribute. Skips colours and references such as #a1.
std::vector<double> Numbers(std::string_view value) {
  std::vector<double> numbers;
  for (size_t i = 0; i < value.size();) {
    // Without this, the digits of "#a1" or "url(#g20000)" would count as numbers.
    if (value[i] == '#') {
      while (++i < value.size() && IsPartOfName(value[i])) {
      }
      continue;
    }
    double number = 0;
    const auto [end, error] = std::from_chars(value.data() + i, value.data() + value.size(), number);
    if (end == value.data() + i) {
      ++i;
      continue;
    }
    // Numbers that don't fit a double are stored as twice the limit, so CheckAttribute rejects
    // them.
    numbers.push_back(error == std::errc() ? std::abs(number) : MaxNumber * 2);
    i = static_cast<size_t>(end - value.data());
  }
  return numbers;
}

class Checker {
 public:
  explicit Checker(std::string_view text) : _text(text) {}

  std::string Run() {
    // While CheckTag runs, `_at` stays on the "<". It moves behind the tag only on success, so
    // after a problem the newlines before it give the line of the faulty tag.
    while ((_at = _text.find('<', _at)) != _text.npos) {
      std::string problem = CheckTag();
      if (problem.empty()) continue;
      return "line " +
             std::to_string(1 + std::count(_text.begin(), _text.begin() + static_cast<long>(_at), '\n')) +
             ": " + problem;
    }
    return "";
  }

 private:
  // What an element passes on to its children: the product of all scales so far, and whether a
  // clipPath surrounds it.
  struct Open {
    double Scale;
    bool IsClip;
  };

  std::string CheckTag() {
    // Comments are skipped as a whole, since they may contain "<".
    if (StartsWith("<!--")) return SkipTo("-->");
    if (StartsWith("<?xml")) return SkipTo("?>");
    if (StartsWith("</")) {
      if (!_open.empty()) _open.pop_back();
      return SkipTo(">");
    }
    size_t at = _at + 1;
    const std::string_view name = TakeName(at);
    // Declarations such as "<!DOCTYPE" give an empty name, because "!" isn't part of one, and are
    // rejected here too.
    if (std::ranges::count(Elements, name) == 0) {
      return "drawings have no " + (name.empty() ? "such element" : "<" + std::string(name) + ">");
    }
    if (++_count > MaxElements || _open.size() > MaxNesting) return "the drawing has too many elements";
    // Starts as a copy of the parent's entry. It is pushed only for ">", since an element closed
    // with "/>" has no children.
    Open self = _open.empty() ? Open{1, false} : _open.back();
    self.IsClip = self.IsClip || name == "clipPath";
    while (true) {
      at = std::min(_text.find_first_not_of(" \t\r\n", at), _text.size());
      if (_text.substr(at, 2) == "/>") {
        _at = at + 2;
        return "";
      }
      if (_text.substr(at, 1) == ">") {
        _open.push_back(self);
        _at = at + 1;
        return "";
      }
      const std::string_view attribute = TakeName(at);
      const size_t quote = std::min(_text.find_first_not_of(" \t\r\n=", at), _text.size());
      const size_t end = quote < _text.size() ? _text.find(_text[quote], quote + 1) : _text.npos;
      if (attribute.empty() || end == _text.npos || (_text[quote] != '"' && _text[quote] != '\'')) {
        return "<" + std::string(name) + "> can't be read";
      }
      const std::string problem = CheckAttribute(attribute, _text.substr(quote + 1, end - quote - 1), self);
      if (!problem.empty()) return problem;
      at = end + 1;
    }
  }

  std::string CheckAttribute(std::string_view name, std::string_view value, Open& self) {
    if (name == "id" || name == "xmlns") return "";
    // References could repeat or nest content, which the limits here don't count. Within a
    // clipPath this includes "url", so that clips can't refer to further clips.
    if (name.ends_with("href") || value.find('&') != value.npos ||
        (self.IsClip && value.find("url") != value.npos)) {
      return std::string(name) + " must not use something else";
    }
    const std::vector<double> numbers = Numbers(value);
    if (std::ranges::any_of(numbers, [](double number) { return number > MaxNumber; })) {
      return std::string(name) + " has too large a number";
    }
    // Adds up the absolute coordinates of all paths as a rough measure of their length.
    if (name == "d" && (_lines += std::accumulate(numbers.begin(), numbers.end(), 0.0)) > MaxTotalLength) {
      return "the drawing's lines are too long";
    }
    if (name == "style" && !value.starts_with("stroke-linecap:"))
      return "a style sets just the ends of lines";
    // A pattern of "1 0.5" sums up to 1.5 and is rejected. So is "none", which has no numbers.
    if (name == "stroke-dasharray" && std::accumulate(numbers.begin(), numbers.end(), 0.0) < MinDashLength) {
      return "the dashes are too short";
    }
    // Matches both "transform" and "gradientTransform".
    if (!name.ends_with("ransform")) return "";
    if (value.find("matrix") != value.npos || value.find("skew") != value.npos) {
      return "a transform moves, turns and scales";
    }
    for (size_t at = value.find("scale"); at != value.npos; at = value.find("scale", at + 1)) {
      for (const double number : Numbers(value.substr(at, value.find(')', at) - at))) {
        // Every factor counts, so "scale(2 3)" multiplies by 6. Factors below 1 count as 1, so
        // shrinking can't offset an enlargement elsewhere: scale(20) within scale(10) gives 200
        // and is rejected.
        self.Scale *= std::max(1.0, number);
      }
    }
    if (self.Scale > MaxScale) return "the drawing is scaled too much";
    return "";
  }

  bool StartsWith(std::string_view start) const { return _text.substr(_at, start.size()) == start; }
  std::string SkipTo(std::string_view end) {
    const size_t found = _text.find(end, _at);
    if (found == _text.npos) return "the drawing is cut off";
    _at = found + end.size();
    return "";
  }
  std::string_view TakeName(size_t& at) const {
    const size_t start = at;
    while (at < _text.size() && IsPartOfName(_text[at])) ++at;
    return _text.substr(start, at - start);
  }

  std::string_view _text;
  size_t _at = 0, _count = 0;
  std::vector<Open> _open;
  double _lines = 0;
};

}  // namespace

std::string FindUnsupported(std::string_view drawing) {
  return Checker(drawing).Run();
}
