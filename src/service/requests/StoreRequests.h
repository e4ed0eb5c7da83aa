#pragma once

#include "service/OnlineRequests.h"

/// The test shop, which stands in for the device's store, and the verification of its receipts. Payments and
/// receipts belong to the account that paid. Verified receipts become goods, which the service keeps until
/// the game has delivered them. Payments name the player, so that they can move to the player's next account.
class StoreRequests {
 public:
  static void Add(OnlineRequests& requests);
  /// Moves payments and goods to another account of the same player.
  static void MovePayments(OnlineDatabase& data, const std::string& from, const std::string& to);

  /// Error for buying a product again before the previous payment was consumed. That payment may still be
  /// pending.
  static constexpr const char* AlreadyOwned = "Item already owned.";
  /// Seconds until a pending payment is completed.
  static constexpr int SecondsToWait = 20;
};
