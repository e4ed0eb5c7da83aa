#pragma once

#include <string>
#include <string_view>

class Helper {
 public:
  /// Compacts JSON text: whitespace goes, except inside quoted texts.
  static std::string RemoveWhitespace(std::string_view data);
};
