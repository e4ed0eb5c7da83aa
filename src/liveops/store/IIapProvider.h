#pragma once

#include <string>

#include "meta/store/IapTransaction.h"

/// How a payment ended, as its provider tells it.
struct IapResult {
  /// The product's id with the phone's store. Empty when the provider doesn't know: then it is the purchase
  /// under way.
  std::string ExternalSku;
  /// Empty when nothing was paid.
  std::string OrderId;
  bool IsSuccess = false;
  bool IsSandbox = false;
  std::string Error;
};

/// What a provider tells the game's side of a purchase.
class IIapProviderListener {
 public:
  virtual ~IIapProviderListener() = default;
  /// Somebody paid. True when that is on the disk, or delivered, so that the phone's store may forget it.
  virtual bool ProviderReceived(const std::string& externalSku, const IapReceipt& receipt) = 0;
  /// The phone's store has closed the order.
  virtual void ProviderConsumed(const std::string& externalSku, const std::string& orderId) = 0;
  virtual void ProviderCallback(const IapResult& result) = 0;
  /// Payments of which nobody knows yet what they are worth, by the external ids.
  virtual std::vector<std::pair<std::string, IapReceipt>> GetOpenReceipts() const = 0;
};

/// The phone's store, as the game sees it. Main thread only.
class IIapProvider {
 public:
  virtual ~IIapProvider() = default;
  /// The listener must outlive it.
  virtual void InitProvider(IIapProviderListener& processor) = 0;
  virtual void PurchaseConsumableProduct(const std::string& externalId) = 0;
  /// In the player's own money; empty while it isn't known.
  virtual std::string PriceForProduct(const Product& product) const = 0;
  virtual std::string DescriptionForProduct(const Product& product) const = 0;
  virtual bool ProductsHaveBeenReceived() const = 0;
};
