#pragma once

#include <string>

class HistoryData;
class Product;

/// What the store tells about its sales.
class StoreAnalytics {
 public:
  /// Also counts what was bought in the player's history.
  static void SendCoinSpend(const Product& product, const std::string& source, HistoryData& history);
  /// The player wants to buy what a message offers.
  static void SendMessagePurchase(const Product& product, const std::string& messageKey);
  /// A step of a purchase with real money; one that is confirmed also counts in the player's history. Nothing
  /// for products that cost coins. The product may be null.
  static void SendIap(const Product* product, const std::string& event, const std::string& source,
                      const std::string& error, HistoryData& history);
};
