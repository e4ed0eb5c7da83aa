#pragma once

#include <set>

#include "framework/core/OrderedMap.h"
#include "framework/core/Signal.h"
#include "liveops/store/IIapProvider.h"
#include "sdk/billing/BillingPlugin.h"

/// Sells through the phone's store, and has the back end look at each receipt. A payment without an answer
/// stays open: it is asked about until there is one.
class AndroidIapProvider : public IIapProvider {
 public:
  /// Error of a payment whose worth nobody knows yet.
  static constexpr const char* VerificationPending = "Verification Pending: ";

  /// It must outlive the provider.
  explicit AndroidIapProvider(BillingPlugin& plugin) : _plugin(plugin) {}

  void InitProvider(IIapProviderListener& processor) override;
  void PurchaseConsumableProduct(const std::string& externalId) override;
  std::string PriceForProduct(const Product& product) const override;
  std::string DescriptionForProduct(const Product& product) const override;
  bool ProductsHaveBeenReceived() const override { return _productsReceived; }

 private:
  void QueryInventory();
  /// In a while: what was paid for when an answer was lost.
  void LookForPaid();
  void QueryInventoryHandler(const std::vector<BillingPurchase>& purchases,
                             const std::vector<BillingSkuInfo>& skus);
  void QueryInventoryFailedHandler(const std::string& error);
  void BillingNotSupportedHandler(const std::string& error);
  void PurchaseSucceededHandler(const BillingPurchase& purchase);
  void PurchaseFailedHandler(const std::string& error, int response);
  void ConsumeSucceededHandler(const BillingPurchase& purchase);
  /// Tells the live-ops service of a payment that was found good.
  void ReportPurchase(const std::string& externalSku, const IapReceipt& receipt) const;
  void Verify(const std::string& externalSku, const IapReceipt& receipt);
  void VerifyOpenReceipts();

  BillingPlugin& _plugin;
  IIapProviderListener* _processor = nullptr;
  bool _productsReceived = false;
  int _attempts = 1;
  OrderedMap<std::string, BillingSkuInfo> _skus;
  /// Orders that the back end is being asked about.
  std::set<std::string> _verifying;
  std::vector<Subscription> _listening;
  Subscription _nextQuery, _nextVerification;
};
