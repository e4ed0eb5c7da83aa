/*
 * Takes payments from the device's store through saving, consumption and verification. New
 * payments and those found in the inventory both enter PurchaseSucceededHandler, which lets the
 * processor save the receipt before the payment is consumed. ConsumeSucceededHandler then starts
 * the verification, whose result goes back to the processor. Inventory queries provide prices and
 * also resume unfinished payments. InitProvider has to run first, since the handlers use the
 * processor, and payments are compared with its current account because the player can change
 * while an answer is on its way.
 */
#include "liveops/store/AndroidIapProvider.h"

#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/threading/TaskQueue.h"
#include "liveops/store/StoreIapProcessor.h"
#include "liveops/store/StoreManager.h"
#include "services/adapters/LeanplumGameService.h"
#include "services/online/BoughtGoods.h"

namespace {

const Logger logger("AndroidIapProvider");

constexpr int AttemptsAtOnce = 5;
constexpr float SecondsBetweenQueries = 5;
constexpr float SecondsBetweenVerifications = 20;
constexpr float PendingPurchaseQueryDelay = 20;
constexpr int PurchaseCancelled = -1005, PurchaseUnanswered = -1002;

}  // namespace

// Keeps only the address of the processor, which must therefore outlive the use of this provider.
void AndroidIapProvider::InitProvider(IIapProviderListener& processor) {
  _processor = &processor;
  // Drops the subscriptions of an earlier call, so that the plugin's events aren't handled twice.
  _listening.clear();
  _listening.push_back(
      _plugin.PurchaseSucceeded.Listen([this](const auto& purchase) { PurchaseSucceededHandler(purchase); }));
  _listening.push_back(_plugin.PurchaseFailed.Listen(
      [this](const std::string& error, int response) { PurchaseFailedHandler(error, response); }));
  _listening.push_back(_plugin.BillingSupported.Listen([this] { QueryInventory(); }));
  _listening.push_back(_plugin.BillingNotSupported.Listen(
      [this](const std::string& error) { BillingNotSupportedHandler(error); }));
  _listening.push_back(_plugin.QueryInventorySucceeded.Listen(
      [this](const auto& purchases, const auto& skus) { QueryInventoryHandler(purchases, skus); }));
  _listening.push_back(_plugin.QueryInventoryFailed.Listen(
      [this](const std::string& error) { QueryInventoryFailedHandler(error); }));
  _listening.push_back(
      _plugin.ConsumeSucceeded.Listen([this](const auto& purchase) { ConsumeSucceededHandler(purchase); }));
  _listening.push_back(_plugin.ConsumeFailed.Listen([this](const std::string& error) {
    logger.Error("ConsumeFailedHandler error={0}", error);
    _processor->ProviderCallback({.ExternalSku = {}, .OrderId = {}, .Error = "Consume Failed: " + error});
    // A payment that wasn't consumed is still in the inventory. The delayed query passes it to
    // PurchaseSucceededHandler again, which repeats the consumption.
    LookForPaid();
  }));
  // The store formats the prices for the current language.
  _listening.push_back(LocalizationManager::LanguageChangedCallbacks.Listen([this] {
    if (_productsReceived) QueryInventory();
  }));
  // Comes last, so that the listeners are in place when the plugin reports whether billing is
  // supported. That report starts the first inventory query.
  _plugin.Init(KQConstants::StoreConstants::PublicKey);
}

// Inventory

void AndroidIapProvider::QueryInventory() {
  _plugin.QueryInventory(StoreManager::GetDefaultIapProductKeys());
}

void AndroidIapProvider::LookForPaid() {
  // Shares _nextQuery with the retry after a failed query, so the member holds just the latest
  // delayed query.
  _nextQuery = TaskQueue::AddDelayedAction([this] { QueryInventory(); }, PendingPurchaseQueryDelay);
}

