/*
 * Evaluates cubic Bézier curves and joins them into a path through the map's nodes. A curve stores
 * no start of its own: it is read from the end of the previous curve, so moving one end point
 * changes two curves.
 */
#include "ui/map/SplineProfile.h"

Vec2 Bezier::GetPointOnCurve(float percentageOfCurve, const Points& pts) {
  const float t = Clamp01(percentageOfCurve), u = 1 - t;
  return pts[0] * (u * u * u) + pts[1] * (3 * u * u * t) + pts[2] * (3 * u * t * t) + pts[3] * (t * t * t);
}

Vec2 Bezier::GetFirstDerivative(float percentageOfCurve, const Points& pts) {
  const float t = Clamp01(percentageOfCurve), u = 1 - t;
  return (pts[1] - pts[0]) * (3 * u * u) + (pts[2] - pts[1]) * (6 * u * t) + (pts[3] - pts[2]) * (3 * t * t);
}

void SplineCurveProfile::Describe(Fields& fields) {
  fields("Points", Points);
  fields("Mode", Mode);
  // Stored data may hold another number of points; GetPointOnCurveTo reads indices 0 to 2
  // unchecked.
  Points.resize(3);
}

void SplineProfile::Describe(Fields& fields) {
  fields("Curves", Curves);
  fields("StartingPoint", StartingPoint);
}

Vec2 SplineProfile::GetPointOnCurveTo(int levelNumber, float percentageOfCurve) const {
  // Node 2 uses curve 0, from StartingPoint. Node 3 uses curve 1, starting at Curves[0].Points[2].
  const int index = levelNumber - 2;
  if (index < 0 || index >= static_cast<int>(Curves.size())) return PointToVector(StartingPoint);
  const std::vector<Point>& way = Curves[index].Points;
  const Point& start = index == 0 ? StartingPoint : Curves[index - 1].Points[2];
  return Bezier::GetPointOnCurve(percentageOfCurve, {PointToVector(start), PointToVector(way[0]),
                                                     PointToVector(way[1]), PointToVector(way[2])});
}

// Scaling the control points, handles included, scales the whole curve, since its points are
// weighted sums of them.
SplineProfile SplineProfile::Scaled(Vec2 factor) const {
  SplineProfile scaled = *this;
  const auto scale = [factor](Point& point) {
    point.X *= factor.X;
    point.Y *= factor.Y;
  };
  for (SplineCurveProfile& curve : scaled.Curves) {
    for (Point& point : curve.Points) scale(point);
  }
  scale(scaled.StartingPoint);
  return scaled;
}
