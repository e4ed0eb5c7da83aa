#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/core/OrderedMap.h"
#include "level/match3/stages/CustomerUpdatePackage.h"
#include "level/view/playback/IControllerAccessor.h"

class CellElementView;
class CustomerView;
class MatchThreeBoardView;

/// Updates the board after deliveries, and creates a view of each piece that flies to its customer. The owner
/// sets the three callbacks.
class DeliverItemToStageExtension {
 public:
  using Package = ItemDeliveryUpdatePackage;
  using PackagePtr = std::shared_ptr<const Package>;
  using CustomerPtr = std::shared_ptr<const Customer>;
  using GetCustomerMethod = std::function<CustomerView*(const Customer& customer)>;
  /// element and view are null if the order is complete, but no piece flies to the customer.
  using DoDeliveryMethod = std::function<void(const std::shared_ptr<CellElement>& element,
                                              CellElementView* view, const CustomerPtr& customer)>;
  using UpdateOrderMethod = std::function<void(CustomerView& view, const Order& order)>;

  explicit DeliverItemToStageExtension(IControllerAccessor& accessor) : _accessor(accessor) {}
  virtual ~DeliverItemToStageExtension() = default;

  virtual void HandleDeliveryUpdate(const PackagePtr& package, bool overrideHideAnimation);
  // Hooks for special elements. Delays are in seconds.
  virtual float DelayBeforeCreationOfDeliveryElement(const CellElement* element) const { return 0; }
  virtual bool ShouldHideClearForElement(const CellElement* element, bool shouldHide) const {
    return shouldHide;
  }
  virtual float DelayBeforeMovementOfDeliveryElement(const CellElement* element) const { return 0; }

  /// Maximum number of pieces that fly to one customer in the same time window. Further pieces are just
  /// cleared.
  int DeliveryLimitPerCustomer = 10;
  /// Length of the time window, in real seconds from its first piece.
  float DeliveryBufferClearDelay = 0.1f;
  int ElementDeliveryLayerOrderOverride = -1;
  GetCustomerMethod GetCustomer;
  DoDeliveryMethod DoCustomerDelivery;
  UpdateOrderMethod DoCustomerUpdateOrder;

 private:
  void HandleDeliveryUpdateWithLimitations(const PackagePtr& package, bool shouldSuppressDeliveryAnimation,
                                           bool shouldSuppressClearAnimation);
  float PrepareExistingItemOnBoard(const Package& package, bool shouldSuppressClearAnimation);
  void PrepareDeliveryItemForCustomer(const std::shared_ptr<CellElement>& element,
                                      std::optional<PositionProfile> position, float delay,
                                      std::function<void(CellElementView&)> onDeliveryAction);
  void DoUpdateOfOrder(const CustomerPtr& customer, float delay);
  void EndExpiredWindow();
  bool CheckDeliveryBufferIfAllowDeliveryAnimation(const std::string& customerUniqueId);
  void AddCustomerOrderToDeliveryBuffer(const std::string& customerUniqueId);
  MatchThreeBoardView* GetBoard() const;

  IControllerAccessor& _accessor;
  OrderedMap<std::string, int> _deliveryBufferByCustomerUniqueId;
  double _bufferStart = 0;
};
