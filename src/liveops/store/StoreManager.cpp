/*
 * Builds the store from downloaded content, sells its products for coins or real money, and
 * delivers what was paid. A coin purchase finishes within the call: pay, reward, report, call
 * back. A real-money purchase goes to StoreIapProcessor, whose result comes back to
 * ProcessProductFromTransaction; payments without a waiting caller reach it through the handler
 * set in AsyncInitialize. LoadStore replaces the store data as a whole, so a reference from
 * GetCurrentStore doesn't outlast a reload.
 */
#include "liveops/store/StoreManager.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "liveops/store/AndroidIapProvider.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreAnalytics.h"
#include "liveops/store/StoreIapProcessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/WalletModule.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardIds.h"

namespace {

const Logger logger("StoreManager");

// Looked up at each use, because MakeStoreServices creates the store manager before the processor,
// so its constructor couldn't get it yet.
StoreIapProcessor& RealMoney() {
  return Services::Need<StoreIapProcessor>();
}

}  // namespace

StoreManager::StoreManager(PlayerManager& player, RewardablesManager& rewards)
    : _player(player), _rewards(rewards) {}

StoreManager::~StoreManager() = default;

void StoreManager::AsyncInitialize(std::function<void()> callback) {
  LoadStore();
  _contentChange = _extraMoves.Changed.Listen([this] { LoadStore(); });
  // MakeStoreServices adds this manager's start step before the processor's, so the handler is in
  // place when payments from an earlier run arrive.
  RealMoney().SetOutOfBandProcessor([this](const IapTransaction& transaction) {
    // Unverified payments are checked repeatedly. Their failures aren't reported to analytics.
    if (transaction.Receipt && !transaction.WasSuccessful()) return;
    ProcessProductFromTransaction(transaction, CollectionSourceOptions::StorePurchase);
  });
  // The history is read anew for each event, because syncs replace the player's document that
  // contains it.
  RealMoney().SetAnalyticsProcessor([this](const ProductPtr& product, const char* event) {
    StoreAnalytics::SendIap(product.get(), event, "", "", _player.PlayerData().History);
  });
  SafeInvoke(callback);
}

// Builds a complete new store before swapping it in, so a rejected update leaves the old one
// untouched. While the current store has no products, content with duplicates is accepted too.
// Listeners are told after the swap, so they already see the new products.
void StoreManager::LoadStore() {
  std::vector<const StoreProductsProfile*> products;
  for (const auto& content : _products) products.push_back(&*content);
  auto store = std::make_shared<StoreData>(products, *_front, *_visuals);
  // Inconsistent content doesn't replace valid content.
  if (store->HasDuplicates() && !_store->GetAllProducts().empty()) return;
  _store = std::move(store);
  StoreChanged();
  logger.Debug("Updated Store Popups with new Game Data Downloads.");
}

// Ids win over SKUs, which are searched only if the store finds no product by id. If several
// products share the SKU, the first one in GetAllProducts is returned.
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

bool StoreManager::IsConnectedToIAPProvider() {
  return RealMoney().IsConnectedToIAPProvider();
}

std::string StoreManager::GetPriceForProduct(const Product& product) const {
  const IIapProvider* provider = RealMoney().GetProvider();
  return provider ? provider->PriceForProduct(product) : "";
}

std::string StoreManager::GetDescriptionForProduct(const Product& product) const {
  const IIapProvider* provider = RealMoney().GetProvider();
  return provider ? provider->DescriptionForProduct(product) : "";
}

// Takes the SKUs from the list prices, not from the loaded store, and converts them to the ids
// under which the device's store knows them.
std::vector<std::string> StoreManager::GetDefaultIapProductKeys() {
  std::vector<std::string> ids;
  for (const auto& [sku, price] : GetListPrices())
    ids.push_back(StoreIapProcessor::GetExternalProductId(sku));
  return ids;
}

// The first three texts may occur anywhere in the error, but the one for verification has to be at
// its start; details may follow it.
bool StoreManager::IsPending(const std::string& error) {
  return error.find("Null data in IAB result") != std::string::npos ||
         error.find("Consume Failed") != std::string::npos ||
         error.find(BillingPlugin::AlreadyOwned) != std::string::npos ||
         error.starts_with(AndroidIapProvider::VerificationPending);
}

void StoreManager::SendIAPPurchaseClickAnalytics(const Product& product, const std::string& source) {
  StoreAnalytics::SendIap(&product, KQAnalyticsEventOptions::PurchaseCoinsClickItem, source, "",
                          Services::Need<PlayerManager>().PlayerData().History);
}

void StoreManager::PurchaseItem(const ProductPtr& product, const std::string& spendSource,
                                OnSuccess onSuccess, OnFailure onFailure) {
  if (!product || !product->HasPrice()) return SafeInvoke(onFailure, "");
  if (product->CostType == CostType::RealCurrency) {
    // The lambda holds copies of the product, source and callbacks, because the result can arrive
    // after this call has returned. Rewards are granted before onSuccess, so that callback sees
    // the updated player.
    return RealMoney().PurchaseIAP(product, [=, this](const IapTransaction& transaction) {
      ProcessProductFromTransaction(transaction, spendSource);
      if (transaction.WasSuccessful()) return SafeInvoke(onSuccess, product);
      SafeInvoke(onFailure, transaction.Error);
    });
  }
  // With a price of 90 and a balance of 50, the player is sent to the coin store here. onFailure
  // is left for a payment that fails in spite of this check, and then nothing is delivered.
  if (!CanPlayerPayCoinsForProduct(*product)) {
    Services::Need<IStoreUIController>().OpenCoinStore(OpenCoinStoreEntryPointOptions::NotEnoughCoinsToSpend);
    return;
  }
  if (!_player.WalletModule.Pay(product->GetCoinCost())) return SafeInvoke(onFailure, "");
  const std::string source = spendSource.empty() ? CollectionSourceOptions::StorePurchase : spendSource;
  _rewards.RewardAll(product->Rewards, source);
  StoreAnalytics::SendCoinSpend(*product, source, _player.PlayerData().History);
  SafeInvoke(onSuccess, product);
}

void StoreManager::ProcessProductFromTransaction(const IapTransaction& transaction,
                                                 const std::string& source) {
  using Events = KQAnalyticsEventOptions;
  HistoryData& history = _player.PlayerData().History;
  const Product* product = transaction.Product.get();
  // An error that contains "canceled" is reported as a cancellation, any other as a failure, with
  // a substitute text if it is empty. Returning here keeps unpaid rewards from being granted.
  if (!transaction.WasSuccessful()) {
    const bool isCanceled = transaction.Error.find("canceled") != std::string::npos;
    return StoreAnalytics::SendIap(
        product, isCanceled ? Events::PurchasedCancelled : Events::PurchaseCoinsFailed, source,
        transaction.Error.empty() ? "Unknown Failure" : transaction.Error, history);
  }
  const std::string order = transaction.Receipt ? transaction.Receipt->OrderId : "";
  _rewards.RewardAll(MysteryBoxModule::OfPayment(order, product->Rewards),
                     source.empty() ? CollectionSourceOptions::StorePurchase : source);
  // Delivery and confirmation are separate events: an unverified success sends the first alone, a
  // verified one sends both.
  StoreAnalytics::SendIap(product, Events::PurchasedDelivered, source, "", history);
  if (transaction.IsVerified)
    StoreAnalytics::SendIap(product, Events::PurchasedConfirmed, source, "", history);
}
