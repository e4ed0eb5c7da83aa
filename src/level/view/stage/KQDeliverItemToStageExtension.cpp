/*
 * Gives boxes and harvest collectors their own timing on the way to the stage and leaves other
 * elements without an extra delay.
 */
#include "level/view/stage/KQDeliverItemToStageExtension.h"

#include "level/rules/elements/Box.h"
#include "level/rules/elements/HarvestCollector.h"

float KQDeliverItemToStageExtension::DelayBeforeCreationOfDeliveryElement(const CellElement* element) const {
  return As<Box>(element) ? 0.5f : As<HarvestCollector>(element) ? 0.6f : 0;
}

bool KQDeliverItemToStageExtension::ShouldHideClearForElement(const CellElement* element,
                                                              bool shouldHide) const {
  // The caller's choice is only ever narrowed: a false shouldHide stays false for every element.
  return shouldHide && !As<Box>(element) && !As<HarvestCollector>(element);
}

float KQDeliverItemToStageExtension::DelayBeforeMovementOfDeliveryElement(const CellElement* element) const {
  return As<Box>(element) ? 0.02f : 0;
}
