#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/core/Services.h"

class Product;

/// Outcome of a purchase.
enum class PurchaseOutcome {
  Bought,
  /// The coin store was opened. The offer can stay open until the player returns.
  TooFewCoins,
  /// Only for real money: the payment may still be completed, and the product is delivered then. The player
  /// has been informed.
  Pending,
  Failed,
  NotConnected,
  /// Another purchase is in progress.
  Busy
};

/// Handles purchases and opens the coin store, including the popups for the player. Uses `StoreManager`. Main
/// thread only.
class IStoreUIController {
 public:
  using ProductPtr = std::shared_ptr<const Product>;
  using Answer = std::function<void(PurchaseOutcome)>;

  virtual ~IStoreUIController() = default;
  /// Calls back exactly once. source is reported to analytics.
  static void Buy(const ProductPtr& product, const std::string& source, const Answer& answer) {
    Services::Need<IStoreUIController>().InitiatePurchase(product, source, answer);
  }

  virtual void InitiatePurchase(const ProductPtr& product, const std::string& source, Answer answer) = 0;
  /// entryPoint: one of `OpenCoinStoreEntryPointOptions`.
  virtual void OpenCoinStore(const std::string& entryPoint) = 0;
};
