#pragma once

#include "level/view/stage/DeliverItemToStageExtension.h"

/// Lets boxes and those who carry the harvest be seen leaving the board before a copy of them flies.
class KQDeliverItemToStageExtension : public DeliverItemToStageExtension {
 public:
  using DeliverItemToStageExtension::DeliverItemToStageExtension;
  float DelayBeforeCreationOfDeliveryElement(const CellElement* element) const override;
  bool ShouldHideClearForElement(const CellElement* element, bool shouldHide) const override;
  float DelayBeforeMovementOfDeliveryElement(const CellElement* element) const override;
};
