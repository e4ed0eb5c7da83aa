#pragma once

#include <memory>
#include <optional>

#include "engine/core/Component.h"
#include "engine/resources/ObjectTemplate.h"
#include "ui/map/ITruckPath.h"
#include "ui/map/SplineProfile.h"

class BezierSpline;

/// The truck's road through a world, part of the world's template. Can be edited in a special mode, which the
/// running game doesn't use.
class BezierMap : public Component, public ITruckPath {
 public:
  static constexpr const char* ClassName = "BezierMap";

  /// Rectangle to which the stored points are relative: its edges are at -1 and 1.
  Handle<RectTransform> MapPieceContainer;
  /// Stored data. The road in map units is calculated from it.
  SplineProfile SplineData;

  void Describe(Fields& fields) override;

  Vec2 GetLockPointForNode(int node) override { return GetCurvePointForProgressToNode(node, 1); }
  Vec2 GetCurvePointForProgressToNode(int node, float progress) override;

  // Functions of the editing mode.
  // Creates an editable path from the stored one.
  void Reload();
  bool HasBuildingSpline() const { return static_cast<bool>(_buildingSpline); }
  BezierSpline* GetBuildingSpline() const { return _buildingSpline.Get(); }
  /// Stores the edited path.
  const SplineProfile& Export();
  void StopBuildingMode();
  /// Shows a truck at every node as a preview.
  void ShowExampleTrucks(const ObjectTemplate& truck);
  bool HasTrucks() const { return static_cast<bool>(_exampleTrucks); }
  void RemoveExampleTrucks();
  /// Finds the edited path and the preview trucks among the children.
  void CheckConnection();

 private:
  /// Size on the map of one unit of `SplineData`.
  Vec2 UnitSize() const;

  std::optional<SplineProfile> _road;
  Handle<BezierSpline> _buildingSpline;
  Handle<EngineObject> _exampleTrucks;
};