void AndroidIapProvider::BillingNotSupportedHandler(const std::string& error) {
  // An error containing this text is logged as a warning and sent to analytics. Other errors are
  // logged as errors and not sent from here.
  if (error.find("response: 3:Billing Unavailable") == std::string::npos) {
    return logger.Error("IAP Unsupported: {0}", error);
  }
  logger.Warn("IAP Unsupported: {0}", error);
  AnalyticsEventService::Send(KQAnalyticsEventOptions::Error,
                              {{BaseAnalytics::Parameters::ErrorCode, "Billing Unavailable"},
                               {BaseAnalytics::Parameters::Data, error}});
}

void AndroidIapProvider::QueryInventoryHandler(const std::vector<BillingPurchase>& purchases,
                                               const std::vector<BillingSkuInfo>& skus) {
  logger.Info("QueryInventoryHandler purchases.count={0}", purchases.size());
  // Starts empty, so a product that is absent from the new answer loses its price and
  // PriceForProduct returns an empty text.
  _skus = {};
  for (const BillingSkuInfo& sku : skus) {
    // Stored under the internal id, because the price and description are looked up by
    // Product::Sku. ReportPurchase has to convert its external id for the same reason.
    _skus.Set(StoreIapProcessor::GetInternalProductId(sku.ProductId), sku);
  }
  _productsReceived = true;
  // Prices are available now.
  Services::Need<StoreManager>().StoreChanged();
  // Completes payments that were left open because the game ended or the payment took a while.
  for (const BillingPurchase& purchase : purchases) PurchaseSucceededHandler(purchase);
  // Covers receipts that were saved but not yet settled, including payments that were consumed and
  // so no longer appear in the inventory.
  VerifyOpenReceipts();
}

void AndroidIapProvider::QueryInventoryFailedHandler(const std::string& error) {
  ++_attempts;
  logger.Warn("ProductListRequestFailed error: {0} --- Request Product Data total attempts={1}",
              error.empty() ? "NONE" : error, _attempts);
  // A count of up to 5 leads to a new query at once, while from 6 on each retry waits 5 seconds. A
  // successful query doesn't reset the count.
  if (_attempts <= AttemptsAtOnce) return QueryInventory();
  _nextQuery = TaskQueue::AddDelayedAction([this] { QueryInventory(); }, SecondsBetweenQueries);
}

std::string AndroidIapProvider::PriceForProduct(const Product& product) const {
  const BillingSkuInfo* sku = _skus.Find(product.Sku);
  return sku ? sku->Price : "";
}

std::string AndroidIapProvider::DescriptionForProduct(const Product& product) const {
  const BillingSkuInfo* sku = _skus.Find(product.Sku);
  return sku ? sku->Description : "";
}

// Purchases

void AndroidIapProvider::PurchaseConsumableProduct(const std::string& externalId) {
  logger.Info("PurchaseConsumableProduct productId={0}", externalId);
  _plugin.PurchaseProduct(externalId, _processor->GetPayload());
}

void AndroidIapProvider::PurchaseSucceededHandler(const BillingPurchase& purchase) {
  logger.Info("PurchaseSucceededHandler productId={0} orderId={1}", purchase.ProductId, purchase.OrderId);
  // The player was switched since the store was asked. The payment waits in the buyer's inventory.
  if (purchase.Account != _processor->GetAccount()) return LookForPaid();
  const IapReceipt receipt{purchase.OrderId, purchase.OriginalJson, purchase.Signature};
  // Saving comes before consuming, because a consumed payment leaves the inventory and couldn't be
  // recovered from there. Until then the same payment can arrive with every query, so
  // ProviderReceived has to cope with an order it already knows.
  if (_processor->ProviderReceived(purchase.ProductId, receipt)) return _plugin.ConsumeProduct(purchase);
  // The payment wasn't saved, so it isn't consumed and the store keeps it. It is verified anyway, so that the
  // player doesn't have to wait.
  Verify(purchase.ProductId, receipt);
}

