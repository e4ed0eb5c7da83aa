#pragma once

#include "framework/profiles/Dto.h"
#include "meta/player/PaidRewards.h"
#include "meta/store/IapTransaction.h"

/// What the player bought with real money.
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
  /// What was bought, each product once, the latest last.
  std::vector<std::string> PurchaseList;
  /// Oldest first, each followed by the order that paid for it.
  std::vector<std::string> CompletedTransactionIds;
  /// Begun but not completed, oldest first.
  std::vector<std::shared_ptr<IapTransaction>> PendingTransactions;
  /// What orders brought.
  PaidRewards::List Deliveries;

  /// The id names the product in analytics. The price is in real money, 0 for what cost coins.
  void AddPurchase(const std::string& trackingId, float price);
  // Those without an id are left out.
  void AddPendingTransaction(std::shared_ptr<IapTransaction> transaction);
  void RecordCompletedTransaction(const std::shared_ptr<IapTransaction>& transaction);
  /// It comes to nothing, or goes on under another id. An order of it stays open.
  void CloseTransaction(const std::string& id);
  /// The latest pending one of the product, or null.
  std::shared_ptr<IapTransaction> GetRecentTransaction(const std::string& internalSku) const;
  /// The pending one that this order paid for, or null.
  std::shared_ptr<IapTransaction> GetTransactionOfOrder(const std::string& orderId) const;
  /// By the id of a transaction or of an order.
  bool IsCompleted(const std::string& id) const;

  /// -1 for never.
  float GetDaysSinceLastIapPurchase() const;
  /// As "12-31-2025", or "never".
  std::string GetLastIapPurchaseDate() const;
  /// The latest first, each followed by a comma.
  std::string PrintPurchaseList() const;

  bool HasSameValues(const PurchaseHistoryData& other) const;
  void Merge(const PurchaseHistoryData& local, const PurchaseHistoryData& cache,
             const PurchaseHistoryData& remote) override;
  void Describe(Fields& fields) override {
    fields("NumberOfCoinIAPPackagesPurchased", NumberOfCoinIAPPackagesPurchased);
    fields("TimeOfLastCoinInAppPurchase", TimeOfLastCoinInAppPurchase);
    fields("NumberOfCoinsPurchased", NumberOfCoinsPurchased);
    fields("HighestDollarPurchased", HighestDollarPurchased);
    fields("PurchaseList", PurchaseList);
    fields("CompletedTransactionIds", CompletedTransactionIds);
    fields("PendingTransactions", PendingTransactions);
    fields("Deliveries", Deliveries);
  }

 private:
  void DropCompleted();
};
