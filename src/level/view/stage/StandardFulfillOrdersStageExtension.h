#pragma once

#include "level/view/stage/FulfillOrdersStageExtension.h"
#include "level/view/stage/KQCustomerView.h"

class FulfillOrdersHudStageWindowExtensionView;
class KQRequiredLevelDataProfile;

/// This game's customers: they sit down, eat, celebrate a completed order and leave. The end of the level
/// waits for them.
class StandardFulfillOrdersStageExtension : public FulfillOrdersStageExtension {
 public:
  using Animation = CharacterAnimationOptions;

  void CreateDeliveryExtension() override;
  void HandleStageCreationUpdate(const OrderModule::CreationUpdatePackage& package) override;
  using FulfillOrdersStageExtension::BuildCustomer;
  CustomerView& BuildCustomer(const Customer& customer, const ObjectTemplate& prefab) override;
  void CustomerLeaveAndWalkAnimation(CustomerView& view, int oldLocation) override;
  void DoCustomerHasReachedTheStageAnimation(bool isReadyToOrder, CustomerView& view) override;
  void StartDelivery(const DeliveryPtr& package, const CellElement* element, const WatcherPtr& watcher,
                     bool overrideHideAnimation) override;
  void DoCustomerReceiveDeliveryAnimation(const CustomerPtr& customer, CustomerView& view,
                                          bool willLeaveAfterward) override;
  void DoDeliverItemToCustomerAnimation(CustomerView& view, const CellElementPtr& element,
                                        CellElementView* elementView) override;
  Vec3 GetDeliveryPositionForCustomer(const CustomerView& view) const override;
  float GetWalkDuration(Vec3 toPosition, const CustomerView& view) const override;
  float GetDeliveryDuration() const override { return 0.5f; }
  float GetEatAnimationDelay(float deliveryDuration) const override { return 0; }
  void UpdateOrder(CustomerView& view, const Order& order) override;
  void UpdateCustomerRemainingTextDisplay(int count) override;
  /// If all orders are complete, delays the end of the level until the celebrating character has entered.
  virtual void CheckIfLastCustomer();

  std::shared_ptr<const KQRequiredLevelDataProfile> GlobalProfile;
  Handle<FulfillOrdersHudStageWindowExtensionView> FulfillHud;
  std::function<void()> BeginCelebratoryDance;
  float WalkingRateInSecondsPerDistance = 0.11111111f;
  /// Idle animation that all customers share.
  Animation CurrentSpecialGlobalCharacterIdle = Animation::Idle;

 private:
  using Action = std::function<void()>;
  /// Returns a completion for an animation request. It runs the action once, even if the request is dropped,
  /// but not after the stage was destroyed.
  Action WhenSeen(Action action) const;

  bool _customersNumberInitialized = false;
  /// Later customers pass behind earlier ones.
  int _leavingAnimationOrder = -5;
  bool _startedCelebrationDance = false;
  bool _willStartCelebrationDance = false;
};
