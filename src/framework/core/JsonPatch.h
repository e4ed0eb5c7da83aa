#pragma once

#include <string>
#include <string_view>

/// The difference between two JSON texts, as a JSON text (RFC 6902).
class JsonPatch {
 public:
  /// Returns the patch that turns one text into the other. Both functions throw a `JsonError` for invalid
  /// texts.
  static std::string Make(std::string_view from, std::string_view to);
  /// Also throws if the patch changes or removes values that the text doesn't contain.
  static std::string Apply(std::string_view text, std::string_view patch);
};
