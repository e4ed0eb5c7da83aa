#pragma once

#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/hits/ElementFormation.h"

// Packages of obstacles that aren't declared next to their obstacle.

/// An obstacle becomes active. The effects are nested packages.
class ActivateCellElementUpdate : public UpdatePackage {
 public:
  KIND(ActivateCellElementUpdate, UpdatePackage)
  explicit ActivateCellElementUpdate(int cellElementId = 0) : CellElementId(cellElementId) {}
  void Describe(Fields& fields) override;

  int CellElementId;
  float CompletionDelay = 0;
};

/// An obstacle stops or resumes counting hits.
class LayerLockUpdate : public TransformElementUpdatePackage {
 public:
  KIND(LayerLockUpdate, TransformElementUpdatePackage)
  using TransformElementUpdatePackage::TransformElementUpdatePackage;
  void Describe(Fields& fields) override;

  bool IsLocked = false;
};

/// A cell joins a zone.
class ZoneFormUpdate : public FormElementUpdatePackage {
 public:
  KIND(ZoneFormUpdate, FormElementUpdatePackage)
  void Describe(Fields& fields) override;

  /// Directions in which the zone ends.
  std::vector<int> AvailableBorders;
};

/// Current borders of a zone's cell.
class ZoneDisplayUpdate : public UpdatePackage {
 public:
  KIND(ZoneDisplayUpdate, UpdatePackage)
  explicit ZoneDisplayUpdate(int elementId = 0, std::vector<int> availableBorders = {})
      : ElementId(elementId), AvailableBorders(std::move(availableBorders)) {}
  void Describe(Fields& fields) override;

  int ElementId;
  std::vector<int> AvailableBorders;
};

class BurstClearObstacleLaunchUpdate : public UpdatePackage {
 public:
  KIND(BurstClearObstacleLaunchUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  std::shared_ptr<CellElementProfile> Element;
  std::optional<PositionProfile> Position;
};
