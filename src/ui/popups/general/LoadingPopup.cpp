#include "ui/popups/general/LoadingPopup.h"

#include "presentation/popups/StorePopups.h"

Popup* StorePopups::ShowPaymentProcessingPopup(Action onOpenCompletion) {
  Popup* popup = Make<Popup>("PaymentProcessingPopup");
  if (popup) popup->OnOpenCompletion.ListenForever(std::move(onOpenCompletion));
  return Show(popup);
}
