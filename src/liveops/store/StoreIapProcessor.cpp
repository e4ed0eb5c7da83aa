/*
 * Carries payments with real money from the request to a recorded, saved and consumed order.
 * PurchaseIAP saves a pending transaction and calls the provider, ProviderReceived attaches the
 * receipt, and ProviderCallback settles the result. Orders found at the start, from the back end
 * or the embedded service, enter through ProviderCallback as well. These steps share the player's
 * purchase history, the current transaction and its callback. Their order matters: an order is
 * recorded, then delivered, then saved, and only then consumed, so an interruption leaves it
 * available for another attempt.
 */
#include "liveops/store/StoreIapProcessor.h"

#include <algorithm>

#include "context/Debugging.h"
#include "context/KQAnalyticsOptions.h"
#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/economy/StorePrices.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/Clock.h"
#include "framework/values/Guid.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "sdk/backend/BackEnd.h"
#include "service/EmbeddedService.h"
#include "services/online/BoughtGoods.h"
#include "services/online/GSTypedRequestExt.h"
#include "services/online/GameSparksService.h"

namespace {

const Logger logger("StoreIapProcessor");
using Events = KQAnalyticsEventOptions;
using Debugging = KQConstants::Debugging;

constexpr float SecondsBetweenConsumptions = 20;

/// Returns whether the back end has decided about the receipt. Other errors mean that the result is unknown.
bool IsVerificationResult(const std::string& error) {
  return error.find("verificationError") != std::string::npos;
}

/// Returns whether the back end had already verified the receipt for this account.
bool IsKnownReceipt(const std::string& error) {
  // The closing quote is part of the search, so a code such as 30 isn't taken for 3.
  return error.find(R"("verificationError":"3")") != std::string::npos;
}

std::shared_ptr<IapTransaction> MakeTransaction(std::shared_ptr<const Product> product) {
  auto transaction = std::make_shared<IapTransaction>();
  transaction->Product = std::move(product);
  transaction->TransactionId = MakeGuid();
  transaction->Timestamp = Clock::GetTime();
  return transaction;
}

}  // namespace

StoreIapProcessor::StoreIapProcessor(AccountManager& account, GameSparksService& backEnd,
                                     MakeProvider newProvider)
    : _account(account), _backEnd(backEnd), _newProvider(std::move(newProvider)) {}

std::string StoreIapProcessor::GetExternalProductId(const std::string& sku) {
  return StoreIdPrefix + sku;
}

std::string StoreIapProcessor::GetInternalProductId(std::string externalId) {
  // Removes the prefix wherever it occurs and starts the search again after each removal. An id
  // without the prefix comes back unchanged.
  for (size_t at; (at = externalId.find(StoreIdPrefix)) != std::string::npos;) {
    externalId.erase(at, StoreIdPrefix.size());
  }
  return externalId;
}

PurchaseHistoryData& StoreIapProcessor::History() const {
  return _account.PlayerData->History.Purchase;
}

// Start

void StoreIapProcessor::AsyncInitialize(std::function<void()> callback) {
  if (_hasStarted || Debugging::IsUsingPersistantOption(Debugging::DisableStore)) return SafeInvoke(callback);
  // Each player may have paid for something that waits in their inventory.
  _identityChange = _backEnd.GameSparksIdChangedEvent.Listen([this] { InitForPlayer(); });
  if (!GetAccount().empty()) return Init(std::move(callback));
  // Here the login and the player's document don't match yet, so InitForPlayer waits for them.
  // Without a login, the event above starts it later. In both cases the caller goes on before the
  // store has started.
  if (_backEnd.IsLoggedIn()) InitForPlayer();
  SafeInvoke(callback);
}

void StoreIapProcessor::InitForPlayer() {
  if (!GetAccount().empty()) return Init(nullptr);
  // Runs again through the task queue until the player's document belongs to the account that is
  // logged in.
  _nextInit = TaskQueue::AddDelayedAction([this] { InitForPlayer(); }, 0);
}

// Runs again for each change of player. The virtual goods are loaded before orders are granted,
// because consuming an order needs its short code. _hasStarted is set at the end of the series, so
// PurchaseIAP refuses purchases until the first run is over.
void StoreIapProcessor::Init(std::function<void()> callback) {
  AsyncSeries("Initialize StoreIapProcessor")
      .Add("LoadVirtualGoods", [this](AsyncSeries::Callback done) { LoadVirtualGoods(std::move(done)); })
      .Add("GrantVirtualGoods", [this](AsyncSeries::Callback done) { GrantVirtualGoods(std::move(done)); })
      .Add("GrantEarlierOrders", [this] { GrantEarlierOrders(); })
      .Add("InitProvider", [this] { InitProvider(); })
      .Run([this, callback = std::move(callback)] {
        _hasStarted = true;
        SafeInvoke(callback);
      });
}

