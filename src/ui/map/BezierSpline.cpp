/*
 * Holds an editable road as a chain of cubic Bezier curves and calculates points, velocities and
 * directions on it. A curve stores two handles and its end; its start is the end of the previous
 * curve or, for the first one, the starting object, so the chain has no gaps. Edits therefore go
 * through the parent spline to reach the neighbour at a junction. Build and Export convert between
 * this chain and the stored profile.
 */
#include "ui/map/BezierSpline.h"

#include "engine/core/Engine.h"

namespace {
constexpr int BeforeEnd = 1, EndPoint = 2;
constexpr float NewCurveSize = 100;

Vec2 Normalized(Vec2 v) {
  const float length = v.Length();
  // A zero vector has no direction and is returned unchanged, which avoids a division by zero.
  return length > 0 ? v / length : v;
}
}  // namespace

void BezierCurve::SetControlPointDirectly(int index, Vec2 point) {
  if (index == EndPoint) {
    // The shift must be taken before the end point is overwritten below. Moving the end from (0,
    // 100) to (10, 100) shifts both handles of the junction by (10, 0), which keeps its shape.
    const Vec2 way = point - _points[EndPoint];
    _points[BeforeEnd] += way;
    if (BezierCurve* next = ParentSpline->GetNextCurve(*this)) next->_points[0] += way;
  }
  _points.at(index) = point;
}

void BezierCurve::SetControlPoint(int index, Vec2 point) {
  SetControlPointDirectly(index, point);
  // Handle 1 is paired with handle 0 of the next curve, around this curve's end. Handle 0 is
  // paired with handle 1 of the previous curve. In both cases the mode of the curve that ends at
  // the junction applies. An end point needs no correction, as its handles have moved with it.
  if (index == BeforeEnd) {
    BezierCurve* next = ParentSpline->GetNextCurve(*this);
    if (next) FixMode(*next, 0, _points[EndPoint], point, Mode);
  } else if (index == 0) {
    BezierCurve* previous = ParentSpline->GetPreviousCurve(*this);
    if (previous) FixMode(*previous, BeforeEnd, previous->_points[EndPoint], point, previous->Mode);
  }
}

void BezierCurve::FixMode(BezierCurve& enforcedCurve, int enforcedIndex, Vec2 mid, Vec2 fixedPoint,
                          BezierControlPointMode mode) {
  if (mode == BezierControlPointMode::Free) return;
  // Points from the moved handle through the junction to the other side. With the junction at (0,
  // 0), the moved handle at (-30, 0) and the opposite one 10 away, Aligned puts the opposite one
  // at (10, 0), keeping its distance. Without that branch it lands at (30, 0), a mirror image.
  Vec2 tangent = mid - fixedPoint;
  if (mode == BezierControlPointMode::Aligned) {
    tangent = Normalized(tangent) * (enforcedCurve._points[enforcedIndex] - mid).Length();
  }
  // SetControlPoint would adjust the first handle in return, and the two curves would call each
  // other without end.
  enforcedCurve.SetControlPointDirectly(enforcedIndex, mid + tangent);
}

void BezierCurve::ResetOnPoint(Vec2 startingPoint) {
  // From (0, 0) this gives handles at (-100, 100) and (100, 100) and an end at (0, 100).
  _points = {startingPoint + Vec2{-NewCurveSize, NewCurveSize},
             startingPoint + Vec2{NewCurveSize, NewCurveSize}, startingPoint + Vec2{0, NewCurveSize}};
}

void BezierCurve::Build(const SplineCurveProfile& profile) {
  Mode = profile.Mode;
  for (size_t i = 0; i < _points.size(); ++i) _points[i] = PointToVector(profile.Points.at(i));
}

SplineCurveProfile BezierCurve::Export() const {
  SplineCurveProfile profile;
  profile.Mode = Mode;
  for (size_t i = 0; i < _points.size(); ++i) profile.Points[i] = VectorToPoint(_points[i]);
  return profile;
}

Bezier::Points BezierCurve::MakeReferencePoints(Vec2 previous) const {
  return {previous, _points[0], _points[1], _points[2]};
}

Vec2 BezierCurve::GetPointOnCurve(float percentageOfCurve, Vec2 previousPoint) const {
  return GetTransform()
      .TransformPoint(Bezier::GetPointOnCurve(percentageOfCurve, MakeReferencePoints(previousPoint)))
      .XY();
}

