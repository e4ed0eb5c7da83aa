#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/content/Content.h"
#include "framework/threading/AsyncSeries.h"
#include "liveops/store/DynamicExtraMovesStoreProfile.h"
#include "liveops/store/StoreData.h"

class IapTransaction;
class PlayerManager;
class RewardablesManager;
class StoreIapProcessor;

/// Finds and sells the store's products. Owned by the application context. Main thread only.
class StoreManager : public IAsyncInitializable {
 public:
  using ProductPtr = StoreData::ProductPtr;
  using OnSuccess = std::function<void(const ProductPtr&)>;
  using OnFailure = std::function<void(const std::string& error)>;

  /// player and rewards must outlive this object.
  StoreManager(PlayerManager& player, RewardablesManager& rewards);
  ~StoreManager() override;
  void AsyncInitialize(std::function<void()> callback) override;

  /// Sent when products, prices or promoted offers may have changed.
  Signal<> StoreChanged;
  const StoreData& GetCurrentStore() const { return *_store; }

  // These functions return null if there is no such product.
  // id: unique id, identifier with a default product, or SKU.
  ProductPtr GetProduct(const std::string& id) const;
  ProductPtr GetDefaultProduct(const std::string& identifier) const {
    return _store->GetDefaultProduct(identifier);
  }
  ProductPtr GetLivesProdut() const;
  ProductPtr GetGateSkipProdut() const { return GetDefaultProduct(Product::GateSkip); }
  ProductPtr GetMissionSkipProduct() const { return GetDefaultProduct(Product::MissionSkip); }
  ProductPtr GetDeliveryTimeExtendProduct() const {
    return GetDefaultProduct(Product::DeliveryTimeExtension);
  }
  /// Returns the offer of extra moves for a player without moves. offerNumber starts at 1 in each play.
  ProductPtr GetExtraMoves(int offerNumber, const PricingConsiderations& considerations) const {
    return _extraMoves->GetExtraMoves(offerNumber, considerations);
  }

  // For products sold for real money. Empty until the device's store has responded.
  std::string GetPriceForProduct(const Product& product) const;
  std::string GetDescriptionForProduct(const Product& product) const;
  static bool IsConnectedToIAPProvider();
  /// Ids that are requested from the device's store.
  static std::vector<std::string> GetDefaultIapProductKeys();

  bool CanPlayerPayCoinsForProduct(const Product& product) const;
  /// For real money use `IStoreUIController::Buy`, which also shows the popups. If the player doesn't have
  /// enough coins, the coin store opens and neither callback is called.
  void PurchaseItem(const ProductPtr& product, const std::string& spendSource, OnSuccess onSuccess = nullptr,
                    OnFailure onFailure = nullptr);
  /// Returns whether the payment may still be completed and delivered later.
  static bool IsPending(const std::string& error);
  static void SendIAPPurchaseClickAnalytics(const Product& product, const std::string& source);

 private:
  void LoadStore();
  /// Delivers a paid product, and reports the result to analytics.
  void ProcessProductFromTransaction(const IapTransaction& transaction, const std::string& source);

  PlayerManager& _player;
  RewardablesManager& _rewards;
  Content<StoreProductsProfile> _products[4] = {
      Content<StoreProductsProfile>(StoreProductsProfile::StoreIAPSupplierKey, ContentChange::AtOnce),
      Content<StoreProductsProfile>(StoreProductsProfile::StoreSoftSupplierKey, ContentChange::AtOnce),
      Content<StoreProductsProfile>(StoreProductsProfile::PromoHardSupplierKey, ContentChange::AtOnce),
      Content<StoreProductsProfile>(StoreProductsProfile::PromoSoftSupplierKey, ContentChange::AtOnce)};
  Content<StoreFrontProfile> _front{ContentChange::AtOnce};
  Content<StoreVisualsProfile> _visuals{ContentChange::AtOnce};
  Content<DynamicExtraMovesStoreProfile> _extraMoves{ContentChange::AtOnce};
  std::shared_ptr<const StoreData> _store = std::make_shared<StoreData>();
  Subscription _contentChange;
};
