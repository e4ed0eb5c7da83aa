#pragma once

#include <string_view>

/// Compares texts as a dictionary sorts words, the same on every machine whatever its language: punctuation
/// before digits before letters, upper and lower case together. Texts that differ only in case put lower case
/// first. Below 0, 0 or above 0.
int CompareTexts(std::string_view one, std::string_view two);

/// That order for sorting.
struct TextOrder {
  bool operator()(std::string_view one, std::string_view two) const { return CompareTexts(one, two) < 0; }
};
