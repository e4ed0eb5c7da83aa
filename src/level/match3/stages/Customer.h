#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/match3/stages/CustomerPresetsProfile.h"

/// A customer in a level file.
class OrderingCustomerProfile : public Describable {
 public:
  void Describe(Fields& fields) override {
    fields("AmountRequested", AmountRequested);
    fields("CustomerName", CustomerName);
  }

  int AmountRequested = 0;
  std::string CustomerName;
};

class IFulfillOrdersProfile {
 public:
  virtual ~IFulfillOrdersProfile() = default;
  virtual const std::vector<std::shared_ptr<OrderingCustomerProfile>>& GetCustomerProfiles() const = 0;
};

/// Number of pieces that a customer wants, and the matching elements.
struct Order {
  void Describe(Fields& fields);
  int GetAmountNeeded() const { return Amount - Delivered; }

  int Amount = 0;
  int Delivered = 0;
  ElementSet ElementOrder;
};

/// A customer who waits for pieces from the board. Packages contain copies.
class Customer : public Describable {
 public:
  virtual std::shared_ptr<Customer> Make() const { return std::make_shared<Customer>(); }
  virtual std::shared_ptr<Customer> Copy() const;
  void Describe(Fields& fields) override;
  bool WouldAcceptDelivery(const ElementOption& option) const;
  bool AttemptDelivery(const ElementOption& option);

  /// Null if the level's customer has no preset.
  std::shared_ptr<const CustomerPreset> Preset;
  /// Id of the clear that completed the order.
  std::string CompletionDeliveryId;
  /// Place at the counter. -1 for customers in the queue.
  int CurrentSlot = -1;
  std::string Name;
  ::Order Order;
  /// Set by a delivery, and reset when the customer's patience is checked.
  bool DidReceiveOrder = false;
  /// Number of the customer in the level.
  std::string UniqueId;
};
