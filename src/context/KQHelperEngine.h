#pragma once

#include <string_view>

#include "framework/core/Fields.h"

class KQHelperEngine {
 public:
  /// Returns the enum value with this name, or the given default.
  template <NamedEnum E>
  static E SafeEnumParse(std::string_view text, E otherwise) {
    for (size_t i = 0; i < std::size(EnumNames<E>::Names); ++i) {
      if (text == EnumNames<E>::Names[i]) return static_cast<E>(i);
    }
    return otherwise;
  }
};
