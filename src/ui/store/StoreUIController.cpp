/*
 * Runs purchases for the store screens and reports the outcome through the caller's answer.
 * InitiatePurchase sends real-currency products through InitiateRealMoneyPurchase and Pay, and
 * buys the others with coins, opening the coin store if there are too few. A real-money purchase
 * goes from the processing popup to the payment and then to a result popup, and AllowsPurchases
 * refuses another one during these stages. The last entry point decides whether the store closes
 * after a purchase.
 */
#include "ui/store/StoreUIController.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "liveops/store/StoreManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/StorePopups.h"
#include "ui/player/BalanceView.h"
#include "ui/popups/general/SimpleInfoPopup.h"
#include "ui/store/CoinStorePopup.h"
#include "ui/store/PaymentSuccessPopup.h"

namespace {

const Logger logger("StoreUIController");
using EntryPoints = OpenCoinStoreEntryPointOptions;

/// Gives the player time to read before the device's own payment window opens.
constexpr float SecondsBeforePayment = 1;

}  // namespace

void StoreUIController::OpenCoinStore(const std::string& entryPoint) {
  AnalyticsEventService::Send(KQAnalyticsEventOptions::PurchaseCoinsOpenStore,
                              {{BaseAnalytics::Parameters::EntryPoint, entryPoint}});
  // Must be stored before the store opens, because ShouldCloseStoreAfterSuccessfulPurchase reads
  // it here and again after the payment.
  _latestEntryPoint = entryPoint;
  // The store closes itself after a purchase if the player came because of missing coins.
  StorePopups::OpenCoinStorePopup(/*lacksCoins=*/ShouldCloseStoreAfterSuccessfulPurchase());
}

void StoreUIController::InitiatePurchase(const ProductPtr& product, const std::string& source,
                                         Answer answer) {
  if (!product) return SafeInvoke(answer, PurchaseOutcome::Failed);
  if (product->CostType == CostType::RealCurrency) {
    return InitiateRealMoneyPurchase(product, source, std::move(answer));
  }
  StoreManager& store = Services::Need<StoreManager>();
  if (!store.CanPlayerPayCoinsForProduct(*product)) {
    // This entry point makes the store close once coins have been bought. The product itself isn't
    // bought then: the caller gets TooFewCoins and has to ask again.
    OpenCoinStore(EntryPoints::NotEnoughCoinsToSpend);
    return SafeInvoke(answer, PurchaseOutcome::TooFewCoins);
  }
  store.PurchaseItem(
      product, source, [answer](const auto&) { SafeInvoke(answer, PurchaseOutcome::Bought); },
      [answer](const auto&) { SafeInvoke(answer, PurchaseOutcome::Failed); });
}

void StoreUIController::InitiateRealMoneyPurchase(const ProductPtr& product, const std::string& source,
                                                  Answer answer) {
  if (!AllowsPurchases()) return SafeInvoke(answer, PurchaseOutcome::Busy);
  if (!Services::Need<StoreManager>().IsConnectedToIAPProvider()) {
    StorePopups::OpenSimplePopup("DisconnectPopup");
    return SafeInvoke(answer, PurchaseOutcome::NotConnected);
  }
  // Keeps the balance views on the old amount during the payment. Comes after the early returns,
  // because those have no step that turns refreshing on again.
  BalanceViewUpdater::StopRefresh(true);
  _paymentProcessingPopup = StorePopups::ShowPaymentProcessingPopup([=, this] {
    // Uses the popup layer's delay, because the popup's own delay is cancelled when another popup covers it.
    KQPopupAccessor::Instance()->Delay([=, this] { Pay(product, source, answer); }, SecondsBeforePayment);
  });
  // Without a popup there is nothing to run the callback, so the payment starts at once, without
  // the delay.
  if (!_paymentProcessingPopup) Pay(product, source, answer);
}

void StoreUIController::Pay(const ProductPtr& product, const std::string& source, const Answer& answer) {
  // Blocks other real-money purchases even if no processing popup is open. Set before
  // PurchaseItem, whose callbacks reset it.
  _isPaying = true;
  StoreManager& store = Services::Need<StoreManager>();
  store.SendIAPPurchaseClickAnalytics(*product, source);
  logger.Info("Initiate Purchase: {} UniqueId: {}", product->GetDisplayIdentifier(), product->UniqueId);
  // The callbacks hold their own copies of product, source and answer, since the parameters are
  // references that may be gone when the store replies.
  store.PurchaseItem(
      product, source,
      [=, this](const ProductPtr& bought) {
        _isPaying = false;
        // The caller hears of a success before the result popup opens, but of a failure only after
        // it.
        SafeInvoke(answer, PurchaseOutcome::Bought);
        ProcessPurchaseSuccess(*bought);
      },
      [=, this](const std::string& error) {
        _isPaying = false;
        // A pending payment arrives through the error callback, but gets its own outcome and text.
        const bool isPending = StoreManager::IsPending(error);
        OnPurchaseFailure(isPending);
        SafeInvoke(answer, isPending ? PurchaseOutcome::Pending : PurchaseOutcome::Failed);
      });
}

void StoreUIController::ProcessPurchaseSuccess(const Product& product) {
  if (ShouldCloseStoreAfterSuccessfulPurchase()) KQPopupAccessor::CloseAllPopupsOfType<BaseStorePopup>();
  // Opened before the processing popup closes, so that one of the two handles keeps
  // AllowsPurchases false in between.
  _feedbackPopup = StorePopups::ShowPaymentSuccessPopup(product.Rewards);
  ClosePaymentProcessing();
}

void StoreUIController::OnPurchaseFailure(bool isPending) {
  // There are no new coins to reveal, so the views may refresh at once. After a success, the
  // popup's ShowNewCoins updates them.
  BalanceViewUpdater::StopRefresh(false);
  _feedbackPopup =
      isPending ? StorePopups::ShowPaymentFailedPopup("PAYMENT_PENDING_TITLE", "PAYMENT_PENDING_DESCRIPTION")
                : StorePopups::ShowPaymentFailedPopup("PAYMENT_FAILED_TITLE", "PAYMENT_FAILED_DESCRIPTION");
  ClosePaymentProcessing();
}

void StoreUIController::ClosePaymentProcessing() {
  if (_paymentProcessingPopup) _paymentProcessingPopup->Close();
  _paymentProcessingPopup = nullptr;
}

bool StoreUIController::ShouldCloseStoreAfterSuccessfulPurchase() const {
  return _latestEntryPoint == EntryPoints::NotEnoughCoinsToSpend ||
         _latestEntryPoint == EntryPoints::OutOfMovesPlayOn;
}
