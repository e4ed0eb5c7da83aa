#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/core/Services.h"

class Product;

/// How it ended when the player wanted to buy something.
enum class PurchaseOutcome {
  Bought,
  /// The coin store has opened: the offer may stay, for when the player comes back.
  TooFewCoins,
  /// Real money only, and the player has been told. What is pending may still be paid and is delivered then.
  Pending,
  Failed,
  NotConnected,
  /// Another purchase is still running.
  Busy
};

/// Where every screen buys and opens the coin store. It leads the player through what there is to see of it;
/// the store behind it is `StoreManager`. Main thread only.
class IStoreUIController {
 public:
  using ProductPtr = std::shared_ptr<const Product>;
  using Answer = std::function<void(PurchaseOutcome)>;

  virtual ~IStoreUIController() = default;
  /// Answers once, whatever happens. The source stands in analytics.
  static void Buy(const ProductPtr& product, const std::string& source, const Answer& answer) {
    Services::Need<IStoreUIController>().InitiatePurchase(product, source, answer);
  }

  virtual void InitiatePurchase(const ProductPtr& product, const std::string& source, Answer answer) = 0;
  /// The entry point says why: one of `OpenCoinStoreEntryPointOptions`.
  virtual void OpenCoinStore(const std::string& entryPoint) = 0;
};
