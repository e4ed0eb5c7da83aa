/*
 * Keeps count of what a customer has received. Deliveries are first checked against the open
 * amount and the wanted elements, and each accepted one counts as a single piece.
 */
#include "level/match3/stages/Customer.h"

void Order::Describe(Fields& fields) {
  fields("Amount", Amount);
  fields("Delivered", Delivered);
  fields("ElementOrder", ElementOrder);
}

std::shared_ptr<Customer> Customer::Copy() const {
  std::shared_ptr<Customer> copy = Make();
  copy->Name = Name;
  copy->Order = Order;
  copy->UniqueId = UniqueId;
  copy->CurrentSlot = CurrentSlot;
  copy->Preset = Preset;
  return copy;
}

void Customer::Describe(Fields& fields) {
  fields("Preset", Preset);
  fields("CompletionDeliveryId", CompletionDeliveryId);
  fields("CurrentSlot", CurrentSlot);
  fields("Name", Name);
  fields("Order", Order);
  fields("DidReceiveOrder", DidReceiveOrder);
  fields("UniqueId", UniqueId);
}

bool Customer::WouldAcceptDelivery(const ElementOption& option) const {
  return Order.GetAmountNeeded() > 0 && Order.ElementOrder.ContainsOption(option);
}

bool Customer::AttemptDelivery(const ElementOption& option) {
  // This check keeps `Delivered` from passing `Amount`: at 2 of 3 a matching piece is accepted, at
  // 3 of 3 the next is refused.
  if (!WouldAcceptDelivery(option)) return false;
  ++Order.Delivered;
  DidReceiveOrder = true;
  return true;
}
