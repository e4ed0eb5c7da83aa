#pragma once

#include <algorithm>
#include <memory>

#include "framework/core/Fields.h"

/// Helpers for comparing and reading the records of the player's document.
class PlayerDataExtensions {
 public:
  /// Ignores the order of the entries.
  template <class K, class V, class IsSame = std::equal_to<V>>
  static bool DictionariesAreEqual(const OrderedMap<K, V>& original, const OrderedMap<K, V>& current,
                                   IsSame isEqual = {}) {
    if (original.size() != current.size()) return false;
    return std::all_of(current.begin(), current.end(), [&](const auto& entry) {
      const V* value = original.Find(entry.first);
      return value && isEqual(entry.second, *value);
    });
  }
  /// Describes a map of records. When reading, skips null entries and unknown classes, since the player's
  /// records must never be null.
  template <class T>
  static void DescribeRecords(Fields& fields, std::string_view key,
                              OrderedMap<std::string, std::shared_ptr<T>>& records) {
    fields(key, records);
    if (!fields.IsReading()) return;
    for (const std::string& id : records.Keys()) {
      if (!records.At(id)) records.Remove(id);
    }
  }
  /// For maps of records with their own comparison.
  template <class K, class T>
  static bool RecordsAreEqual(const OrderedMap<K, std::shared_ptr<T>>& original,
                              const OrderedMap<K, std::shared_ptr<T>>& current) {
    return DictionariesAreEqual(original, current, [](const auto& one, const auto& other) {
      return one == other || (one && one->IsEqual(other.get()));
    });
  }
};
