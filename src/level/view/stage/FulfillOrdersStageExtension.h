#pragma once

#include <set>

#include "engine/resources/ObjectTemplate.h"
#include "level/engine/board/CellElement.h"
#include "level/match3/stages/OrderModule.h"
#include "level/view/stage/CustomerQueue.h"
#include "level/view/stage/CustomerView.h"
#include "level/view/stage/DeliverItemToStageExtension.h"
#include "level/view/stage/StageView.h"

/// World positions of the customers. Implemented by the order window.
class IFulfillOrdersPositionAccessor {
 public:
  virtual ~IFulfillOrdersPositionAccessor() = default;
  /// Where customers enter.
  virtual Vec3 GetQueuedOffscreenCustomerPosition() const = 0;
  /// Where customers leave.
  virtual Vec3 GetCompletedOffscreenCustomerPosition() const = 0;
  virtual Vec3 GetCustomerPositionAt(int slot) const = 0;
  virtual Vec3 GetNextUpPosition() const = 0;
};

/// Order bubbles, by the customer's unique id.
class IFulfillOrdersOrderAccessor {
 public:
  virtual ~IFulfillOrdersOrderAccessor() = default;
  virtual void UpdateOrderForCharacter(const std::string& uniqueId, const Order& order) = 0;
  virtual void ClearOrderAtPosition(const std::string& uniqueId) = 0;
  virtual void AddOrderAtPosition(int position, const Customer& customer, const CustomerView& customerView,
                                  const Order& order) = 0;
};

/// Lets customers enter, wait, receive their pieces and leave. The game's subclass defines durations and
/// animations.
class FulfillOrdersStageExtension : public ModuleViewExtension {
 public:
  using CustomerPtr = std::shared_ptr<const Customer>;
  using DeliveryPtr = std::shared_ptr<const ItemDeliveryUpdatePackage>;

  FulfillOrdersStageExtension();
  void AddedToModule(IModuleView& view) override { CreateDeliveryExtension(); }

  virtual void CreateDeliveryExtension();
  virtual void HandleStageCreationUpdate(const OrderModule::CreationUpdatePackage& package);
  virtual void InitializePoints();
  /// Finds customers at the counter, on their way to it or next in the queue. Returns null for others.
  virtual CustomerView* FindCustomer(const std::string& uniqueId) const;
  virtual CustomerView& BuildCustomer(const Customer& customer);
  virtual CustomerView& BuildCustomer(const Customer& customer, const ObjectTemplate& prefab);
  /// The customer leaves as soon as they have arrived at the counter and the completion animation of their
  /// order has started.
  virtual void HandleCustomerLeaveUpdate(const CustomerPtr& customer);
  virtual void DoCustomerLeave(const Customer& customer);
  virtual void CustomerLeaveAndWalkAnimation(CustomerView& view, int oldLocation);
  virtual void HandleCustomerEnterUpdate(const CustomerPtr& customer);
  virtual void DoCustomerHasReachedTheStageAnimation(bool isReadyToOrder, CustomerView& view) {}
  virtual void StartDelivery(const DeliveryPtr& package, const CellElement* element,
                             const WatcherPtr& watcher, bool overrideHideAnimation);
  /// elementView is null if nothing flies.
  virtual void DoDeliveryAnimation(const CellElementPtr& element, CellElementView* elementView,
                                   const CustomerPtr& customer);
  virtual void DoCustomerReceiveDeliveryAnimation(const CustomerPtr& customer, CustomerView& view,
                                                  bool willLeaveAfterward);
  virtual void DoDeliverItemToCustomerAnimation(CustomerView& view, const CellElementPtr& element,
                                                CellElementView* elementView);
  /// Hook for deliveries with their own animation: starts it and returns true.
  virtual bool DoesAnimateSpecialDelivery(const CellElementPtr& element, CellElementView& elementView,
                                          CustomerView& view) {
    return false;
  }
  virtual Vec3 GetStagePositionForCharacterByLocation(int location) const;
  virtual Vec3 GetDeliveryPositionForCustomer(const CustomerView& view) const = 0;
  virtual float GetWalkDuration(Vec3 toPosition, const CustomerView& view) const = 0;
  virtual float GetDeliveryDuration() const = 0;
  virtual float GetEatAnimationDelay(float deliveryDuration) const = 0;
  virtual void UpdateOrder(CustomerView& view, const Order& order);
  virtual void UpdateCustomerRemainingTextDisplay(int count) {}

  IFulfillOrdersOrderAccessor* OrderExtension = nullptr;
  IFulfillOrdersPositionAccessor* PositionExtension = nullptr;
  Handle<EngineObject> CustomerContainer;
  std::shared_ptr<ObjectTemplate> PrefabCustomerView;
  /// By place at the counter. Includes customers on their way to it.
  OrderedMap<int, Handle<CustomerView>> ActiveCustomerViews;
  Handle<CustomerView> NextUpCustomerView;
  /// Customers who haven't reached the counter yet.
  int TotalQueuedCustomerCount = 0;
  /// Key -1 is the next-up place.
  OrderedMap<int, CustomerQueue> CustomerEntryQueuesByViewSlot;
  std::set<std::string> CustomersWaitingToExit;
  /// Orders of customers who received pieces before they arrived.
  OrderedMap<std::string, Order> MostRecentOrderByCustomerId;
  std::unique_ptr<DeliverItemToStageExtension> Delivery;

 protected:
  IControllerAccessor& Controller() const { return *Parent->GetAccessor(); }
  void CheckIfThisCustomerIsWaitingToExit(const Customer& customer, const CustomerView& view);

 private:
  void DoWaitingToEnterCustomer(int slot);
  bool IsReadyToEnterNow(const Customer& customer) const;
  void HaveCustomerEnterNow(const CustomerPtr& customer);
  void CustomerHasArrived(const CustomerPtr& customer, CustomerView& view);
  Vec3 GetEntrance() const;
};
