#pragma once

#include <array>
#include <vector>

#include "engine/core/Geometry.h"
#include "framework/values/Point.h"

/// A cubic Bézier curve: start, two handles and end.
class Bezier {
 public:
  using Points = std::array<Vec2, 4>;
  static Vec2 GetPointOnCurve(float percentageOfCurve, const Points& pts);
  static Vec2 GetFirstDerivative(float percentageOfCurve, const Points& pts);
};

/// Connection of the two handles at a junction: independent, aligned, or aligned with equal lengths.
enum class BezierControlPointMode { Free = 0, Aligned = 1, Mirrored = 2 };

/// A curve of a path. Starts at the end of the previous one.
class SplineCurveProfile : public Describable {
 public:
  /// First handle, second handle, end point.
  std::vector<Point> Points = std::vector<Point>(3);
  /// Applies to the junction at its end.
  BezierControlPointMode Mode = BezierControlPointMode::Free;

  void Describe(Fields& fields) override;
};

/// A stored path. Curve k, starting at 0, leads from node k + 1 to node k + 2.
class SplineProfile : public Describable {
 public:
  std::vector<SplineCurveProfile> Curves;
  Point StartingPoint;

  void Describe(Fields& fields) override;
  /// Returns a position on the way to the node. percentageOfCurve: 0 at the previous node, 1 at this one.
  /// Returns the path's start for nodes without a curve.
  Vec2 GetPointOnCurveTo(int levelNumber, float percentageOfCurve) const;
  /// Returns the path with scaled coordinates.
  SplineProfile Scaled(Vec2 factor) const;
};

inline Vec2 PointToVector(const Point& point) {
  return {static_cast<float>(point.X), static_cast<float>(point.Y)};
}
inline Point VectorToPoint(Vec2 vector) {
  return {vector.X, vector.Y};
}
