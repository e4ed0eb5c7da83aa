#include "service/requests/StoreRequests.h"

#include <spdlog/fmt/fmt.h>

#include <algorithm>

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/economy/StorePrices.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "service/Secrets.h"
#include "service/requests/AccountRequests.h"

namespace {

using DataMap = AnyValue::Map;

/// Maximum number of payments or goods in a response, more than any player has. The others follow once these
/// are consumed.
constexpr int MaxListed = 100;

/// CompletedAt: for pending payments, 0 for others.
const std::vector<std::string> StoreTables = {R"(
  CREATE TABLE ShopPayments (
    Account TEXT NOT NULL, OrderId TEXT PRIMARY KEY, ProductId TEXT NOT NULL, Receipt TEXT NOT NULL,
    Time BIGINT NOT NULL, CompletedAt BIGINT NOT NULL, IsConsumed INTEGER NOT NULL DEFAULT 0);
  CREATE TABLE ShopGoods (
    Account TEXT NOT NULL, OrderId TEXT PRIMARY KEY, ProductId TEXT NOT NULL,
    IsConsumed INTEGER NOT NULL DEFAULT 0);
  CREATE INDEX OpenPayments ON ShopPayments (Account, IsConsumed);
  CREATE INDEX OpenGoods ON ShopGoods (Account, IsConsumed);
)"};

const std::vector<std::string>& ListProducts() {
  static const std::vector<std::string> products = [] {
    std::vector<std::string> made;
    for (const auto& [kind, prices] : StorePrices) {
      for (const int cents : prices) made.push_back(StoreIdPrefix + kind + std::to_string(cents));
    }
    return made;
  }();
  return products;
}

// The test shop

/// Tells the receipts of different services apart.
std::string ServiceId(OnlineDatabase& data) {
  return Secrets::Sign(AccountRequests::GetKey(data), "shop").substr(0, 16);
}

/// Receipts remain valid if a restored database lacks the payment.
std::string SignReceipt(OnlineDatabase& data, const std::string& receipt) {
  return Secrets::Sign(AccountRequests::GetKey(data), "receipt " + receipt);
}

DataMap DescribePayment(OnlineDatabase& data, const OnlineRow& payment) {
  const std::string receipt = payment.Text("Receipt");
  return {{"productId", payment.Text("ProductId")},
          {"orderId", payment.Text("OrderId")},
          {"receipt", receipt},
          {"signature", SignReceipt(data, receipt)}};
}

/// Returns the payments that weren't consumed, oldest first. "wait": milliseconds until a pending payment is
/// completed.
DataMap ListPayments(OnlineDatabase& data, const std::string& user, const DataMap&) {
  AnyValue::List payments;
  const int64_t now = TimeUtils::Source.load()();
  for (const OnlineRow& row : data.Run(
           "SELECT * FROM ShopPayments WHERE Account = ? AND IsConsumed = 0 ORDER BY Time, OrderId LIMIT ?",
           user, MaxListed)) {
    DataMap payment = DescribePayment(data, row);
    const int64_t wait = row.Number("CompletedAt") - now;
    // A longer remaining time means that the clock was ahead when the payment was made.
    if (wait > 0 && wait <= int64_t{StoreRequests::SecondsToWait} * 1000) payment.Set("wait", wait);
    payments.push_back(std::move(payment));
  }
  return {{"payments", std::move(payments)}};
}

/// payload: the document's `QuillbayId` as "player", and the oldest of its `RunShares` as "firstRun".
void NamePlayer(OnlineDatabase& data, const std::string& user, const std::string& payload) {
  if (payload.empty()) return;
  const AnyValue read = ParseJson(payload);
  if (const auto* named = read.As<DataMap>())
    AccountRequests::NamePlayer(data, user, TextIn(*named, "player"), TextIn(*named, "firstRun"));
}

DataMap Pay(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const std::string product = TextIn(said, "productId");
  if (std::ranges::find(ListProducts(), product) == ListProducts().end()) {
    throw OnlineRefusal("there is no such product");
  }
  if (!data.Run("SELECT 1 FROM ShopPayments WHERE Account = ? AND ProductId = ? AND IsConsumed = 0", user,
                product)
           .empty()) {
    throw OnlineRefusal(StoreRequests::AlreadyOwned);
  }
  // Counts for the address instead of the account: a player can have many accounts, and a new one gets all
  // their payments at once, while other players wait.
  data.CountTry("payments of " + data.CallerAddress(), 1'000, std::chrono::hours(24));
  NamePlayer(data, user, TextIn(said, "developerPayload"));
  const auto* isPending = FindIn<bool>(said, "isPending");
  const int64_t now = TimeUtils::Source.load()();
  const int64_t completedAt =
      isPending && *isPending ? now + int64_t{StoreRequests::SecondsToWait} * 1000 : 0;
  const std::string order = "TEST." + MakeGuid();
  const std::string receipt = WriteJson(AnyValue(DataMap{{"orderId", order},
                                                         {"productId", product},
                                                         {"purchaseTime", now},
                                                         {"account", user},
                                                         {"service", ServiceId(data)}}));
  data.Run("INSERT INTO ShopPayments VALUES (?, ?, ?, ?, ?, ?, 0)", user, order, product, receipt, now,
           completedAt);
  return DescribePayment(
      data, data.Run("SELECT * FROM ShopPayments WHERE Account = ? AND OrderId = ?", user, order)[0]);
}

DataMap ConsumePayment(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  data.Run("UPDATE ShopPayments SET IsConsumed = 1 WHERE Account = ? AND OrderId = ?", user,
           TextIn(said, "orderId"));
  return {};
}

// Goods

[[noreturn]] void RefuseReceipt(const char* why) {
  throw OnlineRefusal(std::string(R"({"verificationError":")") + why + "\"}");
}

DataMap CheckReceipt(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const std::string receipt = TextIn(said, "signedData");
  const AnyValue read = ParseJson(receipt);
  const DataMap payment = read.As<DataMap>() ? *read.As<DataMap>() : DataMap();
  // The player paid before joining this server. Without a verdict, the game keeps the payment.
  if (TextIn(payment, "service") != ServiceId(data)) throw OnlineRefusal("a receipt of another service");
  if (!Secrets::IsSame(TextIn(said, "signature"), SignReceipt(data, receipt))) RefuseReceipt("1");
  const std::string buyer = TextIn(payment, "account");
  // A player whose account is missing in a restored database continues in a new one.
  const bool isOthers = buyer != user && !AccountRequests::HaveSamePlayer(data, buyer, user);
  if (isOthers && !data.Run("SELECT 1 FROM Accounts WHERE Id = ?", buyer).empty()) {
    // After a change of the server's address, the game asks before it has sent its player.
    if (!data.Run("SELECT 1 FROM Accounts WHERE Id = ? AND Player IS NULL", user).empty())
      throw OnlineRefusal("the account has no player yet");
    RefuseReceipt("4");
  }
  data.Run("INSERT INTO ShopGoods VALUES (?, ?, ?, 0) ON CONFLICT DO NOTHING", user,
           TextIn(payment, "orderId"), TextIn(payment, "productId"));
  if (data.ChangedRows() == 0) RefuseReceipt("3");  // already used
  return {};
}

DataMap ListBought(OnlineDatabase& data, const std::string& user, const DataMap&) {
  AnyValue::List orders;
  for (const OnlineRow& row :
       data.Run("SELECT * FROM ShopGoods WHERE Account = ? AND IsConsumed = 0 LIMIT ?", user, MaxListed)) {
    orders.push_back(
        DataMap{{"orderId", row.Text("OrderId")}, {"googlePlayProductId", row.Text("ProductId")}});
  }
  return {{"orders", std::move(orders)}};
}

DataMap ConsumeGood(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  data.Run("UPDATE ShopGoods SET IsConsumed = 1 WHERE Account = ? AND OrderId = ?", user,
           TextIn(said, "orderId"));
  return {};
}

DataMap ListGoods(OnlineDatabase&, const std::string&, const DataMap&) {
  AnyValue::List goods;
  for (const std::string& id : ListProducts()) {
    std::string shortCode = id;
    std::ranges::replace(shortCode, '.', '_');
    goods.push_back(DataMap{{"googlePlayProductId", id}, {"shortCode", shortCode}});
  }
  return {{"virtualGoods", std::move(goods)}};
}

}  // namespace

void StoreRequests::MovePayments(OnlineDatabase& data, const std::string& from, const std::string& to) {
  data.Run("UPDATE ShopPayments SET Account = ? WHERE Account = ?", to, from);
  data.Run("UPDATE ShopGoods SET Account = ? WHERE Account = ?", to, from);
}

void StoreRequests::Add(OnlineRequests& requests) {
  requests.AddTables("Shop", StoreTables);
  requests.OnAnybody("BillingInit",
                     [](OnlineDatabase&, const std::string&, const DataMap&) { return DataMap(); });
  requests.On("BillingInventory", ListPayments);
  requests.On("BillingPurchase", Pay);
  requests.On("BillingConsume", ConsumePayment);
  requests.On("GooglePlayBuyGoodsRequest", CheckReceipt);
  requests.On("ListBoughtGoodsRequest", ListBought);
  requests.On("ConsumeVirtualGoodRequest", ConsumeGood);
  requests.On("ListVirtualGoodsRequest", ListGoods);
}