void StoreIapProcessor::LoadVirtualGoods(std::function<void()> done) {
  BoughtGoods::ListVirtualGoods([this, done = std::move(done)](OrderedMap<std::string, std::string> goods) {
    // An empty answer keeps the goods of an earlier load. The series goes on either way, and
    // ConsumeVirtualGood loads the goods again if there are none.
    if (!goods.empty()) _virtualGoodsMetaData = std::move(goods);
    SafeInvoke(done);
  });
}

void StoreIapProcessor::GrantVirtualGoods(std::function<void()> done) {
  const auto grant = [this, done, account = GetAccount()](const BackEndResponse& response) {
    // The account is captured when the request is made. If the player has changed by the time of
    // the answer, these orders belong to somebody else and must not be granted here.
    if (account != GetAccount()) return done();
    const AnyValue* listed = response.Find("orders");
    const auto* orders = listed ? listed->As<AnyValue::List>() : nullptr;
    for (const AnyValue& order : orders ? *orders : AnyValue::List()) {
      const auto* said = order.As<AnyValue::Map>();
      if (!said) continue;
      const std::string product = TextIn(*said, "googlePlayProductId"), id = TextIn(*said, "orderId");
      logger.Info("granting virtual good productId={0} orderId={1}", product, id);
      ProviderCallback({.ExternalSku = product, .OrderId = id, .IsSuccess = true, .Error = {}});
    }
    done();
  };
  // The same handler takes success and failure, so that the series continues in both cases.
  GSTypedRequestExt::SafeSend(BackEndRequest("ListBoughtGoodsRequest"), grant, grant);
}

void StoreIapProcessor::GrantEarlierOrders() {
  const OnlineStore& store = Services::Need<BackEnd>().Store();
  if (!store.IsOnServer()) return;
  try {
    const std::string player = _account.PlayerData->QuillbayId.value_or("");
    const auto orders = EmbeddedService::FindUndeliveredOrders(store.Folder(), player);
    for (const auto& [id, product] : orders) {
      logger.Info("granting earlier order productId={0} orderId={1}", product, id);
      ProviderCallback({.ExternalSku = product, .OrderId = id, .IsSuccess = true, .Error = {}});
    }
    // The earlier game is the only source of these orders here, so it is deleted only once each
    // order is in the history and saving works. An empty list counts as delivered.
    const bool isAllDelivered =
        std::ranges::all_of(orders, [this](const auto& order) { return History().IsCompleted(order.first); });
    if (isAllDelivered && !_account.IsSavingFailing())
      EmbeddedService::DeleteEarlierGame(store.Folder(), player);
  } catch (const std::exception& failure) {
    logger.Warn("earlier orders can't be read: {0}", failure.what());
  }
}

void StoreIapProcessor::InitProvider() {
  // Created once per run, because pending responses refer to it.
  if (!_provider) _provider = _newProvider();
  _provider->InitProvider(*this);
}

bool StoreIapProcessor::IsConnectedToIAPProvider() const {
  return _hasStarted && _provider && _provider->ProductsHaveBeenReceived() && _backEnd.Available() &&
         !GetAccount().empty();
}

// Purchases

void StoreIapProcessor::PurchaseIAP(const ProductPtr& product, Finished finished) {
  logger.Info("PurchaseIAP sku={0}", product->Sku);
  if (!IsConnectedToIAPProvider()) {
    logger.Warn(NotAvailableError);
    // A refused purchase gets a blank transaction with only the error, and nothing enters the
    // history.
    IapTransaction none;
    none.Error = NotAvailableError;
    return SafeInvoke(finished, none);
  }
  if (_finishedCallback) logger.Warn("PurchaseIAP potentially interrupted previous purchase");
  _finishedCallback = std::move(finished);
  _currentTransaction = MakeTransaction(product);
  History().AddPendingTransaction(_currentTransaction);
  // Saved immediately, because a payment may be completed after the game has ended. The transaction then
  // identifies the product.
  _account.SaveNow();
  _provider->PurchaseConsumableProduct(GetExternalProductId(product->Sku));
}

