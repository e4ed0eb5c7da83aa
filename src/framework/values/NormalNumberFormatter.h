#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Formats numbers for the player, independent of the locale. Formats: "n0" (no decimals, digits in groups of
/// three), "n1", "n2" and so on.
class NormalNumberFormatter {
 public:
  static std::string DisplayInt(int64_t number, std::string_view format);
  static std::string DisplayFloat(float number, std::string_view format) {
    return DisplayDouble(number, format);
  }
  static std::string DisplayDouble(double number, std::string_view format);
};

/// Like NormalNumberFormatter, with spaces between the groups: 1 234 567.
class SpaceNumberFormatter {
 public:
  static std::string DisplayInt(int64_t number, std::string_view format) {
    return DisplayString(NormalNumberFormatter::DisplayInt(number, format));
  }
  static std::string DisplayFloat(float number, std::string_view format) {
    return DisplayDouble(number, format);
  }
  static std::string DisplayDouble(double number, std::string_view format) {
    return DisplayString(NormalNumberFormatter::DisplayDouble(number, format));
  }
  static std::string DisplayString(std::string number);
  /// For round badges, which have room for four characters. Returns "999+" for larger numbers.
  static std::string DisplayInBadge(int64_t number) { return number > 999 ? "999+" : std::to_string(number); }
};
