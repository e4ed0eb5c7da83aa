#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <string_view>

/// Hashes the keys of maps. Texts get other hashes in each process, so that nobody can send many keys with
/// the same hash, with which a map becomes as slow as a list.
template <class K>
struct KeyHash : std::hash<K> {};

template <>
struct KeyHash<std::string_view> {
  size_t operator()(std::string_view key) const;
};

template <>
struct KeyHash<std::string> : KeyHash<std::string_view> {};