// Goes from the surest match to the weakest: the order id, then the current purchase if no product
// is named, then a transaction without a receipt for the same product, the current one before a
// recent one. On null, callers can make one from the catalogue.
StoreIapProcessor::TransactionPtr StoreIapProcessor::GetLatestTransaction(const std::string& externalSku,
                                                                          const std::string& orderId) const {
  if (!orderId.empty()) {
    if (auto paid = History().GetTransactionOfOrder(orderId)) return paid;
  }
  if (externalSku.empty()) return _currentTransaction;
  const std::string sku = GetInternalProductId(externalSku);
  const bool isCurrent =
      _currentTransaction && !_currentTransaction->Receipt && _currentTransaction->Product->Sku == sku;
  if (isCurrent) return _currentTransaction;
  // A transaction with a receipt belongs to another order.
  const auto recent = History().GetRecentTransaction(sku);
  return recent && !recent->Receipt ? recent : nullptr;
}

StoreIapProcessor::TransactionPtr StoreIapProcessor::MakeTransactionFromCatalogue(
    const std::string& externalSku) {
  const auto product = Services::Need<StoreManager>().GetProduct(GetInternalProductId(externalSku));
  // Null if the catalogue doesn't have the product. ProviderReceived then returns false, so the
  // store doesn't complete the payment.
  return product ? MakeTransaction(product) : nullptr;
}

// Replaces a begun transaction with a paid copy whose id comes from the order: order "A1" becomes
// "order A1". Later results for that order can then be found by the order's id, even if the same
// product is bought again.
StoreIapProcessor::TransactionPtr StoreIapProcessor::MakePaid(const IapTransaction& begun,
                                                              const IapReceipt& receipt) {
  const auto paid = std::make_shared<IapTransaction>(begun);
  paid->TransactionId = "order " + receipt.OrderId;
  paid->Receipt = receipt;
  // The current purchase moves to the copy, so that InvokeFinishedCallback still recognizes it by
  // its new id. begun is read again below, so the caller must hold its own reference to it.
  if (_currentTransaction && _currentTransaction->TransactionId == begun.TransactionId)
    _currentTransaction = paid;
  History().CloseTransaction(begun.TransactionId);
  History().AddPendingTransaction(paid);
  Paid(*paid->Product);
  return paid;
}

bool StoreIapProcessor::ProviderReceived(const std::string& externalSku, const IapReceipt& receipt) {
  // The product was already delivered, so the store may complete the order without another
  // transaction.
  if (History().IsCompleted(receipt.OrderId)) return true;
  TransactionPtr transaction = GetLatestTransaction(externalSku, receipt.OrderId);
  if (!transaction) transaction = MakeTransactionFromCatalogue(externalSku);
  if (transaction && !transaction->Receipt) transaction = MakePaid(*transaction, receipt);
  SendEvent(transaction, Events::PurchasedProviderReceived);
  _account.SaveNow();
  // The receipt must be saved before the store completes the payment; otherwise the end of the
  // game could lose it.
  return transaction && !_account.IsSavingFailing();
}

void StoreIapProcessor::ProviderConsumed(const std::string& externalSku, const std::string& orderId) {
  SendEvent(GetLatestTransaction(externalSku, orderId), Events::PurchasedProviderCompleted);
}

void StoreIapProcessor::ProviderCallback(const IapResult& result) {
  logger.Info("ProviderCallback productId={0} success={1}", result.ExternalSku, result.IsSuccess);
  const bool isKnown = IsKnownReceipt(result.Error);
  // A receipt that was verified before counts as paid although the result is a failure. With code
  // 3, IsPaid becomes true while IsVerified stays false.
  const bool isPaid = result.IsSuccess || isKnown;
  // A recorded order isn't delivered again and no callback runs. Only the consumption is repeated,
  // in case it didn't succeed earlier.
  if (isPaid && History().IsCompleted(result.OrderId)) {
    return ConsumeOnceSaved(result.ExternalSku, result.OrderId);
  }
  TransactionPtr transaction = GetLatestTransaction(result.ExternalSku, result.OrderId);
  // Only a paid order gets a new transaction from the catalogue. A failure that matches nothing is
  // reported with a blank one.
  if (!transaction && isPaid) transaction = MakeTransactionFromCatalogue(result.ExternalSku);
  const bool isMissing = !transaction;
  if (isMissing) {
    transaction = std::make_shared<IapTransaction>();
  } else if (isPaid && !transaction->Receipt) {
    // Orders from the lists at the start come without a receipt, so one with only the order id is
    // attached.
    transaction = MakePaid(*transaction, {result.OrderId, {}, {}});
  }
  transaction->Error = result.Error;
  if (isMissing && result.Error.empty())
    transaction->Error = "Missing Transaction for Sku: " + result.ExternalSku;
  transaction->IsPaid = isPaid && !isMissing;
  transaction->IsVerified = result.IsSuccess && !isMissing;
  transaction->IsSandbox = result.IsSandbox;

  // Recorded first, so that a save never contains the product without this record.
  const bool isCancelled = !transaction->Receipt && result.Error.find("canceled") != std::string::npos;
  const bool isOver = transaction->WasSuccessful() || isCancelled;
  if (isOver) History().RecordCompletedTransaction(transaction);
  // A refusal by the back end is final, so the transaction is closed. After any other error it
  // stays open, and GetOpenReceipts can offer its receipt for another verification.
  if (!isPaid && IsVerificationResult(result.Error)) History().CloseTransaction(transaction->TransactionId);
  InvokeFinishedCallback(*transaction);
  // Comes after the callback, so that the save contains both the record and what the callback
  // delivered.
  if (transaction->WasSuccessful()) ConsumeOnceSaved(result.ExternalSku, result.OrderId);
}

