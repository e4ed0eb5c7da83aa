/*
 * Runs the customers' visit to the stage: they queue, walk to the next-up place or a slot, receive
 * deliveries and leave. Packages drive it, but each walk takes time, so an enter update waits in a
 * queue until its place is free, and a leave update waits until the customer has arrived and the
 * order is complete. Arrivals, completed deliveries and freed slots each restart the waiting step
 * that depends on them. Slots are the keys of the views and queues, with -1 for next-up;
 * `CreateDeliveryExtension` must run before the first delivery.
 */
#include "level/view/stage/FulfillOrdersStageExtension.h"

#include "engine/utilities/HelperEngine.h"
#include "level/view/board/BoardView.h"

namespace {

/// Minimum distance between customers walking in, in world units.
constexpr float MinCustomerGap = 1.2f;

// Both conditions are needed, in either order: an order can be completed during the walk, and an
// arrived customer may still wait for pieces. A missing view counts as not allowed.
bool IsCustomerAllowedToLeave(const CustomerView* view) {
  return view && view->HasStartedDeliveryCompletionAnimation && view->HasFinishedWalkingToOrderSpotAnimation;
}

}  // namespace

FulfillOrdersStageExtension::FulfillOrdersStageExtension() {
  Packages.On<OrderModule::CreationUpdatePackage>(
      [this](const auto& creation) { HandleStageCreationUpdate(creation); });
  Packages.On<CustomerLeaveUpdatePackage>(
      [this](const auto& leave) { HandleCustomerLeaveUpdate(leave.Customer); });
  Packages.On<CustomerEnterUpdatePackage>(
      [this](const auto& enter) { HandleCustomerEnterUpdate(enter.Customer); });
  Packages.On<ItemDeliveryUpdatePackage>([this](const auto& delivery, const WatcherPtr& watcher) {
    auto* board = Controller().template GetActiveModule<BoardView>();
    const auto element =
        board && delivery.DeliveredElement ? board->MakeElement(*delivery.DeliveredElement) : nullptr;
    // The shared pointer comes from the watcher, because the delivery code takes shared ownership,
    // which the plain reference can't give.
    StartDelivery(std::static_pointer_cast<const ItemDeliveryUpdatePackage>(watcher->Package), element.get(),
                  watcher, false);
  });
}

void FulfillOrdersStageExtension::CreateDeliveryExtension() {
  // An extension that already exists is kept and gets its callbacks set again.
  if (!Delivery) Delivery = std::make_unique<DeliverItemToStageExtension>(Controller());
  Delivery->GetCustomer = [this](const Customer& customer) { return FindCustomer(customer.UniqueId); };
  Delivery->DoCustomerDelivery = [this](const auto& element, CellElementView* view, const auto& customer) {
    DoDeliveryAnimation(element, view, customer);
  };
  Delivery->DoCustomerUpdateOrder = [this](CustomerView& view, const Order& order) {
    UpdateOrder(view, order);
  };
}

void FulfillOrdersStageExtension::HandleStageCreationUpdate(
    const OrderModule::CreationUpdatePackage& package) {
  for (int slot = 0; slot < static_cast<int>(package.Active.size()); ++slot) {
    const Customer& customer = *package.Active[slot];
    CustomerView& view = BuildCustomer(customer);
    // These customers don't walk in. Without the flag, their deliveries would be handled as too
    // early and they could not leave.
    view.HasFinishedWalkingToOrderSpotAnimation = true;
    view.SetStageLocation(slot);
    ActiveCustomerViews.Set(slot, &view);
    OrderExtension->AddOrderAtPosition(slot, customer, view, customer.Order);
  }
  // Creates the queues for next-up and for each slot: with 3 slots, the keys are -1, 0, 1 and 2.
  // An enter update for any other slot finds no queue and is ignored.
  for (int slot = CustomerView::QueuedStageLocation; slot < package.Slots; ++slot) {
    CustomerEntryQueuesByViewSlot.Set(slot, {});
  }
  // Follows the loop over the active customers, because it positions the views registered there.
  InitializePoints();
  TotalQueuedCustomerCount = package.NonActiveCustomerCount;
  UpdateCustomerRemainingTextDisplay(TotalQueuedCustomerCount);
}

