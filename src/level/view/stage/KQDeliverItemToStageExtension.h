#pragma once

#include "level/view/stage/DeliverItemToStageExtension.h"

/// Boxes and harvest collectors first play their clear animation on the board. Their flying copies appear
/// later.
class KQDeliverItemToStageExtension : public DeliverItemToStageExtension {
 public:
  using DeliverItemToStageExtension::DeliverItemToStageExtension;
  float DelayBeforeCreationOfDeliveryElement(const CellElement* element) const override;
  bool ShouldHideClearForElement(const CellElement* element, bool shouldHide) const override;
  float DelayBeforeMovementOfDeliveryElement(const CellElement* element) const override;
};
