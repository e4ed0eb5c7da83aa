/*
 * Lists the fields of the customer packages and fills a delivery package from a cleared element.
 */
#include "level/match3/stages/CustomerUpdatePackage.h"

#include "level/match3/board/ElementClear.h"

void CustomerUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Customer", Customer);
}

// `Customer` stays null and `QueueNumber` stays 1 until the caller sets them. Either element
// profile stays null if the clear has no such element, and a removal doesn't suppress the
// replacement.
ItemDeliveryUpdatePackage::ItemDeliveryUpdatePackage(const ElementClear& clear)
    : ActivePosition(clear.Pos), IsALayerChange(true), ShouldRemoveFromBoard(clear.IsARemoval) {
  if (clear.PreviousCellElement) DeliveredElement = clear.PreviousCellElement->ExportProfile();
  if (clear.AfterClearElement) ReplacementElement = clear.AfterClearElement->ExportProfile();
}

void ItemDeliveryUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("ActivePosition", ActivePosition);
  fields("Customer", Customer);
  fields("DeliveredElement", DeliveredElement);
  fields("ReplacementElement", ReplacementElement);
  fields("IsALayerChange", IsALayerChange);
  fields("QueueNumber", QueueNumber);
  fields("ShouldRemoveFromBoard", ShouldRemoveFromBoard);
}