void FulfillOrdersStageExtension::InitializePoints() {
  for (const auto& [slot, view] : ActiveCustomerViews) {
    if (view) view->GetTransform().SetPosition(PositionExtension->GetCustomerPositionAt(slot));
  }
  if (NextUpCustomerView) {
    NextUpCustomerView->GetTransform().SetPosition(PositionExtension->GetNextUpPosition());
  }
}

// Covers customers in a slot, including those still walking to it, and the one in the next-up
// place. Customers who are leaving have been taken out of their slot and aren't found, and neither
// are those in a queue, who have no view yet.
CustomerView* FulfillOrdersStageExtension::FindCustomer(const std::string& uniqueId) const {
  for (const auto& [slot, view] : ActiveCustomerViews) {
    if (view && view->UniqueCharacterId == uniqueId) return view.Get();
  }
  const bool isNext = NextUpCustomerView && NextUpCustomerView->UniqueCharacterId == uniqueId;
  return isNext ? NextUpCustomerView.Get() : nullptr;
}

CustomerView& FulfillOrdersStageExtension::BuildCustomer(const Customer& customer) {
  CustomerView& view = BuildCustomer(customer, *PrefabCustomerView);
  // `FindCustomer` and the order bubbles identify the view by this id.
  view.UniqueCharacterId = customer.UniqueId;
  return view;
}

CustomerView& FulfillOrdersStageExtension::BuildCustomer(const Customer&, const ObjectTemplate& prefab) {
  auto* view =
      HelperEngine::MakeFromPrefab(prefab, CustomerContainer.Get(), true).GetComponent<CustomerView>();
  if (!view) throw std::runtime_error("the template of the customers has no customer view");
  return *view;
}

Vec3 FulfillOrdersStageExtension::GetStagePositionForCharacterByLocation(int location) const {
  // Any negative location means the next-up place, which is not one of the HUD's slots.
  return location < 0 ? PositionExtension->GetNextUpPosition()
                      : PositionExtension->GetCustomerPositionAt(location);
}

void FulfillOrdersStageExtension::UpdateOrder(CustomerView& view, const Order& order) {
  OrderExtension->UpdateOrderForCharacter(view.UniqueCharacterId, order);
}

// Entering

void FulfillOrdersStageExtension::HandleCustomerEnterUpdate(const CustomerPtr& customer) {
  CustomerQueue* queue = CustomerEntryQueuesByViewSlot.Find(customer->CurrentSlot);
  if (!queue) return;
  // Goes through the queue even if the place is free, so that nobody overtakes a customer who came
  // earlier.
  queue->Enqueue(customer);
  DoWaitingToEnterCustomer(customer->CurrentSlot);
}

void FulfillOrdersStageExtension::DoWaitingToEnterCustomer(int slot) {
  CustomerQueue* queue = CustomerEntryQueuesByViewSlot.Find(slot);
  // The count is tested first, because `Peek` requires a non-empty queue. If the place is taken,
  // the customer stays queued until this is called again for the slot.
  if (!queue || queue->Count() == 0 || !IsReadyToEnterNow(*queue->Peek())) return;
  const CustomerPtr customer = queue->Dequeue();
  // The customer may still be in the next-up queue.
  if (customer->CurrentSlot >= 0) {
    // Without this, the same customer could later be taken from that queue and get a second view.
    CustomerEntryQueuesByViewSlot[CustomerView::QueuedStageLocation].Remove(*customer);
  }
  HaveCustomerEnterNow(customer);
}

bool FulfillOrdersStageExtension::IsReadyToEnterNow(const Customer& customer) const {
  // A place counts as taken from the start of the walk to it, not from the arrival.
  return customer.CurrentSlot < 0 ? !NextUpCustomerView : !ActiveCustomerViews.Get(customer.CurrentSlot);
}

Vec3 FulfillOrdersStageExtension::GetEntrance() const {
  // The queue stands towards larger X. With the entrance at 10, a walker at 9.5 moves the new
  // customer's start to 10.7, while a walker at 5 gives 6.2 and the start stays at 10.
  Vec3 entrance = PositionExtension->GetQueuedOffscreenCustomerPosition();
  const auto stepBehind = [&](const Handle<CustomerView>& view) {
    // Those who stand still don't block the entrance.
    if (!view || !view->IsMoving()) return;
    entrance.X = std::max(entrance.X, view->GetTransform().Position().X + MinCustomerGap);
  };
  for (const auto& [slot, view] : ActiveCustomerViews) stepBehind(view);
  stepBehind(NextUpCustomerView);
  return entrance;
}

