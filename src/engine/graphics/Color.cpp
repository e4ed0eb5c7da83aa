/*
 * Converts colours from and to hexadecimal text; names are looked up first and then parsed as
 * digits, too.
 */
#include "engine/graphics/Color.h"

#include <charconv>

std::optional<Color> Color::Parse(std::string_view text) {
  static constexpr std::pair<std::string_view, std::string_view> names[] = {
      {"white", "ffffff"}, {"black", "000000"},  {"red", "ff0000"},    {"green", "008000"},
      {"blue", "0000ff"},  {"yellow", "ffff00"}, {"orange", "ff8000"}, {"purple", "a020f0"},
      {"grey", "808080"},  {"clear", "00000000"}};
  for (const auto& [name, digits] : names) {
    if (text == name) return Parse(digits);
  }
  if (text.starts_with('#')) text.remove_prefix(1);
  std::string digits(text);
  // Doubles each digit, so "f80" becomes "ff8800", and the next line makes it opaque: "ff8800ff".
  if (digits.size() == 3) digits = {text[0], text[0], text[1], text[1], text[2], text[2]};
  if (digits.size() == 6) digits += "ff";
  uint32_t value = 0;
  const char* end = digits.data() + digits.size();
  // Eight hexadecimal digits always fit into 32 bits. Stopping before the end means that there was
  // another character.
  if (digits.size() != 8 || std::from_chars(digits.data(), end, value, 16).ptr != end) return std::nullopt;
  const auto part = [value](int shift) { return static_cast<float>(value >> shift & 255) / 255; };
  return Color{part(24), part(16), part(8), part(0)};
}

std::string Color::ToText() const {
  const auto part = [](float value) {
    return static_cast<int>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
  };
  std::string text = fmt::format("#{:02X}{:02X}{:02X}", part(R), part(G), part(B));
  // Compares the rounded value, so an alpha of 0.999 counts as opaque.
  if (part(A) != 255) text += fmt::format("{:02X}", part(A));
  return text;
}
