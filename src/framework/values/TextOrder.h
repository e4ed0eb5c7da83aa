#pragma once

#include <string_view>

/// Compares texts in dictionary order, independent of the locale: punctuation before digits before letters,
/// ignoring case. Texts that differ only in case are ordered with lower case first. Returns a value below,
/// equal to or above 0.
int CompareTexts(std::string_view one, std::string_view two);

/// Comparator for sorting.
struct TextOrder {
  bool operator()(std::string_view one, std::string_view two) const { return CompareTexts(one, two) < 0; }
};
