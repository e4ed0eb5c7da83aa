/*
 * Formats numbers in two steps: the value becomes plain digits with the requested decimal places,
 * then Group inserts commas. The variant with spaces takes that finished text and replaces the
 * commas.
 */
#include "framework/values/NormalNumberFormatter.h"

#include <spdlog/fmt/fmt.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace {

// Accepts one digit after the letter, so "n10" throws.
int DecimalPlaces(std::string_view format) {
  if (format.size() == 2 && (format[0] == 'n' || format[0] == 'N') && format[1] >= '0' && format[1] <= '9') {
    return format[1] - '0';
  }
  throw std::invalid_argument("unknown number format " + std::string(format));
}

/// Adds separators to the digits before the decimal point.
std::string Group(std::string digits) {
  const size_t start = digits.starts_with('-') ? 1 : 0;
  size_t end = std::min(digits.find('.'), digits.size());
  // Goes from right to left, so that an insertion doesn't move the places still to come:
  // -1234567.5 becomes -1234,567.5, then -1,234,567.5.
  while (end > start + 3) {
    end -= 3;
    digits.insert(end, 1, ',');
  }
  return digits;
}

}  // namespace

std::string NormalNumberFormatter::DisplayInt(int64_t number, std::string_view format) {
  const int places = DecimalPlaces(format);
  std::string digits = std::to_string(number);
  if (places > 0) digits.append(1, '.').append(places, '0');
  return Group(digits);
}

std::string NormalNumberFormatter::DisplayDouble(double number, std::string_view format) {
  const int places = DecimalPlaces(format);
  if (!std::isfinite(number)) return fmt::format("{}", number);
  // Rounds halves away from zero; the standard formatting rounds to the even neighbour.
  const double scale = std::pow(10.0, places);
  // Larger products skip this step, because doubles run out of fractional digits towards 2^53,
  // about 9e15.
  if (std::abs(number * scale) < 1e15) number = std::round(number * scale) / scale;
  if (number == 0) number = 0;  // no "-0"
  return Group(fmt::format("{:.{}f}", number, places));
}

std::string SpaceNumberFormatter::DisplayString(std::string number) {
  std::replace(number.begin(), number.end(), ',', ' ');
  return number;
}