void FulfillOrdersStageExtension::HaveCustomerEnterNow(const CustomerPtr& customer) {
  const int location = customer->CurrentSlot;
  CustomerView* view = NextUpCustomerView.Get();
  if (view && view->UniqueCharacterId == customer->UniqueId) {
    // The existing view walks on from where it is, and the next-up place becomes free.
    NextUpCustomerView = nullptr;
  } else {
    // Several customers enter at the start, one behind the other.
    const Vec3 entrance = GetEntrance();
    view = &BuildCustomer(*customer);
    view->GetTransform().SetPosition(entrance);
  }
  if (location < 0) {
    NextUpCustomerView = view;
  } else {
    // Reserved before the walk begins, so that no second customer is sent to the same slot.
    ActiveCustomerViews.Set(location, view);
  }
  const Vec3 place = GetStagePositionForCharacterByLocation(location);
  // A next-up customer may still be walking. `MoveTo` then redirects the walk and replaces its
  // action, so the arrival is reported once, for the slot.
  view->MoveTo(true, place, GetWalkDuration(place, *view), Controller().ActiveSpeedMultiplier(),
               [this, customer, view] { CustomerHasArrived(customer, *view); });
  // The next-up place may just have become free, so the first customer waiting for it can follow.
  // That call has a negative location and doesn't lead to another one.
  if (location >= 0) DoWaitingToEnterCustomer(CustomerView::QueuedStageLocation);
}

void FulfillOrdersStageExtension::CustomerHasArrived(const CustomerPtr& customer, CustomerView& view) {
  const int location = customer->CurrentSlot;
  const bool isReadyToOrder = location >= 0;
  // Set on arrival; during the walk the view keeps its earlier location.
  view.SetStageLocation(location);
  DoCustomerHasReachedTheStageAnimation(isReadyToOrder, view);
  // A next-up customer has no order bubble and still counts as remaining.
  if (!isReadyToOrder) return;
  // The number falls when a customer reaches the counter, for example from 3 to 2, and is held at
  // 0.
  TotalQueuedCustomerCount = std::max(0, TotalQueuedCustomerCount - 1);
  UpdateCustomerRemainingTextDisplay(TotalQueuedCustomerCount);
  view.HasFinishedWalkingToOrderSpotAnimation = true;
  // An order stored by `StartDelivery` during the walk takes precedence over the one in the enter
  // update, which may lack those deliveries.
  const Order* latest = MostRecentOrderByCustomerId.Find(customer->UniqueId);
  const Order& order = latest ? *latest : customer->Order;
  OrderExtension->AddOrderAtPosition(location, *customer, view, order);
  // The order may have been served before the customer was on the stage.
  if (order.GetAmountNeeded() < 1)
    view.HasOrderBeFulfilled = view.HasStartedDeliveryCompletionAnimation = true;
  // Needs the flags set above. A leave update that came during the walk takes effect here.
  CheckIfThisCustomerIsWaitingToExit(*customer, view);
}

// Leaving

void FulfillOrdersStageExtension::HandleCustomerLeaveUpdate(const CustomerPtr& customer) {
  if (IsCustomerAllowedToLeave(FindCustomer(customer->UniqueId))) {
    DoCustomerLeave(*customer);
  } else {
    // Also remembers customers who have no view yet. The id is used up by
    // `CheckIfThisCustomerIsWaitingToExit`, after the arrival or the completing delivery.
    CustomersWaitingToExit.insert(customer->UniqueId);
  }
}

void FulfillOrdersStageExtension::CheckIfThisCustomerIsWaitingToExit(const Customer& customer,
                                                                     const CustomerView& view) {
  // The order of the tests matters: the id is erased when the customer may really leave, and
  // otherwise stays for the next call.
  if (!IsCustomerAllowedToLeave(&view) || CustomersWaitingToExit.erase(customer.UniqueId) == 0) return;
  DoCustomerLeave(customer);
}

