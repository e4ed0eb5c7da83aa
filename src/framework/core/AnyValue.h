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

  AnyValue() = default;
  AnyValue(bool value) : Value(value) {}
  AnyValue(int value) : Value(int64_t{value}) {}
  AnyValue(int64_t value) : Value(value) {}
  AnyValue(double value) : Value(value) {}
  AnyValue(const char* value) : Value(std::string(value)) {}
  AnyValue(std::string value) : Value(std::move(value)) {}
  AnyValue(List value) : Value(std::move(value)) {}
  AnyValue(Map value) : Value(std::move(value)) {}

  bool IsNone() const { return Value.index() == 0; }
  template <class T>
  const T* As() const {
    return std::get_if<T>(&Value);
  }
};
