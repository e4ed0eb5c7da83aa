/*
 * Extends OrderedMap to hold several values under one key, added in order and, on request, without
 * repeating an equal value.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "framework/core/OrderedMap.h"

template <class T, class U>
class DictionaryOfLists : public OrderedMap<T, std::vector<U>> {
 public:
  void Add(const T& key, U value, bool onlyAddIfUnique) {
    std::vector<U>& list = (*this)[key];
    if (onlyAddIfUnique && std::find(list.begin(), list.end(), value) != list.end()) return;
    list.push_back(std::move(value));
  }
};
