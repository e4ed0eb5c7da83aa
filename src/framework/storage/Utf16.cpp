/*
 * Converts between UTF-8 and UTF-16 through whole code points. Both directions decode one
 * character, check it and append it in the other encoding; a failed check throws, so no partial
 * result is returned.
 */
#include "framework/storage/Utf16.h"

#include <stdexcept>

namespace {

constexpr char32_t FirstPair = 0x10000;

[[noreturn]] void FailToConvert() {
  throw std::runtime_error("the text is wrongly encoded");
}

// These values are halves of a UTF-16 pair and not characters, so UTF-8 may not contain them.
bool IsSurrogate(char32_t c) {
  return c >= 0xd800 && c < 0xe000;
}

void AppendUnit(Bytes& bytes, char32_t unit) {
  bytes.push_back(static_cast<uint8_t>(unit));
  bytes.push_back(static_cast<uint8_t>(unit >> 8));
}

void AppendCharacter(std::string& text, char32_t c) {
  // Each following byte carries six bits, marked by the top bits 10.
  const auto tail = [&](int shift) { text += static_cast<char>(0x80 | ((c >> shift) & 0x3f)); };
  if (c < 0x80) {
    text += static_cast<char>(c);
  } else if (c < 0x800) {
    text += static_cast<char>(0xc0 | (c >> 6));
    tail(0);
  } else if (c < FirstPair) {
    text += static_cast<char>(0xe0 | (c >> 12));
    tail(6);
    tail(0);
  } else {
    text += static_cast<char>(0xf0 | (c >> 18));
    tail(12);
    tail(6);
    tail(0);
  }
}

}  // namespace

Bytes Utf16FromText(std::string_view text) {
  Bytes bytes;
  // Enough for every input: one byte becomes at most two, and four bytes become a pair of units,
  // also four bytes.
  bytes.reserve(2 * text.size());
  for (size_t i = 0; i < text.size();) {
    const auto first = static_cast<uint8_t>(text[i++]);
    if (first < 0x80) {
      AppendUnit(bytes, first);
      continue;
    }
    const int more = first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : 1;
    // 0xc0 and 0xc1 could only start needlessly long forms of ASCII, and bytes above 0xf4 only
    // characters beyond 0x10ffff.
    if (first < 0xc2 || first > 0xf4 || i + more > text.size()) FailToConvert();
    // Keeps the payload of the first byte: 5, 4 or 3 bits for 1, 2 or 3 following bytes.
    char32_t c = first & (0x3f >> more);
    for (int k = 0; k < more; ++k) {
      const auto next = static_cast<uint8_t>(text[i++]);
      if ((next & 0xc0) != 0x80) FailToConvert();
      c = (c << 6) | (next & 0x3f);
    }
    if (IsSurrogate(c) || c > 0x10ffff) FailToConvert();
    if (c < FirstPair) {
      AppendUnit(bytes, c);
    } else {
      // For example, 0x1f600 leaves 0xf600, which gives the units 0xd83d and 0xde00.
      AppendUnit(bytes, 0xd800 + ((c - FirstPair) >> 10));
      AppendUnit(bytes, 0xdc00 + ((c - FirstPair) & 0x3ff));
    }
  }
  return bytes;
}

std::string TextFromUtf16(const Bytes& bytes) {
  if (bytes.size() % 2 != 0) FailToConvert();
  std::string text;
  text.reserve(bytes.size() / 2);
  const auto unitAt = [&](size_t i) { return static_cast<char32_t>(bytes[i] | (bytes[i + 1] << 8)); };
  for (size_t i = 0; i < bytes.size(); i += 2) {
    char32_t c = unitAt(i);
    if (IsSurrogate(c)) {
      i += 2;
      // Fails if a pair starts with its second half or if the text ends after the first.
      if (c >= 0xdc00 || i >= bytes.size()) FailToConvert();
      const char32_t second = unitAt(i);
      if (second < 0xdc00 || second >= 0xe000) FailToConvert();
      c = FirstPair + ((c - 0xd800) << 10) + (second - 0xdc00);
    }
    AppendCharacter(text, c);
  }
  return text;
}
