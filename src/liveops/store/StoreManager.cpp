#include "liveops/store/StoreManager.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/economy/RewardablesManager.h"
#include "liveops/store/StoreAnalytics.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/RewardIds.h"

namespace {
const Logger logger("StoreManager");
}

StoreManager::StoreManager(PlayerManager& player, RewardablesManager& rewards)
    : _player(player), _rewards(rewards) {
  _instance = this;
}

StoreManager::~StoreManager() {
  if (_instance == this) _instance = nullptr;
}

void StoreManager::AsyncInitialize(std::function<void()> callback) {
  LoadStore();
  _contentChange = _extraMoves.Changed.Listen([this] { LoadStore(); });
  SafeInvoke(callback);
}

void StoreManager::LoadStore() {
  std::vector<const StoreProductsProfile*> products;
  for (const auto& content : _products) products.push_back(&*content);
  auto store = std::make_shared<StoreData>(products, *_front, *_visuals);
  // Content that contradicts itself doesn't replace what works.
  if (store->HasDuplicates() && !_store->GetAllProducts().empty()) return;
  _store = std::move(store);
  StoreChanged();
}

StoreManager::ProductPtr StoreManager::GetProduct(const std::string& id) const {
  if (ProductPtr product = _store->GetProduct(id)) return product;
  for (const ProductPtr& product : _store->GetAllProducts()) {
    if (product->Sku == id) return product;
  }
  return nullptr;
}

StoreManager::ProductPtr StoreManager::GetLivesProdut() const {
  return GetDefaultProduct(RewardIds::LivesRegeneratable);
}

bool StoreManager::CanPlayerPayCoinsForProduct(const Product& product) const {
  return product.CostType == CostType::InGameCoins && _player.WalletModule.CanAfford(product.GetCoinCost());
}

void StoreManager::PurchaseItem(const ProductPtr& product, const std::string& spendSource,
                                OnSuccess onSuccess, OnFailure onFailure) {
  if (!product) return SafeInvoke(onFailure, "");
  if (product->CostType == CostType::RealCurrency) {
    const std::string error = "Services are not available.";
    logger.Info("{}", error);
    StoreAnalytics::SendFailedPurchase(*product, spendSource, error);
    return SafeInvoke(onFailure, error);
  }
  if (!CanPlayerPayCoinsForProduct(*product)) {
    return SafeInvoke(OpenCoinStore, OpenCoinStoreEntryPointOptions::NotEnoughCoinsToSpend);
  }
  if (!_player.WalletModule.Pay(product->GetCoinCost())) return SafeInvoke(onFailure, "");
  _rewards.RewardAll(product->Rewards,
                     spendSource.empty() ? CollectionSourceOptions::StorePurchase : spendSource);
  StoreAnalytics::SendCoinSpend(*product, spendSource, _player.PlayerData().History);
  SafeInvoke(onSuccess, product);
}
