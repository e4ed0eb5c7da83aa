/*
 * Tries the types with a text form in turn; 15 significant digits hide binary rounding, so 0.1 +
 * 0.2 gives "0.3".
 */
#include "framework/core/Text.h"

#include <spdlog/fmt/fmt.h>

std::string TextOf(const AnyValue& value) {
  if (const auto* text = value.As<std::string>()) return *text;
  if (const auto* whole = value.As<int64_t>()) return fmt::to_string(*whole);
  if (const auto* number = value.As<double>()) return fmt::format("{:.15g}", *number);
  if (const auto* truth = value.As<bool>()) return *truth ? "True" : "False";
  return "";
}
