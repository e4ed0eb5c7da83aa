#pragma once

#include <memory>
#include <optional>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/session/UpdatePackage.h"
#include "level/match3/stages/Customer.h"

class ElementClear;

/// News of one customer, as it was at that moment.
class CustomerUpdatePackage : public UpdatePackage {
 public:
  KIND(CustomerUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  std::shared_ptr<const ::Customer> Customer;
};

/// Takes a place at the counter, or steps to the head of the queue.
class CustomerEnterUpdatePackage : public CustomerUpdatePackage {
 public:
  KIND(CustomerEnterUpdatePackage, CustomerUpdatePackage)
};

class CustomerLeaveUpdatePackage : public CustomerUpdatePackage {
 public:
  KIND(CustomerLeaveUpdatePackage, CustomerUpdatePackage)
};

/// The player touches what the customer wants.
class CustomerReactUpdatePackage : public CustomerUpdatePackage {
 public:
  KIND(CustomerReactUpdatePackage, CustomerUpdatePackage)
};

/// The customer has waited too long.
class CustomerTauntUpdatePackage : public CustomerUpdatePackage {
 public:
  KIND(CustomerTauntUpdatePackage, CustomerUpdatePackage)
};

/// A cleared piece goes to a customer.
class ItemDeliveryUpdatePackage : public UpdatePackage {
 public:
  KIND(ItemDeliveryUpdatePackage, UpdatePackage)
  ItemDeliveryUpdatePackage() = default;
  explicit ItemDeliveryUpdatePackage(const ElementClear& clear);
  void Describe(Fields& fields) override;

  std::optional<PositionProfile> ActivePosition;
  std::shared_ptr<const ::Customer> Customer;
  std::shared_ptr<CellElementProfile> DeliveredElement;
  /// What the cell holds afterwards.
  std::shared_ptr<CellElementProfile> ReplacementElement;
  bool IsALayerChange = false;
  int QueueNumber = 1;
  bool ShouldRemoveFromBoard = false;
};
