#pragma once

#include <functional>
#include <optional>
#include <string>

#include "framework/core/OrderedMap.h"
#include "services/online/OnlineError.h"

/// Requests about the player's payments: the back end verifies receipts and keeps purchased goods until the
/// game has delivered them. Each request calls back once, later, on the main thread.
class BoughtGoods {
 public:
  /// error is empty if the receipt is valid and hadn't been verified before.
  using ReceiptAction = std::function<void(const std::optional<OnlineError>& error)>;

  static void VerifyGoogleReceipt(const std::string& originalJson, const std::string& signature,
                                  ReceiptAction callback);
  static void VerifyAppleReceipt(const std::string& receipt, bool sandbox, ReceiptAction callback);
  /// The order id prevents a repeated request from consuming a second good.
  static void ConsumeVirtualGood(const std::string& shortCode, int quantity, const std::string& orderId,
                                 std::function<void()> callback, ErrorAction errorCallback);
  /// Calls back with a map from the store's product ids to the short codes of the goods. The map is empty if
  /// the request fails.
  static void ListVirtualGoods(std::function<void(OrderedMap<std::string, std::string>)> callback);
};
