#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/match3/stages/CustomerPresetsProfile.h"

/// One customer as a level file asks for it.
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

/// How many pieces a customer wants, and which ones do.
struct Order {
  void Describe(Fields& fields);
  int GetAmountNeeded() const { return Amount - Delivered; }

  int Amount = 0;
  int Delivered = 0;
  ElementSet ElementOrder;
};

/// Someone who waits for pieces from the board. Packages carry copies.
class Customer : public Describable {
 public:
  virtual std::shared_ptr<Customer> Make() const { return std::make_shared<Customer>(); }
  virtual std::shared_ptr<Customer> Copy() const;
  void Describe(Fields& fields) override;
  bool WouldAcceptDelivery(const ElementOption& option) const;
  bool AttemptDelivery(const ElementOption& option);

  /// None when the level names a customer without a preset.
  std::shared_ptr<const CustomerPreset> Preset;
  /// The id of the clear that completed the order.
  std::string CompletionDeliveryId;
  /// The place at the counter, or -1.
  int CurrentSlot = -1;
  std::string Name;
  ::Order Order;
  /// Since the customer was last asked about its patience.
  bool DidReceiveOrder = false;
  /// The customer's number in the level.
  std::string UniqueId;
};
