#pragma once

#include "framework/core/Fields.h"

/// Describes a list or map of objects. When reading, removes null entries, which can result from unknown
/// classes of a newer version. Not for lists whose indices matter.
template <class T>
void DescribeWithoutNulls(Fields& fields, std::string_view key, std::vector<std::shared_ptr<T>>& list) {
  fields(key, list);
  if (fields.IsReading()) std::erase(list, nullptr);
}
template <class T>
void DescribeWithoutNulls(Fields& fields, std::string_view key,
                          OrderedMap<std::string, std::shared_ptr<T>>& map) {
  fields(key, map);
  if (!fields.IsReading()) return;
  for (const std::string& id : map.Keys()) {
    if (!map.At(id)) map.Remove(id);
  }
}
