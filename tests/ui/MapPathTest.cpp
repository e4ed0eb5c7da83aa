/*
 * Checks the curve that leads between the nodes of the map: the shape of a fresh one, how
 * neighbouring curves follow an edit, and how the result is stored relative to the map's size.
 */
#include "engine/EngineFixture.h"
#include "ui/map/BezierMap.h"
#include "ui/map/BezierSpline.h"
#include "ui/map/TruckView.h"

namespace {

// The expected values are rounded to one decimal, which the tolerance of 0.06 just covers.
void ExpectNear(Vec2 point, Vec2 expected) {
  EXPECT_NEAR(point.X, expected.X, 0.06);
  EXPECT_NEAR(point.Y, expected.Y, 0.06);
}

class MapPathTest : public EngineTest {
 protected:
  BezierMap& MakeMap() {
    EngineObject& object = Game->Create("Map");
    object.MakeRect().SetSize({2000, 4000});
    BezierMap& map = object.AddComponent<BezierMap>();
    map.MapPieceContainer = object.GetRect();
    return map;
  }
};

}  // namespace

TEST_F(MapPathTest, AFreshCurveLeadsFromOneNodeToTheNext) {
  EngineObject& object = Game->Create("Path");
  object.MakeRect();
  BezierSpline& spline = object.AddComponent<BezierSpline>();
  spline.Reset();
  const SplineProfile path = spline.Export();
  for (const auto& [part, place] : {std::pair(0.15625f, Vec2{-27.2f, 39.9f}), std::pair(0.5f, Vec2{0, 87.5f}),
                                    std::pair(1.0f, Vec2{0, 100})}) {
    ExpectNear(path.GetPointOnCurveTo(2, part), place);
  }
  // A reset spline has a single curve, the one to node 2, so other nodes give the origin.
  for (const int beyond : {0, 1, 3}) ExpectNear(path.GetPointOnCurveTo(beyond, 1), {0, 0});
}

TEST_F(MapPathTest, AnEditedPathKeepsItsJunctionsAndIsStoredInSharesOfTheMap) {
  BezierMap& map = MakeMap();
  map.Reload();
  BezierSpline& spline = *map.GetBuildingSpline();
  BezierCurve &first = spline.AddCurve(), &second = spline.AddCurve();

  // Moving a junction must take the handles on both of its sides along.
  const Vec2 before = first.GetControlPoint(1), after = second.GetControlPoint(0);
  first.SetControlPoint(2, first.GetControlPoint(2) + Vec2{10, 0});
  ExpectNear(first.GetControlPoint(1), before + Vec2{10, 0});
  ExpectNear(second.GetControlPoint(0), after + Vec2{10, 0});

  first.Mode = BezierControlPointMode::Mirrored;
  const Vec2 junction = first.GetControlPoint(2);
  first.SetControlPoint(1, junction - Vec2{30, 0});
  ExpectNear(second.GetControlPoint(0), junction + Vec2{30, 0});

  map.StopBuildingMode();
  // Shares refer to half the map's size: the junction at (10, 100) gives 10 / 1000 = 0.01 and 100
  // / 2000 = 0.05.
  EXPECT_NEAR(map.SplineData.Curves.at(0).Points.at(2).X, 0.01, 1e-6);
  EXPECT_NEAR(map.SplineData.Curves.at(0).Points.at(2).Y, 0.05, 1e-6);
  // The second request uses the cached path.
  for (int i = 0; i < 2; ++i) ExpectNear(map.GetLockPointForNode(2), {10, 100});
}
