#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "framework/core/OrderedMap.h"

/// A value whose kind only the data knows: nothing, a truth value, a whole or fractional number, a text,
/// a list or a map.
class AnyValue {
 public:
  using List = std::vector<AnyValue>;
  using Map = OrderedMap<std::string, AnyValue>;
  std::variant<std::monostate, bool, int64_t, double, std::string, List, Map> Value;

  AnyValue();
  AnyValue(bool value);
  AnyValue(int value);
  AnyValue(int64_t value);
  AnyValue(double value);
  AnyValue(const char* value);
  AnyValue(std::string value);
  AnyValue(List value);
  AnyValue(Map value);
  // Not inline: nearly every file includes this, and would instantiate all of the variant.
  AnyValue(const AnyValue& other);
  AnyValue(AnyValue&& other) noexcept;
  AnyValue& operator=(const AnyValue& other);
  AnyValue& operator=(AnyValue&& other) noexcept;
  ~AnyValue();

  bool IsNone() const { return Value.index() == 0; }
  template <class T>
  const T* As() const {
    return std::get_if<T>(&Value);
  }
};
