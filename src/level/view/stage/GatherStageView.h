#pragma once

#include "level/view/stage/FulfillOrdersStageView.h"
#include "level/view/stage/KQCustomerView.h"

/// The character who receives gathered items.
class GatherStageCharacterView : public KQCustomerView {
 public:
  static constexpr const char* ClassName = "GatherStageCharacterView";
  void RefreshPlacementIdle() override;
};

/// Harvest collectors move to the customer, play an animation and leave the stage.
class GatherFulfillOrdersStageExtension : public StandardFulfillOrdersStageExtension {
 public:
  using StandardFulfillOrdersStageExtension::BuildCustomer;
  CustomerView& BuildCustomer(const Customer& customer) override;
  bool DoesAnimateSpecialDelivery(const CellElementPtr& element, CellElementView& elementView,
                                  CustomerView& view) override;

  std::shared_ptr<ObjectTemplate> PrefabGatherCharacterView;

 private:
  /// Staggers collectors that leave at the same time.
  float NextDelay();

  double _lastDelivery = -1;
  int _delayCount = 0;
};

/// The stage of gather and harvest levels.
class GatherStageView : public FulfillOrdersStageView {
 public:
  static constexpr const char* ClassName = "GatherStageView";
  void Describe(Fields& fields) override;
  StandardFulfillOrdersStageExtension* MakeFulfillOrdersStageExtension() override;

  std::shared_ptr<ObjectTemplate> PrefabGatherCharacterView;
};
