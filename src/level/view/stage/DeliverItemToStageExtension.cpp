/*
 * Turns one delivery package into changes on the board, a new view for the flying piece and an
 * update of the customer's order. The old piece is transformed or deleted first, which yields a
 * delay; the creation of the flying piece and the order update then both wait for that delay. A
 * buffer counts the pieces per customer within a short time window, and deliveries over the limit
 * skip the flight. The owner must set the callbacks before the first package, because they are
 * called without a check.
 */
#include "level/view/stage/DeliverItemToStageExtension.h"

#include "engine/core/Engine.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/stage/CustomerView.h"

MatchThreeBoardView* DeliverItemToStageExtension::GetBoard() const {
  return _accessor.GetActiveModule<MatchThreeBoardView>();
}

void DeliverItemToStageExtension::HandleDeliveryUpdate(const PackagePtr& package,
                                                       bool overrideHideAnimation) {
  const std::string id = package->Customer ? package->Customer->UniqueId : "";
  // Deliveries without a customer share the empty id, and therefore one common limit.
  const bool isSuppressed = overrideHideAnimation || !CheckDeliveryBufferIfAllowDeliveryAnimation(id);
  // The flying piece replaces the piece on the board, which therefore has no clear animation.
  const bool isOnBoard = package->DeliveredElement && package->DeliveredElement->UniqueId() >= 0;
  // If no piece flies, the clear animation stays on, so that the piece on the board doesn't vanish
  // without any effect.
  HandleDeliveryUpdateWithLimitations(package, isSuppressed, isOnBoard && !isSuppressed);
}

void DeliverItemToStageExtension::HandleDeliveryUpdateWithLimitations(const PackagePtr& package,
                                                                      bool shouldSuppressDeliveryAnimation,
                                                                      bool shouldSuppressClearAnimation) {
  MatchThreeBoardView* board = GetBoard();
  // Without an active board nothing happens, and the callbacks aren't called either.
  if (!board) return;
  const CustomerPtr& customer = package->Customer;
  float delay = 0;
  if (package->ReplacementElement) delay = PrepareExistingItemOnBoard(*package, shouldSuppressClearAnimation);

  const auto delivered = package->DeliveredElement ? board->MakeElement(*package->DeliveredElement) : nullptr;
  if (!delivered || shouldSuppressDeliveryAnimation) {
    // The owner must still learn that the order is complete, or the customer would not be
    // released. An incomplete order needs no call here, because `DoUpdateOfOrder` changes its
    // number.
    if (customer && customer->Order.GetAmountNeeded() < 1) DoCustomerDelivery(nullptr, nullptr, customer);
  } else {
    // The piece is counted when its view exists, not when the package arrives, so a piece that
    // can't be created doesn't use up the limit.
    PrepareDeliveryItemForCustomer(delivered, package->ActivePosition, delay,
                                   [this, board, delivered, customer](CellElementView& view) {
                                     AddCustomerOrderToDeliveryBuffer(customer ? customer->UniqueId : "");
                                     // The view was created transparent and becomes visible after
                                     // the hook's delay. The handle covers the case that it is
                                     // destroyed before then.
                                     board->Delay(
                                         [shown = Handle<CellElementView>(&view)] {
                                           if (shown) shown->SetAlpha(1);
                                         },
                                         DelayBeforeMovementOfDeliveryElement(delivered.get()));
                                     DoCustomerDelivery(delivered, &view, customer);
                                   });
  }
  DoUpdateOfOrder(customer, delay);
}

float DeliverItemToStageExtension::PrepareExistingItemOnBoard(const Package& package,
                                                              bool shouldSuppressClearAnimation) {
  MatchThreeBoardView& board = *GetBoard();
  const CellElementProfile& profile = *package.ReplacementElement;
  // A piece that stays on the board, for example one that loses a layer, is changed in place, and
  // the delivery needn't wait for it.
  if (!package.ShouldRemoveFromBoard) {
    board.TransformAttributes(profile.UniqueId(), package.IsALayerChange, profile, package.ActivePosition);
    return 0;
  }
  const CellElementPtr element = board.MakeElement(profile);
  board.DeleteItem(profile.UniqueId(),
                   ShouldHideClearForElement(element.get(), shouldSuppressClearAnimation));
  // The hook decides how long the flying piece waits after the deletion; the default is 0.
  return DelayBeforeCreationOfDeliveryElement(element.get());
}

void DeliverItemToStageExtension::PrepareDeliveryItemForCustomer(
    const std::shared_ptr<CellElement>& element, std::optional<PositionProfile> position, float delay,
    std::function<void(CellElementView&)> onDeliveryAction) {
  MatchThreeBoardView* board = GetBoard();
  const auto make = [this, board, element, position, onDeliveryAction = std::move(onDeliveryAction)] {
    const CellContainerPtr cell = board->GetCellView(position);
    CellElementView* view = cell ? board->MakeElementView(*element, true) : nullptr;
    if (!view) return;
    view->ApplyAttributes(element, *board, false);
    // Stays invisible until the action shows it.
    view->SetAlpha(0);
    view->Reposition(cell);
    view->Reorder(cell, nullptr, ElementDeliveryLayerOrderOverride);
    onDeliveryAction(*view);
  };
  // Without a delay the piece is created, and the action called, before this method returns.
  if (delay > 0) {
    board->Delay(make, delay);
  } else {
    make();
  }
}

void DeliverItemToStageExtension::DoUpdateOfOrder(const CustomerPtr& customer, float delay) {
  // A customer who isn't on the stage has no view to update.
  CustomerView* view = customer ? GetCustomer(*customer) : nullptr;
  if (!view) return;
  GetBoard()->Delay(
      [this, customer, shown = Handle<CustomerView>(view)] {
        // The order is read when the delay has passed, not when it was scheduled.
        if (shown) DoCustomerUpdateOrder(*shown, customer->Order);
      },
      delay);
}

void DeliverItemToStageExtension::EndExpiredWindow() {
  // The window is measured from its first piece and isn't extended by later ones. With a start at
  // 5.0 s and a length of 0.1 s, a piece at 5.05 s still counts in it, and one at 5.2 s finds the
  // buffer empty.
  if (Engine::Current().Time().UnscaledNow - _bufferStart >= DeliveryBufferClearDelay) {
    _deliveryBufferByCustomerUniqueId.Clear();
  }
}

bool DeliverItemToStageExtension::CheckDeliveryBufferIfAllowDeliveryAnimation(
    const std::string& customerUniqueId) {
  EndExpiredWindow();
  // With a limit of 10, a count of 9 allows one more flight and a count of 10 doesn't.
  return _deliveryBufferByCustomerUniqueId.Get(customerUniqueId) < DeliveryLimitPerCustomer;
}

void DeliverItemToStageExtension::AddCustomerOrderToDeliveryBuffer(const std::string& customerUniqueId) {
  // The time window may have expired, because some pieces are created after a delay.
  EndExpiredWindow();
  // Must come before the increment, which makes the buffer non-empty.
  if (_deliveryBufferByCustomerUniqueId.empty()) _bufferStart = Engine::Current().Time().UnscaledNow;
  ++_deliveryBufferByCustomerUniqueId[customerUniqueId];
}
