#pragma once

#include <functional>
#include <map>

#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"
#include "liveops/store/IIapProvider.h"

class AccountManager;
class GameSparksService;
class PurchaseHistoryData;

/// Handles purchases with real money. Each payment is delivered exactly once, even if the game or the
/// connection ends at any point. The receipt is stored in the player's document until the back end has
/// verified it; the order id is stored in the same save as the delivered product. Owned by the application
/// context. Main thread only.
class StoreIapProcessor : public IAsyncInitializable, private IIapProviderListener {
 public:
  using ProductPtr = std::shared_ptr<const Product>;
  using Finished = std::function<void(const IapTransaction&)>;
  /// product may be null.
  using SendAnalytics = std::function<void(const ProductPtr&, const char* event)>;
  using MakeProvider = std::function<std::unique_ptr<IIapProvider>()>;
  static constexpr const char* NotAvailableError = "Services are not available.";

  /// account and backEnd must outlive this object.
  StoreIapProcessor(AccountManager& account, GameSparksService& backEnd, MakeProvider newProvider);
  /// If no player is logged in yet, initialises after the login without delaying the start.
  void AsyncInitialize(std::function<void()> callback) override;

  /// Returns whether purchases with real money are currently possible.
  bool IsConnectedToIAPProvider() const;
  /// Null before the initialisation.
  const IIapProvider* GetProvider() const { return _provider.get(); }
  /// Calls back once. If a second purchase starts before that, the first callback is dropped.
  void PurchaseIAP(const ProductPtr& product, Finished finished);

  /// Sent when a payment arrives, before its delivery. Changes that listeners make to the player's document
  /// are saved together with the payment.
  Signal<const Product&> Paid;
  /// Receives results of payments without a waiting caller, for example from an earlier run.
  void SetOutOfBandProcessor(Finished handler) { _outOfBandProcessor = std::move(handler); }
  void SetAnalyticsProcessor(SendAnalytics handler) { _analyticsProcessor = std::move(handler); }

  static std::string GetExternalProductId(const std::string& sku);
  /// Removes the prefix that GetExternalProductId adds.
  static std::string GetInternalProductId(std::string externalId);

 private:
  using TransactionPtr = std::shared_ptr<IapTransaction>;

  void Init(std::function<void()> callback);
  /// Initialises for the account that was logged in to, as soon as its player is loaded.
  void InitForPlayer();
  /// Keeps the known short codes if the request fails.
  void LoadVirtualGoods(std::function<void()> done);
  /// Delivers goods that the back end holds for the player.
  void GrantVirtualGoods(std::function<void()> done);
  /// After joining a server: delivers orders that were paid before, which only the service in the game's own
  /// process can verify. Then deletes the player's game there.
  void GrantEarlierOrders();
  void InitProvider();

  bool ProviderReceived(const std::string& externalSku, const IapReceipt& receipt) override;
  void ProviderConsumed(const std::string& externalSku, const std::string& orderId) override;
  void ProviderCallback(const IapResult& result) override;
  std::string GetAccount() const override;
  std::string GetPayload() const override;
  std::vector<std::pair<std::string, IapReceipt>> GetOpenReceipts() const override;

  TransactionPtr GetLatestTransaction(const std::string& externalSku, const std::string& orderId) const;
  /// For payments without a known transaction. Returns null if the product isn't sold any more.
  TransactionPtr MakeTransactionFromCatalogue(const std::string& externalSku);
  /// Replaces a started transaction by a paid copy with the receipt. Its id is based on the order, because
  /// two devices can use the same started transaction for different orders.
  TransactionPtr MakePaid(const IapTransaction& begun, const IapReceipt& receipt);
  void InvokeFinishedCallback(const IapTransaction& transaction);
  /// Saves the delivery on this device, then consumes the goods on the back end. If saving fails, the next
  /// start finds the goods there.
  void ConsumeOnceSaved(const std::string& externalSku, const std::string& orderId);
  void ConsumeVirtualGood(const std::string& externalSku, const std::string& orderId);
  void SendEvent(const TransactionPtr& transaction, const char* event) const;
  /// Part of the player's document, which is replaced by syncs.
  PurchaseHistoryData& History() const;

  AccountManager& _account;
  GameSparksService& _backEnd;
  MakeProvider _newProvider;
  /// The back end's short codes by store product id.
  OrderedMap<std::string, std::string> _virtualGoodsMetaData;
  std::unique_ptr<IIapProvider> _provider;
  Finished _outOfBandProcessor;
  SendAnalytics _analyticsProcessor;
  // Current purchase
  TransactionPtr _currentTransaction;
  Finished _finishedCallback;
  bool _hasStarted = false;
  /// Retries by order, for requests that failed or whose outcome is unknown.
  std::map<std::string, Subscription> _nextConsumption;
  Subscription _identityChange, _nextInit;
};
