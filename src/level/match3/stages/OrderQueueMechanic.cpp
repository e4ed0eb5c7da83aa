/*
 * Runs the customers of a level with orders: seating, deliveries, leaving, taunts, touch reactions
 * and the report at the move limit. The mechanics don't call each other; they share the session's
 * OrderModule, which they look up again on each run. Customer updates go out as packages with a
 * copy of the customer. A completing delivery stores its clear's id in the customer, and later
 * updates for that customer pass this id along.
 */
#include "level/match3/stages/OrderQueueMechanic.h"

#include "level/engine/session/CellPositionInputEvent.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/stages/OrderModule.h"

namespace {

// Returns null if the stage is absent or of another type, such as a boss, so callers check the
// result.
OrderModule* GetOrders(const LevelMechanic& mechanic) {
  return mechanic.GetCommunicator<StageCommunicator>()->GetModuleAs<OrderModule>();
}

template <class Package>
void SendCustomerUpdate(LevelMechanic& mechanic, const Customer& customer) {
  auto package = std::make_shared<Package>();
  package->Customer = customer.Copy();
  // The second argument is where SendClear passes a clear's id, so the update of a finished
  // customer refers to the delivery that finished the order.
  mechanic.SendPackage(std::move(package), customer.CompletionDeliveryId);
}

}  // namespace

OrderQueueMechanic::OrderQueueMechanic() {
  AddRequiredCommunicator<StageCommunicator>();
}

bool OrderQueueMechanic::Act() {
  OrderModule* orders = GetOrders(*this);
  if (!orders) return false;
  while (const auto seated = orders->CanAnyCustomerLeaveTheQueue()) {
    SendCustomerUpdate<CustomerEnterUpdatePackage>(*this, *seated);
  }
  const auto next = orders->GetNextQueuedCustomer();
  // The stored id keeps repeated calls from announcing the same customer again while the front of
  // the queue is unchanged.
  if (next && next->UniqueId != orders->LastQueuedCustomer) {
    SendCustomerUpdate<CustomerEnterUpdatePackage>(*this, *next);
    orders->LastQueuedCustomer = next->UniqueId;
  }
  return true;
}

OrderDeliveryMechanic::OrderDeliveryMechanic() {
  AddRequiredCommunicator<StageCommunicator>();
}

bool OrderDeliveryMechanic::UseNextClear(const std::shared_ptr<ElementClear>& nextClear) {
  OrderModule* orders = GetOrders(*this);
  if (!nextClear || !orders) return false;
  // Kept for SendClear, which dereferences it and so may run only after this method has returned
  // true.
  NextCustomer = orders->AttemptDelivery(ElementOption(*nextClear->PreviousCellElement));
  if (!NextCustomer) return false;
  // Only a delivered clear is taken here; the returns above leave it in the queue for normal
  // clearing.
  GetCommunicator<MatchThreeBoardCommunicator>()->ClearQueue.pop_front();
  if (NextCustomer->Order.GetAmountNeeded() <= 0) NextCustomer->CompletionDeliveryId = nextClear->UniqueId;
  return true;
}

void OrderDeliveryMechanic::SendClear(const std::shared_ptr<ElementClear>& nextClear) {
  auto package = std::make_shared<ItemDeliveryUpdatePackage>(*nextClear);
  package->Customer = NextCustomer->Copy();
  SendPackage(std::move(package), nextClear->UniqueId);
}

OrderCompleteMechanic::OrderCompleteMechanic() {
  AddRequiredCommunicator<StageCommunicator>();
}

bool OrderCompleteMechanic::Act() {
  OrderModule* orders = GetOrders(*this);
  const auto served = orders ? orders->AreAnyCustomerOrdersComplete() : nullptr;
  if (!served) return false;
  SendCustomerUpdate<CustomerLeaveUpdatePackage>(*this, *served);
  return true;
}

CustomerTauntMechanic::CustomerTauntMechanic() {
  AddRequiredCommunicator<StageCommunicator>();
}

bool CustomerTauntMechanic::Act() {
  const OrderModule* orders = GetOrders(*this);
  if (!orders || orders->ActiveCustomers.empty()) return false;
  OrderedMap<std::string, int> lastServed;
  for (const auto& customer : orders->ActiveCustomers) {
    // Reading the flag also resets it, so a delivery counts for one turn.
    const bool wasServed = std::exchange(customer->DidReceiveOrder, false);
    // A customer without an entry counts as served last turn. With a patience of 3 and first seen
    // on turn 5, the stored turn is 4, and without deliveries the taunts come on turns 7, 10 and
    // 13.
    const int turn =
        wasServed ? TurnCount : LastTurnCustomerReceivedOrder.Get(customer->UniqueId, TurnCount - 1);
    lastServed.Set(customer->UniqueId, turn);
    const int patience = customer->Preset ? customer->Preset->MaxIgnoredTurnsBeforeCustomerTaunt : 0;
    const int ignored = TurnCount - turn;
    // The first test turns taunts off and prevents a division by zero; the second keeps a customer
    // served this turn silent, as 0 % patience is 0.
    if (patience >= 1 && ignored >= 1 && ignored % patience == 0) {
      SendCustomerUpdate<CustomerTauntUpdatePackage>(*this, *customer);
    }
  }
  // The new table holds only present customers, so entries of those who left vanish.
  LastTurnCustomerReceivedOrder = std::move(lastServed);
  ++TurnCount;
  return true;
}

ReactToFirstTouchMechanic::ReactToFirstTouchMechanic() {
  AddRequiredCommunicator<StageCommunicator>();
  AddRequiredCommunicator<InitialCellTouchInputCommunicator>();
}

bool ReactToFirstTouchMechanic::Act() {
  // Takes the touch out before the checks, so it is used up even without orders and can't trigger
  // twice.
  const auto touched =
      std::exchange(GetCommunicator<InitialCellTouchInputCommunicator>()->TouchCell, nullptr);
  const OrderModule* orders = GetOrders(*this);
  if (!touched || !orders) return false;
  for (const CellElement* element : touched->GetElements()) {
    const ElementOption option(*element);
    for (const auto& customer : orders->ActiveCustomers) {
      if (orders->GetDesiredOrderByCustomerName(customer->Name).ContainsOption(option)) {
        SendCustomerUpdate<CustomerReactUpdatePackage>(*this, *customer);
      }
    }
  }
  return false;
}

void CustomerLimitCheckMechanic::Progress::Describe(Fields& fields) {
  fields("Leftover", Leftover);
  fields("Set", Set);
  fields("Identifier", Identifier);
  fields("Character", Character);
}

void CustomerLimitCheckMechanic::CharacterLimitReachedUpdate::Describe(Fields& fields) {
  LimitReachedUpdate::Describe(fields);
  fields("LeftoverProgress", LeftoverProgress);
}

CustomerLimitCheckMechanic::CustomerLimitCheckMechanic() {
  AddRequiredCommunicator<StageCommunicator>();
}

void CustomerLimitCheckMechanic::SendLimitPackage() {
  const OrderModule* orders = GetOrders(*this);
  if (!orders) return LimitCheckMechanic::SendLimitPackage();
  auto package = GetUpdatePackage();
  // While others still wait, the list stays empty, but the package is sent all the same.
  if (orders->WaitingCustomers.empty()) {
    for (const auto& customer : orders->ActiveCustomers) {
      package->LeftoverProgress.push_back({customer->Order.GetAmountNeeded(), customer->Order.ElementOrder,
                                           customer->Name,
                                           customer->Preset ? customer->Preset->CharacterName : ""});
    }
  }
  SendPackage(std::move(package));
}
