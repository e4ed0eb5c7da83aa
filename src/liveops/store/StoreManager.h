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

/// Finds what the store sells, and sells it. Owned by the application context. Main thread only.
class StoreManager : public IAsyncInitializable {
 public:
  using ProductPtr = StoreData::ProductPtr;
  using OnSuccess = std::function<void(const ProductPtr&)>;
  using OnFailure = std::function<void(const std::string& error)>;

  /// Both must outlive it.
  StoreManager(PlayerManager& player, RewardablesManager& rewards);
  ~StoreManager() override;
  void AsyncInitialize(std::function<void()> callback) override;

  /// Another snapshot came into effect, or the phone's store told its prices.
  Signal<> StoreChanged;
  const StoreData& GetCurrentStore() const { return *_store; }

  // Each null when there is none.
  /// By unique id, as the default of an identifier, or by SKU.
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
  /// What is offered when a level runs out of moves; the level's first offer is number 1.
  ProductPtr GetExtraMoves(int offerNumber, const PricingConsiderations& considerations) const {
    return _extraMoves->GetExtraMoves(offerNumber, considerations);
  }

  // Of products for real money, as the phone's store has them; empty while it has said nothing.
  std::string GetPriceForProduct(const Product& product) const;
  std::string GetDescriptionForProduct(const Product& product) const;
  static bool IsConnectedToIAPProvider();
  /// What the phone's store is asked about, by its own ids.
  static std::vector<std::string> GetDefaultIapProductKeys();

  bool CanPlayerPayCoinsForProduct(const Product& product) const;
  /// Screens buy through `IStoreUIController`, which also answers when the player lacks the coins: here
  /// neither callback comes then, and the coin store opens.
  void PurchaseItem(const ProductPtr& product, const std::string& spendSource, OnSuccess onSuccess = nullptr,
                    OnFailure onFailure = nullptr);
  /// What failed so may still have been paid, and is then delivered later.
  static bool IsPending(const std::string& error);
  static void SendIAPPurchaseClickAnalytics(const Product& product, const std::string& source);

 private:
  void LoadStore();
  /// Gives the player what was paid for, and tells of it.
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
