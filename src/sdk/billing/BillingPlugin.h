#pragma once

#include <map>

#include "framework/core/Signal.h"
#include "sdk/online/OnlineClient.h"
#include "service/requests/StoreRequests.h"

/// A payment, as reported by the device's store.
struct BillingPurchase {
  std::string ProductId, OrderId;
  /// The receipt, and the signature with which the back end verifies it.
  std::string OriginalJson, Signature;
  /// The account that has paid.
  std::string Account;
};

/// A product, as described by the device's store.
struct BillingSkuInfo {
  std::string ProductId;
  /// For the player: "$4.99".
  std::string Price;
  std::string Description;
  int64_t PriceInMicros = 0;
  std::string CurrencyCode;
};

/// Stand-in for the device's store: a test shop without real payments. Buying opens a window in which the
/// player can pay, cancel, or simulate a pending or failed payment. The online service stores the account's
/// payments (`StoreRequests`), so unconsumed ones survive a restart. Events are sent on the main thread,
/// never during a call.
class BillingPlugin : public OnlineClient {
 public:
  /// Answers the window without showing it, for tests and the automatic player.
  enum class Answer { Ask, Pay, Cancel, Pending, Fail };
  static inline Answer AutomaticAnswer = Answer::Ask;
  static constexpr int SecondsToWait = StoreRequests::SecondsToWait;
  static constexpr const char* AlreadyOwned = StoreRequests::AlreadyOwned;

  using OnlineClient::OnlineClient;

  /// Returns a product's name for the store window, since the store only knows ids.
  std::function<std::string(const std::string& productId)> GetTitle;

  Signal<const BillingPurchase&> PurchaseSucceeded, ConsumeSucceeded;
  Signal<const std::string&, int> PurchaseFailed;
  Signal<> BillingSupported;
  Signal<const std::vector<BillingPurchase>&, const std::vector<BillingSkuInfo>&> QueryInventorySucceeded;
  Signal<const std::string&> BillingNotSupported, QueryInventoryFailed, ConsumeFailed;

  // Each function reports its result with one of the events.
  void Init(const std::string& publicKey);
  void QueryInventory(const std::vector<std::string>& productIds);
  /// developerPayload: names the player, see `StoreRequests`.
  void PurchaseProduct(const std::string& productId, const std::string& developerPayload);
  void ConsumeProduct(const BillingPurchase& purchase);

 private:
  void Pay(const std::string& productId, const std::string& payload, Answer answer);
  void WaitFor(const BillingPurchase& late, float seconds);

  /// Pending payments, by order id.
  std::map<std::string, Subscription> _late;
  Subscription _refusal;
};
