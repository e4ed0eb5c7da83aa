#pragma once

#include <memory>
#include <optional>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/session/UpdatePackage.h"
#include "level/match3/stages/Customer.h"

class ElementClear;

/// An event of one customer, with the customer's state at that time.
class CustomerUpdatePackage : public UpdatePackage {
 public:
  KIND(CustomerUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  std::shared_ptr<const ::Customer> Customer;
};

/// The customer takes a place at the counter, or moves to the head of the queue.
class CustomerEnterUpdatePackage : public CustomerUpdatePackage {
 public:
  KIND(CustomerEnterUpdatePackage, CustomerUpdatePackage)
};

class CustomerLeaveUpdatePackage : public CustomerUpdatePackage {
 public:
  KIND(CustomerLeaveUpdatePackage, CustomerUpdatePackage)
};

/// The player touches a piece that the customer wants.
class CustomerReactUpdatePackage : public CustomerUpdatePackage {
 public:
  KIND(CustomerReactUpdatePackage, CustomerUpdatePackage)
};

/// The customer has waited too long.
class CustomerTauntUpdatePackage : public CustomerUpdatePackage {
 public:
  KIND(CustomerTauntUpdatePackage, CustomerUpdatePackage)
};

/// A cleared piece is delivered to a customer.
class ItemDeliveryUpdatePackage : public UpdatePackage {
 public:
  KIND(ItemDeliveryUpdatePackage, UpdatePackage)
  ItemDeliveryUpdatePackage() = default;
  explicit ItemDeliveryUpdatePackage(const ElementClear& clear);
  void Describe(Fields& fields) override;

  std::optional<PositionProfile> ActivePosition;
  std::shared_ptr<const ::Customer> Customer;
  std::shared_ptr<CellElementProfile> DeliveredElement;
  /// State of the element after the clear, even if it was removed from the board. Null if another package
  /// shows the removal.
  std::shared_ptr<CellElementProfile> ReplacementElement;
  bool IsALayerChange = false;
  int QueueNumber = 1;
  bool ShouldRemoveFromBoard = false;
};
