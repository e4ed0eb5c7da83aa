#pragma once

#include <string>

class HistoryData;
class Product;

/// Sends the store's analytics events.
class StoreAnalytics {
 public:
  /// Also adds the purchase to the player's history.
  static void SendCoinSpend(const Product& product, const std::string& source, HistoryData& history);
  /// The player has started to buy the offer of a message.
  static void SendMessagePurchase(const Product& product, const std::string& messageKey);
  /// Reports a step of a purchase with real money. Confirmed purchases are also added to the player's
  /// history. Ignores products for coins. product may be null.
  static void SendIap(const Product* product, const std::string& event, const std::string& source,
                      const std::string& error, HistoryData& history);
};
