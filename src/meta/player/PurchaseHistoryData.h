#pragma once

#include "framework/profiles/Dto.h"
#include "meta/player/GoodsRecords.h"
#include "meta/store/IapTransaction.h"

/// The player's purchases with real money. `PurchaseList` also contains purchases with coins.
class PurchaseHistoryData : public PlayerRecord<PurchaseHistoryData> {
 public:
  static constexpr int MaxPurchasesTracked = 100;
  static constexpr int MaxCompletedTransactionsTracked = 100;
  static constexpr int MaxPendingTransactionsTracked = 10;

  int32_t NumberOfCoinIAPPackagesPurchased = 0;
  /// Device time in milliseconds; 0 for never.
  int64_t TimeOfLastCoinInAppPurchase = 0;
  int32_t NumberOfCoinsPurchased = 0;
  float HighestDollarPurchased = 0;
  /// Purchased products without duplicates, latest last.
  std::vector<std::string> PurchaseList;
  /// Ids of closed transactions and orders, oldest first.
  std::vector<std::string> CompletedTransactionIds;
  /// Started but not completed, oldest first.
  std::vector<std::shared_ptr<IapTransaction>> PendingTransactions;
  /// Rewards of delivered orders.
  PaymentRecords Deliveries;

  /// trackingId: name of the product in analytics. price: in real money; 0 for purchases with coins.
  void AddPurchase(const std::string& trackingId, float price);
  // Transactions without an id are ignored.
  void AddPendingTransaction(std::shared_ptr<IapTransaction> transaction);
  void RecordCompletedTransaction(const std::shared_ptr<IapTransaction>& transaction);
  /// Marks the transaction or order with this id as completed, and removes its pending transaction.
  void CloseTransaction(const std::string& id);
  /// Returns the product's latest pending transaction, or null.
  std::shared_ptr<IapTransaction> GetRecentTransaction(const std::string& internalSku) const;
  /// Returns the pending transaction paid by this order, or null.
  std::shared_ptr<IapTransaction> GetTransactionOfOrder(const std::string& orderId) const;
  /// id: of a transaction or an order.
  bool IsCompleted(const std::string& id) const;

  /// Returns -1 for never.
  float GetDaysSinceLastIapPurchase() const;
  /// For example "12-31-2025", or "never".
  std::string GetLastIapPurchaseDate() const;
  /// Latest first, each followed by a comma.
  std::string PrintPurchaseList() const;

  bool HasSameValues(const PurchaseHistoryData& other) const;
  void Merge(const PurchaseHistoryData& local, const PurchaseHistoryData& cache,
             const PurchaseHistoryData& remote) override;
  void Describe(Fields& fields) override;

 private:
  void DropCompleted();
};
