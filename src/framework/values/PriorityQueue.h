#pragma once

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "framework/values/Tuple.h"

/// Returns the entry with the smallest priority first. Entries of equal priority keep their order.
template <class T>
class PriorityQueue {
 public:
  void Enqueue(T item, float priority) { _elements.emplace_back(std::move(item), priority); }
  T Dequeue() {
    if (_elements.empty()) throw std::out_of_range("the priority queue is empty");
    const auto best = std::min_element(_elements.begin(), _elements.end(),
                                       [](const auto& a, const auto& b) { return a.Second < b.Second; });
    T item = std::move(best->First);
    _elements.erase(best);
    return item;
  }
  int Count() const { return static_cast<int>(_elements.size()); }
  /// In order of insertion.
  std::vector<T> GetList() const {
    std::vector<T> items;
    for (const auto& element : _elements) items.push_back(element.First);
    return items;
  }
  PriorityQueue Copy() const { return *this; }

 private:
  std::vector<Tuple<T, float>> _elements;
};
