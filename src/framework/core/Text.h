#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/core/AnyValue.h"

/// The parts between the separators; one empty part for an empty text. As views they end with the text.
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

/// A text, number or truth value as text; empty for anything else.
std::string TextOf(const AnyValue& value);
