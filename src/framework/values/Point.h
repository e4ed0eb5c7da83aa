/*
 * A two-dimensional point that is compared exactly, without tolerance, and can be a key in
 * unordered containers.
 */
#pragma once

#include <cmath>
#include <functional>

#include "framework/core/Fields.h"

class Point : public Describable {
 public:
  double X = 0;
  double Y = 0;

  Point() = default;
  Point(double x, double y) : X(x), Y(y) {}
  void Describe(Fields& fields) override {
    fields("X", X);
    fields("Y", Y);
  }
  bool operator==(const Point& other) const { return X == other.X && Y == other.Y; }
  static double Distance(const Point& a, const Point& b) { return std::hypot(b.X - a.X, b.Y - a.Y); }
};

template <>
struct std::hash<Point> {
  size_t operator()(const Point& point) const noexcept {
    /* Must agree with operator==: std::hash gives 0.0 and -0.0 the same value, as they compare
       equal. */
    return std::hash<double>()(point.X) * 31 + std::hash<double>()(point.Y);
  }
};
