#pragma once

#include <optional>

#include "sdk/online/OnlineClient.h"

/// Reads all payments in the simulated store, including those whose items were already delivered.
class PaidOrders : public OnlineClient {
 public:
  explicit PaidOrders(OnlineStore& store) : OnlineClient(store, "PaidOrders", {}) {}

  /// Requests the phone store's product id of each payment. `Products` is empty until the answer arrives.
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
