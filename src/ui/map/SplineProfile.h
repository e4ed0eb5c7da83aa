#pragma once

#include <array>
#include <vector>

#include "engine/core/Geometry.h"
#include "framework/values/Point.h"

/// A cubic Bézier curve: its start, two handles and its end.
class Bezier {
 public:
  using Points = std::array<Vec2, 4>;
  static Vec2 GetPointOnCurve(float percentageOfCurve, const Points& pts);
  static Vec2 GetFirstDerivative(float percentageOfCurve, const Points& pts);
};

/// How the two handles beside a junction of curves are tied: not at all, on one line through it, or on one
/// line and equally long.
enum class BezierControlPointMode { Free = 0, Aligned = 1, Mirrored = 2 };

/// One curve of a path. It starts where the one before it ends.
class SplineCurveProfile : public Describable {
 public:
  /// First handle, second handle, end.
  std::vector<Point> Points = std::vector<Point>(3);
  /// At its end.
  BezierControlPointMode Mode = BezierControlPointMode::Free;

  void Describe(Fields& fields) override;
};

/// A path as it is stored: curve k, counted from 0, leads from node k + 1 to node k + 2.
class SplineProfile : public Describable {
 public:
  std::vector<SplineCurveProfile> Curves;
  Point StartingPoint;

  void Describe(Fields& fields) override;
  /// On the way to the node, which is reached at 1. Nodes that no curve leads to give the starting point.
  Vec2 GetPointOnCurveTo(int levelNumber, float percentageOfCurve) const;
  /// With every point's x and y multiplied.
  SplineProfile Scaled(Vec2 factor) const;
};

inline Vec2 PointToVector(const Point& point) {
  return {static_cast<float>(point.X), static_cast<float>(point.Y)};
}
inline Point VectorToPoint(Vec2 vector) {
  return {vector.X, vector.Y};
}
