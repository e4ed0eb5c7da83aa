#pragma once

#include "level/view/stage/DeliverItemToStageExtension.h"

/// Delays the flying copies of boxes and harvest collectors until the originals have left the board.
class KQDeliverItemToStageExtension : public DeliverItemToStageExtension {
 public:
  using DeliverItemToStageExtension::DeliverItemToStageExtension;
  float DelayBeforeCreationOfDeliveryElement(const CellElement* element) const override;
  bool ShouldHideClearForElement(const CellElement* element, bool shouldHide) const override;
  float DelayBeforeMovementOfDeliveryElement(const CellElement* element) const override;
};
