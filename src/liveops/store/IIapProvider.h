#pragma once

#include <string>

#include "meta/store/IapTransaction.h"

/// Result of a payment.
struct IapResult {
  /// Id of the product in the device's store. Empty if unknown; the current purchase is then meant.
  std::string ExternalSku;
  /// Empty if there is no order or its id is unknown.
  std::string OrderId;
  bool IsSuccess = false;
  bool IsSandbox = false;
  std::string Error;
};

/// Interface for the provider's events.
class IIapProviderListener {
 public:
  virtual ~IIapProviderListener() = default;
  /// A payment was made. Returns true if it was saved or delivered, so that the store can complete it.
  virtual bool ProviderReceived(const std::string& externalSku, const IapReceipt& receipt) = 0;
  /// The device's store has completed the order.
  virtual void ProviderConsumed(const std::string& externalSku, const std::string& orderId) = 0;
  virtual void ProviderCallback(const IapResult& result) = 0;
  /// Returns the account whose player receives payments. Empty while the player is being switched: the game
  /// is then logged in to another account than that of the player's document.
  virtual std::string GetAccount() const = 0;
  /// Returns the payload of new payments. It names the player, whose document the back end may not have yet.
  virtual std::string GetPayload() const = 0;
  /// Returns payments that haven't been verified, by external id.
  virtual std::vector<std::pair<std::string, IapReceipt>> GetOpenReceipts() const = 0;
};

/// Interface of the device's store. Main thread only.
class IIapProvider {
 public:
  virtual ~IIapProvider() = default;
  /// processor must outlive this object.
  virtual void InitProvider(IIapProviderListener& processor) = 0;
  virtual void PurchaseConsumableProduct(const std::string& externalId) = 0;
  /// Formatted for the player. Empty if unknown.
  virtual std::string PriceForProduct(const Product& product) const = 0;
  virtual std::string DescriptionForProduct(const Product& product) const = 0;
  virtual bool ProductsHaveBeenReceived() const = 0;
};
