#pragma once

#include <string>

class HistoryData;
class Product;

/// What the store tells about its sales.
class StoreAnalytics {
 public:
  /// Also counts what was bought in the player's history.
  static void SendCoinSpend(const Product& product, const std::string& source, HistoryData& history);
  /// Of something that costs real money.
  static void SendFailedPurchase(const Product& product, const std::string& source, const std::string& error);
};
