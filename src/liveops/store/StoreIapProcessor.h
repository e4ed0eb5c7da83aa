#pragma once

#include <functional>
#include <map>

#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"
#include "liveops/store/IIapProvider.h"

class AccountManager;
class GameSparksService;
class PurchaseHistoryData;

/// Turns a product that costs real money into one that is paid and delivered, exactly once, wherever the game
/// is killed or cut off in between. Each payment has an order id; the player's document keeps its receipt
/// from the moment of paying until the back end has judged it, and the order id from the save that also holds
/// what was delivered. Owned by the application context. Main thread only.
class StoreIapProcessor : public IAsyncInitializable, private IIapProviderListener {
 public:
  using ProductPtr = std::shared_ptr<const Product>;
  using Finished = std::function<void(const IapTransaction&)>;
  /// The product may be null.
  using SendAnalytics = std::function<void(const ProductPtr&, const char* event)>;
  using MakeProvider = std::function<std::unique_ptr<IIapProvider>()>;
  static constexpr const char* NotAvailableError = "Services are not available.";

  /// Those two must outlive it.
  StoreIapProcessor(AccountManager& account, GameSparksService& backEnd, MakeProvider newProvider);
  /// Waits for a logged-in player, but doesn't keep the start waiting for one.
  void AsyncInitialize(std::function<void()> callback) override;

  /// The phone's store can be used.
  bool IsConnectedToIAPProvider() const;
  /// Null until it is initialised.
  const IIapProvider* GetProvider() const { return _provider.get(); }
  /// Calls back once. A second purchase while one runs takes its place; the first one's end is then nobody's.
  void PurchaseIAP(const ProductPtr& product, Finished finished);

  /// Somebody has paid, and it isn't delivered yet. What a listener changes in the player's document is kept
  /// in the same save as the payment.
  Signal<const Product&> Paid;
  /// Gets what was paid for while nobody waited: in an earlier run, or on another device.
  void SetOutOfBandProcessor(Finished handler) { _outOfBandProcessor = std::move(handler); }
  void SetAnalyticsProcessor(SendAnalytics handler) { _analyticsProcessor = std::move(handler); }

  static std::string GetExternalProductId(const std::string& sku);
  /// Empty for an empty id.
  static std::string GetInternalProductId(std::string externalId);

 private:
  using TransactionPtr = std::shared_ptr<IapTransaction>;

  void Init(std::function<void()> callback);
  /// What the back end holds for the player and nobody has delivered.
  void GrantVirtualGoods(std::function<void()> done);
  void InitProvider();

  bool ProviderReceived(const std::string& externalSku, const IapReceipt& receipt) override;
  void ProviderConsumed(const std::string& externalSku, const std::string& orderId) override;
  void ProviderCallback(const IapResult& result) override;
  std::vector<std::pair<std::string, IapReceipt>> GetOpenReceipts() const override;

  TransactionPtr GetLatestTransaction(const std::string& externalSku, const std::string& orderId) const;
  /// For what was paid without the game's asking, or after it forgot. Null for what isn't sold any more.
  TransactionPtr MakeTransactionFromCatalogue(const std::string& externalSku);
  /// The transaction with its receipt. It goes on under the order's name: a second device may take the same
  /// begun one for an order of its own, and neither may end the other's.
  TransactionPtr MakePaid(const IapTransaction& begun, const IapReceipt& receipt);
  void InvokeFinishedCallback(const IapTransaction& transaction);
  /// Boxes have no contents before they are won, so they are noted one by one.
  void NoteBoxes(const std::string& orderId, size_t boxesBefore);
  /// The back end keeps what was delivered until the device has kept it, too: the next start finds it there.
  void ConsumeOnceKept(const std::string& externalSku, const std::string& orderId);
  void ConsumeVirtualGood(const std::string& externalSku, const std::string& orderId);
  void SendEvent(const TransactionPtr& transaction, const char* event) const;
  /// The document is exchanged at each sync.
  PurchaseHistoryData& History() const;

  AccountManager& _account;
  GameSparksService& _backEnd;
  MakeProvider _newProvider;
  /// The back end's short names of the products, by external id.
  OrderedMap<std::string, std::string> _virtualGoodsMetaData;
  std::unique_ptr<IIapProvider> _provider;
  Finished _outOfBandProcessor;
  SendAnalytics _analyticsProcessor;
  // The purchase under way.
  TransactionPtr _currentTransaction;
  Finished _finishedCallback;
  bool _hasStarted = false;
  /// By order: the back end didn't hear, or nobody knows whether it did.
  std::map<std::string, Subscription> _nextConsumption;
  Subscription _identityChange;
};