void StoreIapProcessor::ConsumeOnceSaved(const std::string& externalSku, const std::string& orderId) {
  _account.SaveNow();
  // If saving fails, the order stays unconsumed, so that it can be granted again at a later start.
  if (!_account.IsSavingFailing()) ConsumeVirtualGood(externalSku, orderId);
}

std::string StoreIapProcessor::GetAccount() const {
  const std::string user = _backEnd.IsLoggedIn() ? _backEnd.UserId() : "";
  // Logged in as "b" with the document of "a", this returns an empty text, which blocks purchases
  // and makes InitForPlayer wait.
  return _account.PlayerData->gameSparksId == user ? user : "";
}

std::string StoreIapProcessor::GetPayload() const {
  const PlayerData& player = *_account.PlayerData;
  // Reads the first entry of RunShares, so there must be at least one.
  return WriteJson(AnyValue(AnyValue::Map{{"player", player.QuillbayId.value_or("")},
                                          {"firstRun", (*player.RunShares.begin()).first}}));
}

std::vector<std::pair<std::string, IapReceipt>> StoreIapProcessor::GetOpenReceipts() const {
  std::vector<std::pair<std::string, IapReceipt>> open;
  for (const auto& transaction : History().PendingTransactions) {
    // Without a receipt there is nothing to verify, and without a product there is no external id
    // to report.
    if (!transaction || !transaction->Receipt || !transaction->Product) continue;
    open.emplace_back(GetExternalProductId(transaction->Product->Sku), *transaction->Receipt);
  }
  return open;
}

void StoreIapProcessor::InvokeFinishedCallback(const IapTransaction& transaction) {
  // Compares ids instead of pointers, because MakePaid replaces the object. Orders granted at the
  // start and late payments usually match no current purchase and go to the out-of-band processor.
  if (!_currentTransaction || transaction.TransactionId != _currentTransaction->TransactionId)
    return SafeInvoke(_outOfBandProcessor, transaction);
  // Both fields are cleared before the call, so that a callback that starts the next purchase
  // doesn't have its new state wiped.
  _currentTransaction = nullptr;
  SafeInvoke(std::exchange(_finishedCallback, nullptr), transaction);
}

void StoreIapProcessor::ConsumeVirtualGood(const std::string& externalSku, const std::string& orderId) {
  // Try again: a purchase that is never marked as consumed would be delivered twice.
  const auto tryLater = [=, this] {
    // Each order has its own entry, so several can wait at once. The ids are captured by copy,
    // because the caller's strings may be gone when the action runs 20 seconds later.
    _nextConsumption[orderId] = TaskQueue::AddDelayedAction(
        [=, this] { ConsumeVirtualGood(externalSku, orderId); }, SecondsBetweenConsumptions);
  };
  // The back end was unavailable when the store started.
  if (_virtualGoodsMetaData.empty()) return LoadVirtualGoods(tryLater);
  const std::string shortCode = _virtualGoodsMetaData.Get(externalSku);
  // Not tried again, unlike a failed request: goods that have been loaded aren't loaded again
  // here, so the result would be the same.
  if (shortCode.empty()) return logger.Error("short code not found for product id {0}", externalSku);
  BoughtGoods::ConsumeVirtualGood(shortCode, 1, orderId, nullptr, [=](const std::string& error) {
    logger.Warn("error consuming virtual good. shortCode={0} err={1}", shortCode, error);
    tryLater();
  });
}

void StoreIapProcessor::SendEvent(const TransactionPtr& transaction, const char* event) const {
  // Without a transaction the event is still passed on, with a null product.
  SafeInvoke(_analyticsProcessor, transaction ? transaction->Product : nullptr, event);
}
