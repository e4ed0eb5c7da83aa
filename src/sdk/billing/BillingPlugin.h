#pragma once

#include <map>

#include "framework/core/Signal.h"
#include "sdk/online/OnlineClient.h"

/// A payment, as the phone's store tells of it.
struct BillingPurchase {
  std::string ProductId, OrderId;
  /// The store's text about it, and the mark by which the back end knows that it is the store's.
  std::string OriginalJson, Signature;
};

/// What the phone's store knows of a product.
struct BillingSkuInfo {
  std::string ProductId;
  /// As the player reads it: "$4.99".
  std::string Price;
  std::string Description;
  int64_t PriceInMicros = 0;
  std::string CurrencyCode;
};

/// The phone's store, on a device that has none: a test shop in which nothing is charged. Buying opens a
/// window of its own, where the player pays, cancels, or lets the payment wait or fail. Payments lie in the
/// online folder until they are consumed, so they outlive the game. All events come on the main thread, never
/// inside a call.
class BillingPlugin : public OnlineClient {
 public:
  /// How the window is answered without showing it, for tests.
  enum class Answer { Ask, Pay, Cancel, Pending, Fail };
  static inline Answer AutomaticAnswer = Answer::Ask;
  /// Seconds after which a payment that waits is there.
  static constexpr int SecondsToWait = 20;

  /// The error when something is bought again before the payment for the last one was consumed. It may still
  /// be on its way.
  static constexpr const char* AlreadyOwned = "Item already owned.";

  /// The buyer's account with the store: payments of others aren't seen.
  BillingPlugin(OnlineStore& store, std::string buyer);

  /// What a product is called in the shop's window; by itself the shop knows ids only.
  std::function<std::string(const std::string& productId)> GetTitle;

  Signal<const BillingPurchase&> PurchaseSucceeded, ConsumeSucceeded;
  Signal<const std::string&, int> PurchaseFailed;
  Signal<> BillingSupported;
  Signal<const std::vector<BillingPurchase>&, const std::vector<BillingSkuInfo>&> QueryInventorySucceeded;
  Signal<const std::string&> BillingNotSupported, QueryInventoryFailed, ConsumeFailed;

  // Each leads to one of the events.
  void Init(const std::string& publicKey);
  void QueryInventory(const std::vector<std::string>& productIds);
  void PurchaseProduct(const std::string& productId, const std::string& developerPayload);
  void ConsumeProduct(const BillingPurchase& purchase);

 private:
  void Pay(const std::string& productId, Answer answer);
  void WaitFor(const BillingPurchase& late, float seconds);

  std::string _buyer;
  /// Payments that wait, by their orders.
  std::map<std::string, Subscription> _late;
};
