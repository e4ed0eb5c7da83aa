#pragma once

#include <string>
#include <string_view>

/// The difference between two JSON texts, as a JSON text (RFC 6902).
class JsonPatch {
 public:
  /// What turns the one into the other. Both throw a `JsonError` for texts that can't be read.
  static std::string Make(std::string_view from, std::string_view to);
  /// Also throws when the patch was made for another text.
  static std::string Apply(std::string_view text, std::string_view patch);
};
