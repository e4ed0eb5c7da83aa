/*
 * Moves customers from the queue to the counter and on to the served list, and derives the goal
 * from these three lists. `AddCustomerOrder` fills the lists, `CanAnyCustomerLeaveTheQueue` seats
 * the next customer, `AttemptDelivery` serves those at the counter, and
 * `AreAnyCustomerOrdersComplete` frees their places. The last three handle at most one customer
 * per call, so callers repeat them to handle more.
 */
#include "level/match3/stages/OrderModule.h"

#include <algorithm>

#include "framework/core/Log.h"

const Logger logger("OrderModule");

void OrderModule::CreationUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Active", Active);
  fields("Queued", Queued);
  fields("Slots", Slots);
  fields("NonActiveCustomerCount", NonActiveCustomerCount);
}

OrderModule::OrderModule(std::shared_ptr<const CustomerPresetsProfile> profile, int space,
                         OrderedMap<std::string, std::string> customerOrderNames,
                         OrderedMap<std::string, ElementSet> orderComponents)
    : NumberOfActiveSlots(space),
      Profile(std::move(profile)),
      OrderNamesByCustomerNames(std::move(customerOrderNames)),
      OrdersByOrderNames(std::move(orderComponents)) {}

// Customers are copied so that later deliveries don't change the package. `NonActiveCustomerCount`
// includes the customer shown as `Queued`.
std::shared_ptr<UpdatePackage> OrderModule::MakeStageCreationPackage() const {
  auto package = std::make_shared<CreationUpdatePackage>();
  for (const CustomerPtr& customer : ActiveCustomers) package->Active.push_back(customer->Copy());
  if (const CustomerPtr next = GetNextQueuedCustomer()) package->Queued = next->Copy();
  package->Slots = NumberOfActiveSlots;
  package->NonActiveCustomerCount = static_cast<int>(WaitingCustomers.size());
  return package;
}

// Served customers may still be at the counter. A level without customers counts as complete.
bool OrderModule::IsGoalComplete() const {
  return WaitingCustomers.empty() && std::ranges::all_of(ActiveCustomers, [](const CustomerPtr& customer) {
           return customer->Order.GetAmountNeeded() <= 0;
         });
}

// Counts pieces, not customers. With 1 of 3 delivered at the counter, an order of 2 in the queue
// and a served order of 5, the progress is 6 / 10 = 0.6.
float OrderModule::GetGoalProgress() const {
  float delivered = 0;
  float wanted = 0;
  for (const CustomerPtr& customer : ActiveCustomers) {
    delivered += static_cast<float>(customer->Order.Delivered);
    wanted += static_cast<float>(customer->Order.Amount);
  }
  for (const CustomerPtr& customer : WaitingCustomers) wanted += static_cast<float>(customer->Order.Amount);
  for (const CustomerPtr& customer : CompletedCustomers) {
    delivered += static_cast<float>(customer->Order.Amount);
    wanted += static_cast<float>(customer->Order.Amount);
  }
  // If nothing is wanted, this avoids a division by zero and agrees with `IsGoalComplete`.
  return wanted == 0 ? 1.0f : delivered / wanted;
}

OrderModule::CustomerPtr OrderModule::MakeCustomer(const std::string& customerName) const {
  auto customer = std::make_shared<Customer>();
  customer->Name = customerName;
  customer->Preset = Profile ? Profile->GetCustomerByName(customerName) : nullptr;
  return customer;
}

// Add all orders before customers start to move or leave, since ids and slots come from the
// current list sizes. With two slots and seating at the start, four customers get ids 0 to 3, and
// the first two also get slots 0 and 1. A missing preset only causes a warning.
void OrderModule::AddCustomerOrder(const std::string& customerName, int amt) {
  const CustomerPtr customer = MakeCustomer(customerName);
  if (!customer->Preset || customer->Preset->MaxIgnoredTurnsBeforeCustomerTaunt < 1) {
    logger.Warn("The customer \"{}\" has no preset with a patience, and never taunts.", customerName);
  }
  customer->Order.ElementOrder = GetDesiredOrderByCustomerName(customerName);
  customer->Order.Amount = amt;
  const int active = static_cast<int>(ActiveCustomers.size());
  if (ShouldCustomersStartAtTheTable && active < NumberOfActiveSlots) {
    customer->UniqueId = std::to_string(active);
    customer->CurrentSlot = active;
    ActiveCustomers.push_back(customer);
  } else {
    customer->UniqueId = std::to_string(ActiveCustomers.size() + WaitingCustomers.size());
    WaitingCustomers.push_back(customer);
  }
}

