#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "framework/core/Fields.h"

/// Names of animations or states by number, usually those of an enum with `EnumNames`.
struct AnimationEnum {
  const char* const* Names = nullptr;
  size_t Count = 0;

  template <NamedEnum E>
  static AnimationEnum Of() {
    return {EnumNames<E>::Names, std::size(EnumNames<E>::Names)};
  }
  /// Returns an empty name for unknown numbers.
  std::string NameOf(int value) const {
    return value >= 0 && static_cast<size_t>(value) < Count ? Names[value] : "";
  }
  std::optional<int> Parse(std::string_view name) const {
    for (size_t value = 0; value < Count; ++value) {
      if (name == Names[value]) return static_cast<int>(value);
    }
    return {};
  }
};
