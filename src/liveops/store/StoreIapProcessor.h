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
  /// Waits for a logged-in player without delaying the start.
  void AsyncInitialize(std::function<void()> callback) override;

  /// Returns whether purchases with real money are currently possible.
  bool IsConnectedToIAPProvider() const;
  /// Null before the initialisation.
  const IIapProvider* GetProvider() const { return _provider.get(); }
  /// Calls back once. A second purchase replaces the running one, whose callback is then dropped.
  void PurchaseIAP(const ProductPtr& product, Finished finished);

  /// Sent for a payment that hasn't been delivered yet. Changes that listeners make to the player's document
  /// are part of the same save.
  Signal<const Product&> Paid;
  /// Receives payments without a waiting caller, from an earlier run or another device.
  void SetOutOfBandProcessor(Finished handler) { _outOfBandProcessor = std::move(handler); }
  void SetAnalyticsProcessor(SendAnalytics handler) { _analyticsProcessor = std::move(handler); }

  static std::string GetExternalProductId(const std::string& sku);
  /// Returns an empty id for an empty id.
  static std::string GetInternalProductId(std::string externalId);

 private:
  using TransactionPtr = std::shared_ptr<IapTransaction>;

  void Init(std::function<void()> callback);
  /// Delivers goods that the back end holds for the player.
  void GrantVirtualGoods(std::function<void()> done);
  void InitProvider();

  bool ProviderReceived(const std::string& externalSku, const IapReceipt& receipt) override;
  void ProviderConsumed(const std::string& externalSku, const std::string& orderId) override;
  void ProviderCallback(const IapResult& result) override;
  std::vector<std::pair<std::string, IapReceipt>> GetOpenReceipts() const override;

  TransactionPtr GetLatestTransaction(const std::string& externalSku, const std::string& orderId) const;
  /// For payments without a known transaction. Returns null if the product isn't sold any more.
  TransactionPtr MakeTransactionFromCatalogue(const std::string& externalSku);
  /// Returns a copy of the transaction with the receipt and an id based on the order. With a common id, two
  /// devices that use the same started transaction for different orders would end each other's.
  TransactionPtr MakePaid(const IapTransaction& begun, const IapReceipt& receipt);
  void InvokeFinishedCallback(const IapTransaction& transaction);
  /// Records boxes individually, because their contents aren't known before they are opened.
  void RecordBoxes(const std::string& orderId, size_t boxesBefore);
  /// Consumes the goods on the back end after the delivery was saved on this device. Otherwise the next start
  /// finds them there.
  void ConsumeOnceSaved(const std::string& externalSku, const std::string& orderId);
  void ConsumeVirtualGood(const std::string& externalSku, const std::string& orderId);
  void SendEvent(const TransactionPtr& transaction, const char* event) const;
  /// Part of the player's document, which is replaced by syncs.
  PurchaseHistoryData& History() const;

  AccountManager& _account;
  GameSparksService& _backEnd;
  MakeProvider _newProvider;
  /// Short codes of the back end by external id.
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
  Subscription _identityChange;
};