void FulfillOrdersStageExtension::DoCustomerLeave(const Customer& customer) {
  CustomerView* view = FindCustomer(customer.UniqueId);
  if (!view) return;
  // Read before the location is overwritten, because it is the key of the slot to be freed.
  const int oldLocation = view->Location;
  view->SetStageLocation(CustomerView::CompletedStageLocation);
  CustomerLeaveAndWalkAnimation(*view, oldLocation);
}

void FulfillOrdersStageExtension::CustomerLeaveAndWalkAnimation(CustomerView& view, int oldLocation) {
  OrderExtension->ClearOrderAtPosition(view.UniqueCharacterId);
  const Vec3 exit = PositionExtension->GetCompletedOffscreenCustomerPosition();
  // The view destroys its object at the end of the walk; until then it is on the stage without
  // belonging to a slot.
  view.MoveTo(false, exit, GetWalkDuration(exit, view), Controller().ActiveSpeedMultiplier(),
              [&view] { view.Object().Destroy(); });
  // The slot is freed when the walk out begins, so the next customer comes in meanwhile. It must
  // be removed before the call below, which would otherwise find the slot taken.
  ActiveCustomerViews.Remove(oldLocation);
  DoWaitingToEnterCustomer(oldLocation);
}

// Deliveries

void FulfillOrdersStageExtension::StartDelivery(const DeliveryPtr& package, const CellElement*,
                                                const WatcherPtr&, bool) {
  const CustomerPtr& customer = package->Customer;
  const CustomerView* view = customer ? FindCustomer(customer->UniqueId) : nullptr;
  Delivery->HandleDeliveryUpdate(package, false);
  // There is no bubble yet that could show the change, so the order is kept for the arrival. If 3
  // pieces were ordered and one is delivered during the walk, the bubble starts with 2.
  if (customer && (!view || !view->HasFinishedWalkingToOrderSpotAnimation)) {
    MostRecentOrderByCustomerId.Set(customer->UniqueId, customer->Order);
  }
}

void FulfillOrdersStageExtension::DoDeliveryAnimation(const CellElementPtr& element,
                                                      CellElementView* elementView,
                                                      const CustomerPtr& customer) {
  const bool isComplete = customer && customer->Order.GetAmountNeeded() < 1;
  CustomerView* view = customer ? FindCustomer(customer->UniqueId) : nullptr;
  if (isComplete && view) view->HasOrderBeFulfilled = true;
  if (!view || !view->HasFinishedWalkingToOrderSpotAnimation) {
    // Nobody stands at the counter to receive the piece, so it is removed instead of flying.
    if (elementView) elementView->Destroy();
    // Lets the customer leave on arrival.
    if (isComplete && view) view->HasStartedDeliveryCompletionAnimation = true;
    return;
  }
  // The flight starts before the completion is handled, so it aims at the customer's place at the
  // counter. Without a piece, this step does nothing and the completion still follows.
  DoDeliverItemToCustomerAnimation(*view, element, elementView);
  DoCustomerReceiveDeliveryAnimation(customer, *view, isComplete);
}

void FulfillOrdersStageExtension::DoDeliverItemToCustomerAnimation(CustomerView& view, const CellElementPtr&,
                                                                   CellElementView* elementView) {
  if (!elementView) return;
  // The parent runs the flight, and the piece is destroyed at its end. The handle covers a piece
  // that has disappeared by then.
  Parent->RunCoroutine(Parent->MoveAndDestroyItemAnimation(
      &elementView->GetTransform(), GetDeliveryPositionForCustomer(view), GetDeliveryDuration(), 0,
      [piece = Handle<CellElementView>(elementView)] {
        if (piece) piece->Destroy();
      }));
}

void FulfillOrdersStageExtension::DoCustomerReceiveDeliveryAnimation(const CustomerPtr& customer,
                                                                     CustomerView& view,
                                                                     bool willLeaveAfterward) {
  // A delivery that leaves the order incomplete has no further effect on the customer here.
  if (!willLeaveAfterward) return;
  // Set before the check, which reads it. If the leave update has already come, the customer goes
  // now; if it comes later, `HandleCustomerLeaveUpdate` finds the flag and lets the customer go at
  // once.
  view.HasStartedDeliveryCompletionAnimation = true;
  CheckIfThisCustomerIsWaitingToExit(*customer, view);
}
