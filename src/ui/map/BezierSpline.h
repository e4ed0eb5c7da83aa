#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "ui/map/SplineProfile.h"

class BezierSpline;

/// A curve of an editable path.
class BezierCurve : public Component {
 public:
  static constexpr const char* ClassName = "BezierCurve";
  Handle<BezierSpline> ParentSpline;
  BezierControlPointMode Mode = BezierControlPointMode::Aligned;

  int ControlPointCount() const { return static_cast<int>(_points.size()); }
  /// index: 0 and 1 for the handles, 2 for the end point.
  Vec2 GetControlPoint(int index) const { return _points.at(index); }
  /// Moves a point. Moving a handle also adjusts the opposite one at the junction, according to the mode.
  void SetControlPoint(int index, Vec2 point);
  /// Moves a point. An end point takes the handles on both sides along.
  void SetControlPointDirectly(int index, Vec2 point);
  /// Resets to a curve that leads upwards from this point.
  void ResetOnPoint(Vec2 startingPoint);
  void Build(const SplineCurveProfile& profile);
  SplineCurveProfile Export() const;

  // Return world coordinates. previousPoint, the start of the curve, is in local coordinates.
  Vec2 GetPointOnCurve(float percentageOfCurve, Vec2 previousPoint) const;
  Vec2 GetVelocityOnCurve(float percentageOfCurve, Vec2 previousPoint) const;
  Vec2 GetDirectionOnCurve(float percentageOfCurve, Vec2 previousPoint) const;

 private:
  static void FixMode(BezierCurve& enforcedCurve, int enforcedIndex, Vec2 mid, Vec2 fixedPoint,
                      BezierControlPointMode mode);
  Bezier::Points MakeReferencePoints(Vec2 previous) const;

  std::array<Vec2, 3> _points;
};

/// An editable path: a starting point and a child for each curve.
class BezierSpline : public Component {
 public:
  static constexpr const char* ClassName = "BezierSpline";
  Handle<RectTransform> StartingObject;
  std::vector<Handle<BezierCurve>> Curves;

  /// Creates a top-level object "Map Spline" with the profile's path.
  static BezierSpline& Build(const SplineProfile& profile, Engine& engine);
  /// Resets to a single curve that starts at the origin.
  void Reset();
  BezierCurve& AddCurve();
  SplineProfile Export() const;

  /// Null at the ends.
  BezierCurve* GetPreviousCurve(const BezierCurve& curve) const { return Beside(curve, -1); }
  BezierCurve* GetNextCurve(const BezierCurve& curve) const { return Beside(curve, 1); }
  Vec2 GetStartingPoint() const;
  /// Returns the start of the curve.
  Vec2 GetPreviousPoint(const BezierCurve& curve) const;

  // percentageOfCurve: from 0 to 1 along the whole path, with an equal share for each curve. The results are
  // in world coordinates.
  Vec2 GetPointOnSpline(float percentageOfCurve) const;
  Vec2 GetVelocityOnSpline(float percentageOfCurve) const;
  Vec2 GetDirectionOnSpline(float percentageOfCurve) const;

 private:
  BezierCurve* Beside(const BezierCurve& curve, int step) const;
  void Clear();
  /// Returns the curve at this fraction of the path, and the fraction within that curve. Null for an empty
  /// path.
  std::pair<BezierCurve*, float> Locate(float percentageOfCurve) const;
};
