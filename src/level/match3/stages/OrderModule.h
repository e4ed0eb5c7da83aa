#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "level/match3/stages/Customer.h"
#include "level/match3/stages/StageCommunicator.h"

/// The customers of a level: in a queue, at the counter, or already served. The goal is complete when all
/// customers are served.
class OrderModule : public StageModule {
 public:
  using CustomerPtr = std::shared_ptr<Customer>;

  /// Initial state of the counter.
  class CreationUpdatePackage : public UpdatePackage {
   public:
    KIND(CreationUpdatePackage, UpdatePackage)
    void Describe(Fields& fields) override;

    std::vector<CustomerPtr> Active;
    /// Head of the queue.
    CustomerPtr Queued;
    int Slots = 0;
    int NonActiveCustomerCount = 0;
  };

  OrderModule(std::shared_ptr<const CustomerPresetsProfile> profile, int space,
              OrderedMap<std::string, std::string> customerOrderNames,
              OrderedMap<std::string, ElementSet> orderComponents);
  std::shared_ptr<UpdatePackage> MakeStageCreationPackage() const override;
  bool HasGoal() const override { return true; }
  bool IsGoalComplete() const override;
  float GetGoalProgress() const override;
  virtual CustomerPtr MakeCustomer(const std::string& customerName) const;
  virtual void AddCustomerOrder(const std::string& customerName, int amt);

  CustomerPtr GetNextQueuedCustomer() const {
    return WaitingCustomers.empty() ? nullptr : WaitingCustomers.front();
  }
  CustomerPtr GetCustomerAtSlot(int slot) const;
  bool AreThereAnyCustomers() const { return !ActiveCustomers.empty() || !WaitingCustomers.empty(); }
  /// Moves the head of the queue to a free place at the counter, if any. Returns that customer or null.
  CustomerPtr CanAnyCustomerLeaveTheQueue();
  /// Lets one served customer leave. Returns that customer or null.
  CustomerPtr AreAnyCustomerOrdersComplete();
  /// Delivers the piece to the matching customer with the fewest missing pieces. Returns that customer or
  /// null.
  CustomerPtr AttemptDelivery(const ElementOption& option);
  /// Returns an empty set, which accepts nothing, if there is no such order.
  const ElementSet& GetDesiredOrderByCustomerName(const std::string& name) const;
  std::vector<CustomerPtr> GetCustomersOrderedBySmallestOrder() const;
  static int CompareCustomerOrderSizes(const Customer& one, const Customer& other);

  /// If false, all customers start in the queue.
  bool ShouldCustomersStartAtTheTable = false;
  bool ShouldASingleCustomerPrioritizeTheMiddle = true;
  /// Id of the customer last announced as the head of the queue.
  std::string LastQueuedCustomer;
  std::vector<CustomerPtr> ActiveCustomers;
  int NumberOfActiveSlots;
  std::shared_ptr<const CustomerPresetsProfile> Profile;
  OrderedMap<std::string, std::string> OrderNamesByCustomerNames;
  OrderedMap<std::string, ElementSet> OrdersByOrderNames;
  std::vector<CustomerPtr> WaitingCustomers;
  std::vector<CustomerPtr> CompletedCustomers;

 private:
  std::optional<int> FindFreeSlotForNextCustomer() const;
};
