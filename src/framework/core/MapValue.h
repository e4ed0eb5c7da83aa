#pragma once

#include "framework/core/AnyValue.h"

/// Returns the key's value if it has this type, or null.
template <class T>
const T* FindIn(const AnyValue::Map& map, const std::string& key) {
  const AnyValue* value = map.Find(key);
  return value ? value->As<T>() : nullptr;
}
template <class T>
T* FindIn(AnyValue::Map& map, const std::string& key) {
  return const_cast<T*>(FindIn<T>(std::as_const(map), key));
}

/// Returns the key's text, or an empty one.
inline std::string TextIn(const AnyValue::Map& map, const std::string& key) {
  const auto* text = FindIn<std::string>(map, key);
  return text ? *text : std::string();
}
