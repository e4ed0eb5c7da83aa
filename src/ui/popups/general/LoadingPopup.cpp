#include "ui/popups/general/LoadingPopup.h"

#include "framework/threading/Actions.h"
#include "presentation/popups/StorePopups.h"

Popup* StorePopups::ShowPaymentProcessingPopup(Action onOpenCompletion) {
  Popup* popup = Make<Popup>("PaymentProcessingPopup");
  // The popup opens again if another one has covered it, but the payment must start only once.
  if (popup) popup->OnOpenCompletion.ListenForever(Actions::RunOnce<>(std::move(onOpenCompletion)));
  return Show(popup);
}
