/*
 * Gives positions on a world's road from stored relative points, and lets an editing mode change
 * these points through a temporary spline object. The scaled road is cached on first use and
 * dropped by Export. Reload creates the spline, and StopBuildingMode stores its path before
 * destroying it.
 */
#include "ui/map/BezierMap.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "ui/map/BezierSpline.h"
#include "ui/map/TruckView.h"

void BezierMap::Describe(Fields& fields) {
  fields("MapPieceContainer", MapPieceContainer, FieldRule::Required);
  fields("SplineData", SplineData);
}

Vec2 BezierMap::UnitSize() const {
  // Half the size, because the edges are at -1 and 1: in a piece 800 wide, a stored 0.5 becomes
  // 200.
  return MapPieceContainer ? MapPieceContainer->Size() / 2 : Vec2{1, 1};
}

Vec2 BezierMap::GetCurvePointForProgressToNode(int node, float progress) {
  if (!_road) _road = SplineData.Scaled(UnitSize());
  return _road->GetPointOnCurveTo(node, progress);
}

void BezierMap::Reload() {
  BezierSpline& spline = BezierSpline::Build(SplineData.Scaled(UnitSize()), GetEngine());
  HelperEngine::ApplyChildToParent(spline.Object(), &Object(), true);
  _buildingSpline = &spline;
}

const SplineProfile& BezierMap::Export() {
  if (_buildingSpline) {
    const Vec2 unit = UnitSize();
    SplineData = _buildingSpline->Export().Scaled({1 / unit.X, 1 / unit.Y});
    _road.reset();
  }
  return SplineData;
}

void BezierMap::StopBuildingMode() {
  if (!_buildingSpline) return;
  Export();
  _buildingSpline->Object().DestroyNow();
}

void BezierMap::ShowExampleTrucks(const ObjectTemplate& truck) {
  RemoveExampleTrucks();
  EngineObject& trucks = GetEngine().Create("Trucks", &Object());
  trucks.MakeRect();
  _exampleTrucks = &trucks;
  // Curves join neighbouring nodes, so three curves need four trucks.
  const size_t count = (_buildingSpline ? _buildingSpline->Curves.size() : SplineData.Curves.size()) + 1;
  // Positions on this map come from SplineData, so pending edits are stored before the trucks are
  // placed.
  if (_buildingSpline) Export();
  for (size_t node = 1; node <= count; ++node) {
    EngineObject& made = HelperEngine::MakeFromPrefab(truck, &trucks, true);
    if (auto* view = made.GetComponent<TruckView>()) view->PlaceOnMap(*this, static_cast<int>(node));
  }
}

void BezierMap::RemoveExampleTrucks() {
  if (_exampleTrucks) _exampleTrucks->DestroyNow();
}

void BezierMap::CheckConnection() {
  auto* spline = Object().GetComponentInChildren<BezierSpline>(true);
  if (!spline) return;
  _buildingSpline = spline;
  // The name must match the one given in ShowExampleTrucks.
  _exampleTrucks = Object().Find("Trucks");
}
