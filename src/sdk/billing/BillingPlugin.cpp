/*
 * Offers purchases in a test shop and reports the results as events. Buying goes from the window,
 * or from the preset answer, to Pay, which either refuses locally or asks the online service to
 * record the payment. A pending payment is first reported as an unknown error and delivered by a
 * timer, which a later inventory query can set up again. Payments carry the account that was
 * logged in when the request was sent, so that a delayed one isn't announced to another account.
 */
#include "sdk/billing/BillingPlugin.h"

#include <spdlog/fmt/fmt.h>

#include "engine/core/Engine.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "framework/core/MapValue.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/threading/TaskQueue.h"
#include "sdk/billing/BillingWindow.h"

namespace {

constexpr int Cancelled = -1005, Failed = 6, Unknown = -1002;
/// The game treats this error as a payment that may still arrive.
constexpr const char* UnknownError = "Null data in IAB result";

/// The price in cents is the last part of the product id.
BillingSkuInfo Describe(const std::string& productId) {
  // For "shop.coins.499" this gives 499 cents, the price $4.99, the description "coins.499" and
  // 4990000 micros.
  const int64_t cents = std::atoll(productId.substr(productId.rfind('.') + 1).c_str());
  // With a single dot the second search finds nothing, and adding 1 to npos gives 0: the whole id
  // becomes the description.
  const size_t kind = productId.rfind('.', productId.rfind('.') - 1) + 1;
  // Two digits, so that 405 cents become 4.05 rather than 4.5.
  const std::string fraction = fmt::format("{:02}", cents % 100);
  const std::string price = LocalizationManager::LocalizeOr(fmt::format("${}.{}", cents / 100, fraction),
                                                            "MONEY", {cents / 100, fraction});
  return {productId, price, productId.substr(kind), cents * 10000, "USD"};
}

BillingPurchase ReadPayment(const AnyValue::Map& payment, const std::string& account) {
  return {TextIn(payment, "productId"), TextIn(payment, "orderId"), TextIn(payment, "receipt"),
          TextIn(payment, "signature"), account};
}

}  // namespace

void BillingPlugin::Init(const std::string& publicKey) {
  Ask("BillingInit", {}, [this](const OnlineAnswer<AnyValue::Map>& answer) {
    // Only a refusal counts as unsupported; without any answer the store is still reported as
    // supported, and later requests report their own failures.
    if (answer.Outcome == OnlineOutcome::Refused) return BillingNotSupported(answer.Error);
    BillingSupported();
  });
}

void BillingPlugin::QueryInventory(const std::vector<std::string>& productIds) {
  const auto read = [this, productIds,
                     account = Store().GetSession().User](const OnlineAnswer<AnyValue::Map>& answer) {
    if (!answer) return QueryInventoryFailed(answer.Error);
    std::vector<BillingSkuInfo> skus;
    for (const std::string& id : productIds) skus.push_back(Describe(id));
    std::vector<BillingPurchase> owned;
    const auto* payments = FindIn<AnyValue::List>(answer.Value, "payments");
    for (const AnyValue& one : payments ? *payments : AnyValue::List()) {
      const auto* payment = one.As<AnyValue::Map>();
      if (!payment) continue;
      if (const auto* milliseconds = FindIn<int64_t>(*payment, "wait")) {
        // Left out of the owned payments and announced later as a purchase. A wait of 2500 gives
        // 2.5 seconds.
        WaitFor(ReadPayment(*payment, account), static_cast<float>(*milliseconds) / 1000);
      } else {
        owned.push_back(ReadPayment(*payment, account));
      }
    }
    QueryInventorySucceeded(owned, skus);
  };
  Ask("BillingInventory", {}, read);
}

void BillingPlugin::WaitFor(const BillingPurchase& late, float seconds) {
  // One entry for each order, so a repeated inventory query replaces the entry instead of adding
  // another.
  _late[late.OrderId] = TaskQueue::AddDelayedAction(
      [this, late] {
        // After a switch to another account, the payment waits in the buyer's inventory.
        if (Store().GetSession().User == late.Account) PurchaseSucceeded(late);
      },
      seconds);
}

void BillingPlugin::PurchaseProduct(const std::string& productId, const std::string& developerPayload) {
  if (AutomaticAnswer != Answer::Ask) return Pay(productId, developerPayload, AutomaticAnswer);
  const auto window = Engine::Current().GetResources().Load<ObjectTemplate>("sdk/test-shop");
  // Without the window the caller still gets its event, as a failed payment.
  if (!window) return Pay(productId, developerPayload, Answer::Fail);
  EngineObject& object = window->InstantiateInPlace();
  object.KeepAcrossScenes();
  BillingSkuInfo product = Describe(productId);
  if (GetTitle) product.Description = GetTitle(productId);
  object.GetComponent<BillingWindow>()->Ask(
      product, [=, this](Answer answer) { Pay(productId, developerPayload, answer); });
}

void BillingPlugin::Pay(const std::string& productId, const std::string& payload, Answer answer) {
  const auto refuse = [this](const std::string& error, int response) {
    // Raised by the task queue rather than here, so that PurchaseFailed doesn't arrive while
    // PurchaseProduct is still running.
    _refusal = TaskQueue::AddDelayedAction([=, this] { PurchaseFailed(error, response); }, 0);
  };
  if (answer == Answer::Cancel) return refuse("User canceled.", Cancelled);
  if (answer == Answer::Fail) return refuse("The card was refused.", Failed);
  // Nothing is paid, so the player mustn't wait for goods.
  if (!Store().IsAvailable()) return refuse("The store can't be reached.", Failed);
  const bool isPending = answer == Answer::Pending;
  Ask("BillingPurchase", {{"productId", productId}, {"isPending", isPending}, {"developerPayload", payload}},
      [this, isPending, account = Store().GetSession().User](const OnlineAnswer<AnyValue::Map>& came) {
        if (came.Outcome == OnlineOutcome::Refused) return PurchaseFailed(came.Error, Failed);
        // Without a response it is unknown whether the product was paid for. If so, it is part of the next
        // inventory.
        if (!came) return PurchaseFailed(UnknownError, Unknown);
        const BillingPurchase purchase = ReadPayment(came.Value, account);
        if (!isPending) return PurchaseSucceeded(purchase);
        // The service has answered with the payment, but the game first hears the unknown error
        // and gets PurchaseSucceeded after the wait, if the buyer is still logged in.
        WaitFor(purchase, SecondsToWait);
        PurchaseFailed(UnknownError, Unknown);
      });
}

void BillingPlugin::ConsumeProduct(const BillingPurchase& purchase) {
  Ask("BillingConsume", {{"orderId", purchase.OrderId}},
      [this, purchase](const OnlineAnswer<AnyValue::Map>& answer) {
        // The request needs only the order id; the captured purchase lets the event carry the
        // whole payment.
        answer ? ConsumeSucceeded(purchase) : ConsumeFailed(answer.Error);
      });
}
