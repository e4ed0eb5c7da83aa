#pragma once

#include <functional>
#include <optional>
#include <string>

#include "framework/core/OrderedMap.h"
#include "services/online/OnlineError.h"

/// What the back end knows of the player's payments: it checks their receipts and keeps what was bought until
/// the game has delivered it. Every operation answers once, later on the main thread.
class BoughtGoods {
 public:
  /// None when the purchase is a good one.
  using ReceiptAction = std::function<void(const std::optional<OnlineError>& error)>;

  static void VerifyGoogleReceipt(const std::string& originalJson, const std::string& signature,
                                  ReceiptAction callback);
  static void VerifyAppleReceipt(const std::string& receipt, bool sandbox, ReceiptAction callback);
  /// The order makes sure that asking twice takes one.
  static void ConsumeVirtualGood(const std::string& shortCode, int quantity, const std::string& orderId,
                                 std::function<void()> callback, ErrorAction errorCallback);
  /// From the store's product ids to the short codes.
  static void ListVirtualGoods(std::function<void(OrderedMap<std::string, std::string>)> callback);
};