const ElementSet& OrderModule::GetDesiredOrderByCustomerName(const std::string& name) const {
  // The result is a reference, so the empty set has to outlive the call.
  static const ElementSet nothing;
  const std::string* orderName = OrderNamesByCustomerNames.Find(name);
  const ElementSet* order = orderName ? OrdersByOrderNames.Find(*orderName) : nullptr;
  return order ? *order : nothing;
}

OrderModule::CustomerPtr OrderModule::GetCustomerAtSlot(int slot) const {
  for (const CustomerPtr& customer : ActiveCustomers) {
    if (customer->CurrentSlot == slot) return customer;
  }
  return nullptr;
}

// The preference for slot 1 depends on the length of the queue, not on who is seated. With three
// free slots and two waiting, the first customer gets slot 0 and the second, now alone in the
// queue, gets slot 1.
std::optional<int> OrderModule::FindFreeSlotForNextCustomer() const {
  constexpr int middle = 1;
  if (ShouldASingleCustomerPrioritizeTheMiddle && WaitingCustomers.size() == 1 &&
      middle < NumberOfActiveSlots && !GetCustomerAtSlot(middle)) {
    return middle;
  }
  for (int slot = 0; slot < NumberOfActiveSlots; ++slot) {
    if (!GetCustomerAtSlot(slot)) return slot;
  }
  return std::nullopt;
}

OrderModule::CustomerPtr OrderModule::CanAnyCustomerLeaveTheQueue() {
  if (WaitingCustomers.empty()) return nullptr;
  // Find the slot before removing the customer, because the search counts that customer as
  // waiting.
  const std::optional<int> slot = FindFreeSlotForNextCustomer();
  if (!slot) return nullptr;
  const CustomerPtr next = WaitingCustomers.front();
  WaitingCustomers.erase(WaitingCustomers.begin());
  next->CurrentSlot = *slot;
  // The list is in order of arrival, not of slots, so find a seat by `CurrentSlot` and not by
  // index.
  ActiveCustomers.push_back(next);
  return next;
}

OrderModule::CustomerPtr OrderModule::AreAnyCustomerOrdersComplete() {
  const auto served = std::ranges::find_if(
      ActiveCustomers, [](const CustomerPtr& customer) { return customer->Order.GetAmountNeeded() <= 0; });
  if (served == ActiveCustomers.end()) return nullptr;
  // Keep the pointer before `erase`, which invalidates the iterator. Leaving this list is what
  // frees the slot, as `CurrentSlot` itself isn't reset.
  const CustomerPtr customer = *served;
  ActiveCustomers.erase(served);
  CompletedCustomers.push_back(customer);
  return customer;
}

OrderModule::CustomerPtr OrderModule::AttemptDelivery(const ElementOption& option) {
  // Customers who need nothing more sort first but refuse the piece, so the loop goes on to the
  // next. If 1 and 3 pieces are missing, the customer missing 1 is asked first.
  for (const CustomerPtr& customer : GetCustomersOrderedBySmallestOrder()) {
    if (customer->AttemptDelivery(option)) return customer;
  }
  return nullptr;
}

std::vector<OrderModule::CustomerPtr> OrderModule::GetCustomersOrderedBySmallestOrder() const {
  std::vector<CustomerPtr> customers = ActiveCustomers;
  // The sort is stable, so on a tie the customer who was seated earlier goes first. It works on a
  // copy and leaves `ActiveCustomers` in its order.
  std::ranges::stable_sort(customers, [](const CustomerPtr& one, const CustomerPtr& other) {
    return CompareCustomerOrderSizes(*one, *other) < 0;
  });
  return customers;
}

int OrderModule::CompareCustomerOrderSizes(const Customer& one, const Customer& other) {
  const int needed = one.Order.GetAmountNeeded();
  const int otherNeeded = other.Order.GetAmountNeeded();
  // Gives -1, 0 or 1: needs of 2 and 5 give 0 - 1 = -1, so the smaller need sorts first.
  return (needed > otherNeeded) - (needed < otherNeeded);
}
