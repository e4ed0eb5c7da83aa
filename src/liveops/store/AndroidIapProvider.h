#pragma once

#include <set>

#include "framework/core/OrderedMap.h"
#include "framework/core/Signal.h"
#include "liveops/store/IIapProvider.h"
#include "sdk/billing/BillingPlugin.h"

/// Sells products through the device's store and lets the back end verify each receipt.
class AndroidIapProvider : public IIapProvider {
 public:
  /// Prefix of the error if the result of the verification is still unknown.
  static constexpr const char* VerificationPending = "Verification Pending: ";

  /// plugin must outlive this object.
  explicit AndroidIapProvider(BillingPlugin& plugin) : _plugin(plugin) {}

  void InitProvider(IIapProviderListener& processor) override;
  void PurchaseConsumableProduct(const std::string& externalId) override;
  std::string PriceForProduct(const Product& product) const override;
  std::string DescriptionForProduct(const Product& product) const override;
  bool ProductsHaveBeenReceived() const override { return _productsReceived; }

 private:
  void QueryInventory();
  /// Queries the inventory after a delay, for payments that are pending or weren't answered.
  void LookForPaid();
  void QueryInventoryHandler(const std::vector<BillingPurchase>& purchases,
                             const std::vector<BillingSkuInfo>& skus);
  void QueryInventoryFailedHandler(const std::string& error);
  void BillingNotSupportedHandler(const std::string& error);
  void PurchaseSucceededHandler(const BillingPurchase& purchase);
  void PurchaseFailedHandler(const std::string& error, int response);
  void ConsumeSucceededHandler(const BillingPurchase& purchase);
  /// Reports a verified payment to the live-ops service.
  void ReportPurchase(const std::string& externalSku, const IapReceipt& receipt) const;
  void Verify(const std::string& externalSku, const IapReceipt& receipt);
  void VerifyOpenReceipts();
  void VerifyLater();

  BillingPlugin& _plugin;
  IIapProviderListener* _processor = nullptr;
  bool _productsReceived = false;
  int _attempts = 1;
  OrderedMap<std::string, BillingSkuInfo> _skus;
  /// Orders that are being verified.
  std::set<std::string> _verifying;
  std::vector<Subscription> _listening;
  Subscription _nextQuery, _nextVerification;
};
