/*
 * Joins two values, which are moved into place on construction and value-initialised by default,
 * so numbers start at 0.
 */
#pragma once

#include <utility>

/// A mutable pair.
template <class T1, class T2>
class Tuple {
 public:
  T1 First{};
  T2 Second{};

  Tuple() = default;
  Tuple(T1 first, T2 second) : First(std::move(first)), Second(std::move(second)) {}
  static Tuple Create(T1 first, T2 second) { return Tuple(std::move(first), std::move(second)); }
};
