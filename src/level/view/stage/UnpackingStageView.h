/*
 * Builds a customer stage on which one kind of customer gets a different view. The stage view
 * receives the template from its settings and passes it to the extension it creates, which chooses
 * for each customer between this template and the ordinary one.
 */
#pragma once

#include "level/view/stage/FulfillOrdersStageView.h"
#include "level/view/stage/KQCustomerView.h"

/// The character who receives the boxes. Fades out when everything is unpacked.
class UnpackingCharacterView : public KQCustomerView {
 public:
  static constexpr const char* ClassName = "UnpackingCharacterView";
  void MoveTo(bool isIn, Vec3 toPosition, float duration, float multiplier, Action action) override;
  void FlipCharacter(bool value) override;
  void QueueAnimations(const std::vector<Animation>& animations, Action completion = {}) override;

 private:
  Routine FadeAway(Action end);

  // Set when the Complete animation is queued and not reset afterwards, so the view can't be
  // reused for a customer who has to turn.
  bool _isLeaving = false;
};

class UnpackingFulfillOrdersStageExtension : public StandardFulfillOrdersStageExtension {
 public:
  using StandardFulfillOrdersStageExtension::BuildCustomer;
  CustomerView& BuildCustomer(const Customer& customer) override;

  // Must be set before the first customer who gets boxes is built.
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