Vec2 BezierCurve::GetVelocityOnCurve(float percentageOfCurve, Vec2 previousPoint) const {
  // A velocity is a difference between positions, so it takes the direction conversion and not the
  // one for points.
  return GetTransform().ToWorld().ApplyDirection(
      Bezier::GetFirstDerivative(percentageOfCurve, MakeReferencePoints(previousPoint)));
}

Vec2 BezierCurve::GetDirectionOnCurve(float percentageOfCurve, Vec2 previousPoint) const {
  return Normalized(GetVelocityOnCurve(percentageOfCurve, previousPoint));
}

BezierSpline& BezierSpline::Build(const SplineProfile& profile, Engine& engine) {
  EngineObject& object = engine.Create("Map Spline");
  object.MakeRect();
  BezierSpline& spline = object.AddComponent<BezierSpline>();
  // Creates the starting object, so it must come before the position is set.
  spline.Clear();
  spline.StartingObject->SetAnchoredPosition(PointToVector(profile.StartingPoint));
  for (const SplineCurveProfile& curve : profile.Curves) spline.AddCurve().Build(curve);
  return spline;
}

void BezierSpline::Clear() {
  // Works on a copy of the list, because destroying a child changes the parent's children. The
  // starting object is among them and is created anew below.
  const auto children = Object().Children();
  for (EngineObject* child : children) child->DestroyNow();
  Curves.clear();
  StartingObject = &GetEngine().Create("Start Curve", &Object()).MakeRect();
}

void BezierSpline::Reset() {
  Clear();
  AddCurve();
}

BezierCurve& BezierSpline::AddCurve() {
  EngineObject& object = GetEngine().Create("Curve " + std::to_string(Curves.size()), &Object());
  object.MakeRect();
  BezierCurve& curve = object.AddComponent<BezierCurve>();
  curve.ParentSpline = this;
  // The curve must be in the list before its start is looked up. Otherwise no previous curve would
  // be found, and it would begin at the start of the whole path.
  Curves.push_back(&curve);
  curve.ResetOnPoint(GetPreviousPoint(curve));
  return curve;
}

SplineProfile BezierSpline::Export() const {
  SplineProfile profile;
  profile.StartingPoint = VectorToPoint(GetStartingPoint());
  for (const auto& curve : Curves) profile.Curves.push_back(curve->Export());
  return profile;
}

BezierCurve* BezierSpline::Beside(const BezierCurve& curve, int step) const {
  const auto found = std::find(Curves.begin(), Curves.end(), &curve);
  // A curve that isn't in the list has no neighbours.
  if (found == Curves.end()) return nullptr;
  const ptrdiff_t index = found - Curves.begin() + step;
  return index >= 0 && index < std::ssize(Curves) ? Curves[index].Get() : nullptr;
}

Vec2 BezierSpline::GetStartingPoint() const {
  return StartingObject ? StartingObject->AnchoredPosition() : Vec2();
}

Vec2 BezierSpline::GetPreviousPoint(const BezierCurve& curve) const {
  const BezierCurve* previous = GetPreviousCurve(curve);
  return previous ? previous->GetControlPoint(EndPoint) : GetStartingPoint();
}

std::pair<BezierCurve*, float> BezierSpline::Locate(float percentageOfCurve) const {
  if (Curves.empty()) return {};
  // With four curves, 0.625 gives place 2.5, which is the middle of curve 2. At 1 the place is 4,
  // so the index is limited to 3 and the fraction becomes 1, the end of the last curve.
  const float place = Clamp01(percentageOfCurve) * static_cast<float>(Curves.size());
  const size_t index = std::min(static_cast<size_t>(place), Curves.size() - 1);
  return {Curves[index].Get(), place - static_cast<float>(index)};
}

Vec2 BezierSpline::GetPointOnSpline(float percentageOfCurve) const {
  const auto [curve, part] = Locate(percentageOfCurve);
  return curve ? curve->GetPointOnCurve(part, GetPreviousPoint(*curve)) : Vec2();
}

Vec2 BezierSpline::GetVelocityOnSpline(float percentageOfCurve) const {
  const auto [curve, part] = Locate(percentageOfCurve);
  return curve ? curve->GetVelocityOnCurve(part, GetPreviousPoint(*curve)) : Vec2();
}

Vec2 BezierSpline::GetDirectionOnSpline(float percentageOfCurve) const {
  return Normalized(GetVelocityOnSpline(percentageOfCurve));
}
