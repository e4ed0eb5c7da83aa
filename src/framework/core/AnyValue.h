#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "framework/core/OrderedMap.h"

/// A dynamically typed value: none, bool, integer, floating-point number, text, list or map.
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
  // Defined in the .cpp file, because instantiating the variant in nearly every file is slow to compile.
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
