/*
 * Parses the text that `Format` writes back into a position, so both must keep the same separator
 * and order.
 */
#include "level/engine/board/PositionText.h"

#include <charconv>
#include <stdexcept>

#include "framework/core/Text.h"

CellPosition PositionText::Read(const std::string& text) {
  const auto parts = Split<std::string_view>(text, ',');
  if (parts.size() != 2) return {};
  const auto number = [&](std::string_view part) {
    int value = 0;
    const char* end = part.data() + part.size();
    const auto [rest, problem] = std::from_chars(part.data(), end, value);
    // The whole part must be a number: "3x" fails because characters remain, and "3, 4" because a
    // leading space isn't skipped.
    if (problem != std::errc() || rest != end) throw std::invalid_argument("no position: " + text);
    return value;
  };
  return {number(parts[0]), number(parts[1])};
}
