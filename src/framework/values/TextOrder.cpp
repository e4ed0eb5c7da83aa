/*
 * Compares texts byte by byte through a table of sort positions built at compile time. The first
 * difference in position decides, then the length, then the first difference in case.
 */
#include "framework/values/TextOrder.h"

#include <array>

namespace {

/// Sort position of each byte. Non-ASCII characters are sorted by their bytes.
constexpr std::array<int, 256> MakePlaces() {
  constexpr std::string_view order = " _-,;:!?.'\"()[]{}@*/\\&#%`^+<=>|~$0123456789";
  std::array<int, 256> places{};
  // Start values; the loops below overwrite those of punctuation, digits and letters. Control
  // characters stay first, and bytes outside ASCII stay above 255, after the letters.
  for (int c = 0; c < 256; ++c) places[c] = c < ' ' ? c : 256 + c;
  for (size_t i = 0; i < order.size(); ++i)
    places[static_cast<unsigned char>(order[i])] = 64 + static_cast<int>(i);
  for (int letter = 'a'; letter <= 'z'; ++letter) places[letter] = places[letter - 'a' + 'A'] = 128 + letter;
  return places;
}

constexpr std::array<int, 256> Places = MakePlaces();

}  // namespace

int CompareTexts(std::string_view one, std::string_view two) {
  int byCase = 0;
  for (size_t i = 0; i < one.size() && i < two.size(); ++i) {
    const auto a = static_cast<unsigned char>(one[i]);
    const auto b = static_cast<unsigned char>(two[i]);
    if (Places[a] != Places[b]) return Places[a] - Places[b];
    // Lower-case letters have greater codes and come first.
    if (byCase == 0) byCase = b - a;
  }
  // Length outranks case, so "Ab" comes before "abc".
  if (one.size() != two.size()) return one.size() < two.size() ? -1 : 1;
  return byCase;
}
