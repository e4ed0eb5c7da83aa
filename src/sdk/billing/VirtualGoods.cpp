/*
 * Adds four requests to the back end: one redeems a receipt, one lists undelivered goods, one
 * marks goods as delivered, and one lists what is on sale. A receipt must match a row of
 * `StorePayments`; redeeming it adds a row to `BoughtGoods`. That row is listed for its account
 * until `Consume` flags it.
 */
#include "sdk/billing/VirtualGoods.h"

#include <algorithm>

#include "framework/core/MapValue.h"
#include "sdk/backend/BackEnd.h"
#include "sdk/billing/BillingTables.h"

namespace {

using DataMap = AnyValue::Map;

[[noreturn]] void RefuseReceipt(const char* why) {
  // The JSON is put together without escaping, so `why` must not contain quotes or backslashes.
  throw OnlineRefusal(std::string(R"({"verificationError":")") + why + "\"}");
}

std::string ShortCodeOf(std::string productId) {
  // For example, "shop.coins.small" becomes "shop_coins_small".
  std::ranges::replace(productId, '.', '_');
  return productId;
}

DataMap CheckReceipt(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const auto payments = data.Run("SELECT * FROM StorePayments WHERE Json = ? AND Signature = ?",
                                 TextIn(said, "signedData"), TextIn(said, "signature"));
  if (payments.empty()) RefuseReceipt("1");
  const std::string order = payments[0].Text("OrderId");
  // `OrderId` is the primary key, so a repeated order inserts nothing and `ChangedRows` is 0.
  // Inserting first and asking afterwards needs no separate check for an earlier use.
  data.Run("INSERT OR IGNORE INTO BoughtGoods VALUES (?, ?, ?, 0)", order, user,
           payments[0].Text("ProductId"));
  if (data.ChangedRows() == 0) {
    // The receipt was already used, either by this account or by another one of the same buyer.
    const bool isOwn =
        !data.Run("SELECT 1 FROM BoughtGoods WHERE OrderId = ? AND Account = ?", order, user).empty();
    RefuseReceipt(isOwn ? "3" : "4");
  }
  return {};
}

DataMap ListBought(OnlineDatabase& data, const std::string& user, const DataMap&) {
  AnyValue::List orders;
  for (const OnlineRow& row :
       data.Run("SELECT * FROM BoughtGoods WHERE Account = ? AND NOT IsConsumed", user)) {
    orders.push_back(
        DataMap{{"orderId", row.Text("OrderId")}, {"googlePlayProductId", row.Text("ProductId")}});
  }
  return {{"orders", std::move(orders)}};
}

DataMap Consume(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  // Keeps the row, so that the same receipt is still refused after delivery. An order of another
  // account matches no row, and the answer is empty all the same.
  data.Run("UPDATE BoughtGoods SET IsConsumed = 1 WHERE OrderId = ? AND Account = ?", TextIn(said, "orderId"),
           user);
  return {};
}

}  // namespace

void AddVirtualGoods(BackEnd& backEnd, std::vector<std::string> productIds) {
  const auto add = [&](const std::string& name, OnlineRequests::Handler handler) {
    // Copies `handler`, since requests come after `add` and its parameters are gone.
    backEnd.OnRequest(name, [=](OnlineDatabase& data, const std::string& user, const DataMap& said) {
      // Any request may be the first one, so each makes sure that the tables exist.
      for (const char* table : BillingTables) data.Run(table);
      return handler(data, user, said);
    });
  };
  add("GooglePlayBuyGoodsRequest", CheckReceipt);
  add("ListBoughtGoodsRequest", ListBought);
  add("ConsumeVirtualGoodRequest", Consume);
  add("ListVirtualGoodsRequest",
      [productIds = std::move(productIds)](OnlineDatabase&, const std::string&, const DataMap&) {
        AnyValue::List goods;
        for (const std::string& id : productIds) {
          goods.push_back(DataMap{{"googlePlayProductId", id}, {"shortCode", ShortCodeOf(id)}});
        }
        return DataMap{{"virtualGoods", std::move(goods)}};
      });
}
