#pragma once

#include "level/view/stage/FulfillOrdersStageView.h"
#include "level/view/stage/KQCustomerView.h"

/// Who gets the boxes. Doesn't walk off when everything is unpacked, but fades away.
class UnpackingCharacterView : public KQCustomerView {
 public:
  static constexpr const char* ClassName = "UnpackingCharacterView";
  void MoveTo(bool isIn, Vec3 toPosition, float duration, float multiplier, Action action) override;
  void FlipCharacter(bool value) override;
  void QueueAnimations(const std::vector<Animation>& animations, Action completion = {}) override;

 private:
  Routine FadeAway(Action end);

  bool _isLeaving = false;
};

class UnpackingFulfillOrdersStageExtension : public StandardFulfillOrdersStageExtension {
 public:
  using StandardFulfillOrdersStageExtension::BuildCustomer;
  CustomerView& BuildCustomer(const Customer& customer) override;

  std::shared_ptr<ObjectTemplate> PrefabUnpackingCharacterView;
};

/// The stage of unpacking levels.
class UnpackingStageView : public FulfillOrdersStageView {
 public:
  static constexpr const char* ClassName = "UnpackingStageView";
  void Describe(Fields& fields) override;
  StandardFulfillOrdersStageExtension* MakeFulfillOrdersStageExtension() override;

  std::shared_ptr<ObjectTemplate> PrefabUnpackingCharacterView;
};
