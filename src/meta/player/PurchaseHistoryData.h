#pragma once

#include "framework/profiles/Dto.h"
#include "meta/store/IapTransaction.h"

/// What the player bought with real money.
class PurchaseHistoryData : public PlayerRecord<PurchaseHistoryData> {
 public:
  int32_t NumberOfCoinIAPPackagesPurchased = 0;
  /// Device time in milliseconds; 0 for never.
  int64_t TimeOfLastCoinInAppPurchase = 0;
  int32_t NumberOfCoinsPurchased = 0;
  float HighestDollarPurchased = 0;
  /// What was bought, each product once, the latest last.
  std::vector<std::string> PurchaseList;
  /// Oldest first.
  std::vector<std::string> CompletedTransactionIds;
  /// Begun but not completed, oldest first.
  std::vector<std::shared_ptr<IapTransaction>> PendingTransactions;

  void Describe(Fields& fields) override {
    fields("NumberOfCoinIAPPackagesPurchased", NumberOfCoinIAPPackagesPurchased);
    fields("TimeOfLastCoinInAppPurchase", TimeOfLastCoinInAppPurchase);
    fields("NumberOfCoinsPurchased", NumberOfCoinsPurchased);
    fields("HighestDollarPurchased", HighestDollarPurchased);
    fields("PurchaseList", PurchaseList);
    fields("CompletedTransactionIds", CompletedTransactionIds);
    fields("PendingTransactions", PendingTransactions);
  }
};
