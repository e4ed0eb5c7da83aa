#pragma once

#include "engine/core/Handle.h"
#include "liveops/store/IStoreUIController.h"
#include "presentation/popups/Popup.h"

/// Base of the screens that sell, so that all can be closed at once.
class BaseStorePopup : public FullScreenPopup {};

/// Leads the player through a purchase: a popup while the payment runs, one that says how it went, and no
/// second payment until the player has read that.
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

  // Both read as empty once they have gone.
  Handle<Popup> _paymentProcessingPopup, _feedbackPopup;
  bool _isPaying = false;
  std::string _latestEntryPoint;
};