void AndroidIapProvider::PurchaseFailedHandler(const std::string& error, int response) {
  if (response == PurchaseCancelled) {
    logger.Info("purchase cancelled: error={0} reponse={1}", error, response);
  } else {
    logger.Warn("purchase failed: error={0} reponse={1}", error, response);
  }
  // The plugin reports a failure without a product or an order, so both ids stay empty.
  _processor->ProviderCallback(
      {.ExternalSku = {}, .OrderId = {}, .Error = fmt::format("Purchase Failed: {}({})", error, response)});
  // An earlier payment for this product wasn't consumed. The inventory contains it, unless it is still
  // pending.
  if (error == BillingPlugin::AlreadyOwned) QueryInventory();
  // Without an answer it is unknown whether the player has paid, so the inventory is checked after
  // 20 seconds.
  if (response == PurchaseUnanswered) LookForPaid();
}

void AndroidIapProvider::ConsumeSucceededHandler(const BillingPurchase& purchase) {
  logger.Info("ConsumeSucceededHandler productId={0} orderId={1}", purchase.ProductId, purchase.OrderId);
  // The buyer's document contains the receipt, which is verified when the buyer returns.
  if (purchase.Account != _processor->GetAccount()) return;
  // The processor learns of the consumption before the verification starts, so the verification's
  // result can't reach it first.
  _processor->ProviderConsumed(purchase.ProductId, purchase.OrderId);
  Verify(purchase.ProductId, {purchase.OrderId, purchase.OriginalJson, purchase.Signature});
}

void AndroidIapProvider::ReportPurchase(const std::string& externalSku, const IapReceipt& receipt) const {
  std::optional<LeanplumGameService::Price> price;
  // The purchase is sent without a price if the last inventory answer didn't contain the product.
  if (const BillingSkuInfo* sku = _skus.Find(StoreIapProcessor::GetInternalProductId(externalSku))) {
    price = {sku->PriceInMicros, sku->CurrencyCode};
  }
  Services::Need<LeanplumGameService>().SendGooglePurchase(externalSku, price, receipt.PurchaseJson,
                                                           receipt.Signature);
}

void AndroidIapProvider::Verify(const std::string& externalSku, const IapReceipt& receipt) {
  const std::string account = _processor->GetAccount();
  if (account.empty()) return VerifyLater();
  // Consumption, inventory queries and delayed rounds can all ask for the same order. The
  // insertion fails while a request for it is running, which prevents a second one.
  if (!_verifying.insert(receipt.OrderId).second) return;
  BoughtGoods::VerifyGoogleReceipt(
      receipt.PurchaseJson, receipt.Signature, [=, this](const std::optional<OnlineError>& error) {
        // Removed before the account is compared. Otherwise, after a change of player, the order
        // would stay marked as running and couldn't be verified when the buyer returns.
        _verifying.erase(receipt.OrderId);
        // The result is dropped for another player, even a successful one, with neither a report
        // nor a callback.
        if (account != _processor->GetAccount()) return;
        IapResult result{
            .ExternalSku = externalSku, .OrderId = receipt.OrderId, .IsSuccess = !error, .Error = {}};
        if (error) {
          logger.Warn(
              "ConsumeSucceededHandler VerifyGoogleReceipt failed productId={0} orderId={1} error={2}",
              externalSku, receipt.OrderId, error->Text);
          // Only a decision of the back end counts. Other errors mean that the result is unknown.
          const bool isJudged = error->Text.find("verificationError") != std::string::npos;
          // A text such as "timeout" gets the VerificationPending prefix and leads to another
          // round after 20 seconds. A text with "verificationError" gets "Verification Failed: "
          // and no new round from here.
          result.Error = (isJudged ? "Verification Failed: " : VerificationPending) + error->Text;
          if (!isJudged) VerifyLater();
        }
        // Waits for the back end's confirmation, so rejected and undecided purchases aren't
        // reported.
        if (result.IsSuccess) ReportPurchase(externalSku, receipt);
        _processor->ProviderCallback(result);
      });
}

// Doesn't remember a particular receipt. The round takes those that the processor lists as open
// when the 20 seconds are over.
void AndroidIapProvider::VerifyLater() {
  _nextVerification =
      TaskQueue::AddDelayedAction([this] { VerifyOpenReceipts(); }, SecondsBetweenVerifications);
}

void AndroidIapProvider::VerifyOpenReceipts() {
  for (const auto& [externalSku, receipt] : _processor->GetOpenReceipts()) Verify(externalSku, receipt);
}
