/*
 * Describes the packages that obstacles send. Each Describe first lets its direct base class list
 * the inherited fields and then adds its own, so a new member stays out of the description until
 * it gets a line here.
 */
#include "level/rules/obstacles/ObstaclePackages.h"

void ActivateCellElementUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("CellElementId", CellElementId);
  fields("CompletionDelay", CompletionDelay);
}

void LayerLockUpdate::Describe(Fields& fields) {
  TransformElementUpdatePackage::Describe(fields);
  fields("IsLocked", IsLocked);
}

void ZoneFormUpdate::Describe(Fields& fields) {
  FormElementUpdatePackage::Describe(fields);
  fields("AvailableBorders", AvailableBorders);
}

void ZoneDisplayUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("ElementId", ElementId);
  fields("AvailableBorders", AvailableBorders);
}

void BurstClearObstacleLaunchUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Element", Element);
  fields("Position", Position);
}
