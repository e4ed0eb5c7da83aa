#pragma once

#include "engine/core/Handle.h"
#include "liveops/store/IStoreUIController.h"
#include "presentation/popups/Popup.h"

/// Base of store screens, so that all of them can be closed together.
class BaseStorePopup : public FullScreenPopup {};

/// Shows popups during and after a payment, and prevents another payment until the player has closed the
/// result.
class StoreUIController : public IStoreUIController {
 public:
  void InitiatePurchase(const ProductPtr& product, const std::string& source, Answer answer) override;
  void OpenCoinStore(const std::string& entryPoint) override;

 private:
  bool AllowsPurchases() const { return !_isPaying && !_paymentProcessingPopup && !_feedbackPopup; }
  void InitiateRealMoneyPurchase(const ProductPtr& product, const std::string& source, Answer answer);
  void Pay(const ProductPtr& product, const std::string& source, const Answer& answer);
  void ProcessPurchaseSuccess(const Product& product);
  void OnPurchaseFailure(bool isPending);
  void ClosePaymentProcessing();
  bool ShouldCloseStoreAfterSuccessfulPurchase() const;

  // Null after they have closed.
  Handle<Popup> _paymentProcessingPopup, _feedbackPopup;
  bool _isPaying = false;
  std::string _latestEntryPoint;
};
