#include "sdk/billing/BillingPlugin.h"

#include <spdlog/fmt/fmt.h>

#include "engine/core/Engine.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "framework/core/Json.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "sdk/billing/BillingTables.h"
#include "sdk/billing/BillingWindow.h"

namespace {

constexpr int Cancelled = -1005, Failed = 6, Unknown = -1002;
/// The game treats this error as a payment that may still arrive.
constexpr const char* UnknownError = "Null data in IAB result";

/// The price in cents is the last part of the product id.
BillingSkuInfo Describe(const std::string& productId) {
  const int64_t cents = std::atoll(productId.substr(productId.rfind('.') + 1).c_str());
  const size_t kind = productId.rfind('.', productId.rfind('.') - 1) + 1;
  const std::string fraction = fmt::format("{:02}", cents % 100);
  const std::string price = LocalizationManager::LocalizeOr(fmt::format("${}.{}", cents / 100, fraction),
                                                            "MONEY", {cents / 100, fraction});
  return {productId, price, productId.substr(kind), cents * 10000, "USD"};
}

BillingPurchase Read(const OnlineRow& row) {
  return {row.Text("ProductId"), row.Text("OrderId"), row.Text("Json"), row.Text("Signature")};
}

}  // namespace

BillingPlugin::BillingPlugin(OnlineStore& store, std::string buyer)
    : OnlineClient(store, "Billing", {BillingTables[0], BillingTables[1]}), _buyer(std::move(buyer)) {}

void BillingPlugin::Init(const std::string& publicKey) {
  Send(
      "BillingInit", [](OnlineDatabase&) {},
      [this](const OnlineAnswer<std::monostate>& answer) {
        if (answer.Outcome == OnlineOutcome::Refused) return BillingNotSupported(answer.Error);
        BillingSupported();
      });
}

void BillingPlugin::QueryInventory(const std::vector<std::string>& productIds) {
  struct Inventory {
    std::vector<BillingPurchase> Owned;
    std::vector<std::pair<BillingPurchase, float>> Late;
  };
  Send<Inventory>(
      "BillingInventory",
      [buyer = _buyer](OnlineDatabase& data) {
        Inventory found;
        const int64_t now = TimeUtils::Source.load()();
        for (const OnlineRow& row : data.Run(
                 "SELECT * FROM StorePayments WHERE Buyer = ? AND NOT IsConsumed ORDER BY rowid", buyer)) {
          const int64_t wait = row.Number("PaidAt") - now;
          // A longer remaining time means that the clock was ahead when the payment was made.
          if (wait > 0 && wait <= int64_t{SecondsToWait} * 1000) {
            found.Late.emplace_back(Read(row), static_cast<float>(wait) / 1000);
          } else {
            found.Owned.push_back(Read(row));
          }
        }
        return found;
      },
      [this, productIds](const OnlineAnswer<Inventory>& answer) {
        if (!answer) return QueryInventoryFailed(answer.Error);
        std::vector<BillingSkuInfo> skus;
        for (const std::string& id : productIds) skus.push_back(Describe(id));
        for (const auto& [late, seconds] : answer.Value.Late) WaitFor(late, seconds);
        QueryInventorySucceeded(answer.Value.Owned, skus);
      });
}

void BillingPlugin::WaitFor(const BillingPurchase& late, float seconds) {
  _late[late.OrderId] = TaskQueue::AddDelayedAction([this, late] { PurchaseSucceeded(late); }, seconds);
}

void BillingPlugin::PurchaseProduct(const std::string& productId, const std::string& developerPayload) {
  if (AutomaticAnswer != Answer::Ask) return Pay(productId, AutomaticAnswer);
  const auto window = Engine::Current().GetResources().Load<ObjectTemplate>("sdk/test-shop");
  if (!window) return Pay(productId, Answer::Fail);
  EngineObject& object = window->InstantiateInPlace();
  object.KeepAcrossScenes();
  BillingSkuInfo product = Describe(productId);
  if (GetTitle) product.Description = GetTitle(productId);
  object.GetComponent<BillingWindow>()->Ask(product, [=, this](Answer answer) { Pay(productId, answer); });
}

void BillingPlugin::Pay(const std::string& productId, Answer answer) {
  Send<BillingPurchase>(
      "BillingPurchase",
      [productId, answer, buyer = _buyer](OnlineDatabase& data) {
        if (answer == Answer::Cancel || answer == Answer::Fail) return BillingPurchase();
        if (!data.Run("SELECT 1 FROM StorePayments WHERE Buyer = ? AND ProductId = ? AND NOT IsConsumed",
                      buyer, productId)
                 .empty()) {
          throw OnlineRefusal(AlreadyOwned);
        }
        const int64_t now = TimeUtils::Source.load()();
        const int64_t paidAt = answer == Answer::Pending ? now + int64_t{SecondsToWait} * 1000 : 0;
        const std::string order = "TEST." + MakeGuid();
        const std::string json = WriteJson(
            AnyValue(AnyValue::Map{{"orderId", order}, {"productId", productId}, {"purchaseTime", now}}));
        data.Run("INSERT INTO StorePayments VALUES (?, ?, ?, ?, ?, ?, 0)", order, buyer, productId, json,
                 MakeGuid(), paidAt);
        return Read(data.Run("SELECT * FROM StorePayments WHERE OrderId = ?", order)[0]);
      },
      [this, answer](const OnlineAnswer<BillingPurchase>& came) {
        if (came.Outcome == OnlineOutcome::Refused) return PurchaseFailed(came.Error, Failed);
        if (answer == Answer::Cancel) return PurchaseFailed("User canceled.", Cancelled);
        if (answer == Answer::Fail) return PurchaseFailed("The card was refused.", Failed);
        // Without a response it is unknown whether the product was paid for. If so, it is part of the next
        // inventory.
        if (!came) return PurchaseFailed(UnknownError, Unknown);
        if (answer == Answer::Pending) {
          WaitFor(came.Value, SecondsToWait);
          return PurchaseFailed(UnknownError, Unknown);
        }
        PurchaseSucceeded(came.Value);
      });
}

void BillingPlugin::ConsumeProduct(const BillingPurchase& purchase) {
  Send(
      "BillingConsume",
      [order = purchase.OrderId](OnlineDatabase& data) {
        data.Run("UPDATE StorePayments SET IsConsumed = 1 WHERE OrderId = ?", order);
      },
      [this, purchase](const OnlineAnswer<std::monostate>& answer) {
        answer ? ConsumeSucceeded(purchase) : ConsumeFailed(answer.Error);
      });
}
