/*
 * Describes the customer presets and renames values throughout them. A rename treats its text as a
 * preset name, a character, an element and, if both texts are whole numbers, a patience.
 */
#include "level/match3/stages/CustomerPresetsProfile.h"

#include <charconv>

namespace {

// The whole text must be a number that fits: "12" gives 12, while "12a", an empty text or an
// overflow gives nothing.
std::optional<int> ReadWholeNumber(const std::string& text) {
  int number = 0;
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

}  // namespace

void CustomerPreset::Describe(Fields& fields) {
  fields("CharacterName", CharacterName);
  fields("ElementName", ElementName);
  fields("MaxIgnoredTurnsBeforeCustomerTaunt", MaxIgnoredTurnsBeforeCustomerTaunt);
}

void CustomerPresetsProfile::ReplacePresetWith(const std::string& from, const std::string& to) {
  if (from == to) return;
  if (auto preset = Customers.Get(from)) {
    Customers.Remove(from);
    Customers.Set(to, std::move(preset));
  }
  const std::optional<int> fromNumber = ReadWholeNumber(from);
  const std::optional<int> toNumber = ReadWholeNumber(to);
  for (const auto& [name, preset] : Customers) {
    if (preset->CharacterName == from) preset->CharacterName = to;
    if (preset->ElementName == from) preset->ElementName = to;
    // Renaming "3" to "5" changes every patience of 3 to 5; renaming "3" to "five" leaves the
    // patience alone.
    if (fromNumber && toNumber && preset->MaxIgnoredTurnsBeforeCustomerTaunt == *fromNumber) {
      preset->MaxIgnoredTurnsBeforeCustomerTaunt = *toNumber;
    }
  }
}

void CustomerPresetsProfile::Describe(Fields& fields) {
  fields("Customers", Customers);
}
