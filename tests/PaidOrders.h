#pragma once

#include <optional>

#include "sdk/online/OnlineClient.h"

/// Looks up what was paid for in the test shop, whoever delivered it.
class PaidOrders : public OnlineClient {
 public:
  explicit PaidOrders(OnlineStore& store) : OnlineClient(store, "PaidOrders", {}) {}

  /// The phone store's id of the product, for each payment. Nothing until the answer is there.
  void Ask() {
    Send<std::vector<std::string>>(
        "PaidOrders",
        [](OnlineDatabase& data) {
          std::vector<std::string> products;
          for (const OnlineRow& row : data.Run("SELECT ProductId FROM StorePayments")) {
            products.push_back(row.Text("ProductId"));
          }
          return products;
        },
        [this](const OnlineAnswer<std::vector<std::string>>& answer) { Products = answer.Value; });
  }
  std::optional<std::vector<std::string>> Products;
};
