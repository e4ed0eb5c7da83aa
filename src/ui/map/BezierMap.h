#pragma once

#include <memory>
#include <optional>

#include "engine/core/Component.h"
#include "engine/resources/ObjectTemplate.h"
#include "ui/map/ITruckPath.h"
#include "ui/map/SplineProfile.h"

class BezierSpline;

/// The truck's road through a world, part of the world's template. Designers bend it in the building mode,
/// which the running game never enters.
class BezierMap : public Component, public ITruckPath {
 public:
  static constexpr const char* ClassName = "BezierMap";

  /// The rectangle that the stored points refer to: -1 and 1 are its edges.
  Handle<RectTransform> MapPieceContainer;
  /// As it is stored. The way in the map's own units is worked out from it.
  SplineProfile SplineData;

  void Describe(Fields& fields) override;

  Vec2 GetLockPointForNode(int node) override { return GetCurvePointForProgressToNode(node, 1); }
  Vec2 GetCurvePointForProgressToNode(int node, float progress) override;

  // The building mode.
  /// Makes a path that can be edited from the stored one.
  void Reload();
  bool HasBuildingSpline() const { return static_cast<bool>(_buildingSpline); }
  BezierSpline* GetBuildingSpline() const { return _buildingSpline.Get(); }
  /// Stores the edited path.
  const SplineProfile& Export();
  void StopBuildingMode();
  /// A truck at every node, to see where it will stand.
  void ShowExampleTrucks(const ObjectTemplate& truck);
  bool HasTrucks() const { return static_cast<bool>(_exampleTrucks); }
  void RemoveExampleTrucks();
  /// Finds the edited path and the trucks again among the children.
  void CheckConnection();

 private:
  /// Units of the map for a stored 1.
  Vec2 UnitSize() const;

  std::optional<SplineProfile> _road;
  Handle<BezierSpline> _buildingSpline;
  Handle<EngineObject> _exampleTrucks;
};
