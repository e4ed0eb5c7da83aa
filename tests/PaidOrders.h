#pragma once

#include <filesystem>

#include "service/SqliteConnection.h"

/// Returns the device store's product id of each payment in the online service's folder, including those
/// whose items were already delivered.
inline std::vector<std::string> ReadPaidProducts(const std::string& folder) {
  std::vector<std::string> products;
  SqliteConnection data(folder + "/service.sqlite");
  for (const OnlineRow& row : data.Run("SELECT ProductId FROM ShopPayments")) {
    products.push_back(row.Text("ProductId"));
  }
  return products;
}
