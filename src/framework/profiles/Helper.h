#pragma once

#include <string>
#include <string_view>

class Helper {
 public:
  /// Removes whitespace from JSON text, except within strings.
  static std::string RemoveWhitespace(std::string_view data);
};
