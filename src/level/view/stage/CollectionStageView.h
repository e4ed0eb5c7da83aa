/*
 * Adapts the customer-order stage to a single character by overriding the steps that differ:
 * creation, positions, order updates, the eating delay and the check for the last customer. The
 * stage view and its extension each hold a handle to the HUD part, which gives the character's
 * position and keeps one order bubble instead of a map by customer id.
 */
#pragma once

#include "level/view/stage/FulfillOrdersHudStageWindowExtensionView.h"
#include "level/view/stage/FulfillOrdersStageView.h"
#include "level/view/stage/KQCustomerView.h"

class BoneFollower;

/// A character that stays for the whole level.
class CollectionCharacterView : public KQCustomerView {
 public:
  static constexpr const char* ClassName = "CollectionCharacterView";
  void RefreshPlacementIdle() override;
};

/// The collecting character's part of the HUD: its position and its order.
class CollectionHudStageWindowExtension : public Component {
 public:
  static constexpr const char* ClassName = "CollectionHudStageWindowExtension";
  void Describe(Fields& fields) override;
  // Requires `CharacterPlacement` to be set; it is used without a check.
  Vec3 GetCustomerPosition() const { return CharacterPlacement->Position(); }
  void UpdateOrder(const CustomerView& view, const Order& order);
  void SetUpOrderViewBoneFollower(SkeletonPlayer* skeleton);

  Handle<BoneFollower> OrderViewBoneFollower;
  Handle<OrderBubbleView> OrderView;
  Handle<Transform> CharacterPlacement;
};

/// A single character receives everything; no customers come or leave.
class CollectionFulfillOrdersStageExtension : public StandardFulfillOrdersStageExtension {
 public:
  void HandleStageCreationUpdate(const OrderModule::CreationUpdatePackage& package) override;
  void InitializePoints() override;
  // The delay is shorter than the delivery, so a delivery of 0.5 s gives 0.4 s and eating can
  // begin before the piece arrives.
  float GetEatAnimationDelay(float deliveryDuration) const override { return 0.8f * deliveryDuration; }
  void UpdateOrder(CustomerView& view, const Order& order) override;
  // Empty on purpose: with one character who stays, there is no last customer to look for.
  void CheckIfLastCustomer() override {}

  Handle<CollectionHudStageWindowExtension> CollectHud;
};

/// The stage of collection levels.
class CollectionStageView : public FulfillOrdersStageView {
 public:
  static constexpr const char* ClassName = "CollectionStageView";
  void ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) override;
  void AnimateCharactersLoss() override;
  StandardFulfillOrdersStageExtension* MakeFulfillOrdersStageExtension() override;

  Handle<CollectionHudStageWindowExtension> CollectHud;
};
