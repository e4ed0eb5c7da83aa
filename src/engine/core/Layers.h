#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

/// Named collision layers, 32 at most. A name gets its number on first use.
class Layers {
 public:
  static int Number(std::string_view name);
  static std::string Name(int number);
  /// Returns a bit mask of these layers, for queries.
  static uint32_t Mask(std::initializer_list<std::string_view> names);
  static constexpr uint32_t All = ~0u;
};
