/*
 * Parses a position by dropping spaces, splitting at the comma and reading both halves as
 * integers.
 */
#include "level/engine/board/CellPosition.h"

#include <charconv>

std::optional<CellPosition> CellPosition::FromString(const std::string& text) {
  std::string plain;
  for (char c : text) {
    if (c != ' ') plain += c;
  }
  const size_t comma = plain.find(',');
  if (comma == std::string::npos || plain.find(',', comma + 1) != std::string::npos) return std::nullopt;
  const auto number = [&](size_t from, size_t to) {
    int value = 0;
    const char* end = plain.data() + to;
    const auto [rest, problem] = std::from_chars(plain.data() + from, end, value);
    // The number must fill the whole part, so "4x", "+4", an empty part and an overflowing number
    // all give 0.
    return problem == std::errc() && rest == end ? value : 0;
  };
  return CellPosition{number(0, comma), number(comma + 1, plain.size())};
}
