#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/core/AnyValue.h"

/// Splits the text. An empty text gives one empty part. Parts of type `std::string_view` are only valid as
/// long as the text.
template <class Part = std::string>
std::vector<Part> Split(std::string_view text, char separator) {
  std::vector<Part> parts;
  size_t start = 0;
  for (size_t end; (end = text.find(separator, start)) != text.npos; start = end + 1) {
    parts.emplace_back(text.substr(start, end - start));
  }
  parts.emplace_back(text.substr(start));
  return parts;
}

/// Converts text, numbers and bools to text. Returns an empty text for other types.
std::string TextOf(const AnyValue& value);
