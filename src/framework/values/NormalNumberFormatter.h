#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Writes numbers for the player, the same on every machine. The formats are "n0" (whole, grouped in threes)
/// and the like with more decimal places.
class NormalNumberFormatter {
 public:
  static std::string DisplayInt(int64_t number, std::string_view format);
  static std::string DisplayFloat(float number, std::string_view format) {
    return DisplayDouble(number, format);
  }
  static std::string DisplayDouble(double number, std::string_view format);
};

/// The same with spaces between the groups: 1 234 567.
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
};
