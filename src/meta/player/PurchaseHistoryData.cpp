/*
 * Keeps track of real-money transactions from their start to their delivery, along with a list of
 * purchased products. A transaction waits in PendingTransactions until its own id or the order id
 * of its receipt counts as completed. Closing a transaction and merging two devices both use
 * DropCompleted for this, so they follow the same rule. The lists are ordered by age, and both
 * trimming and searching rely on that order.
 */
#include "meta/player/PurchaseHistoryData.h"

#include <cmath>

#include <spdlog/fmt/fmt.h>

#include "framework/profiles/MergeUtils.h"
#include "framework/values/ListUtils.h"
#include "framework/values/TimeUtils.h"

namespace {

/// Drops the oldest transactions. Paid ones are dropped last.
void DropOldest(std::vector<std::shared_ptr<IapTransaction>>& pending, size_t kept) {
  // Null entries count as unpaid. With eleven entries and ten to keep, the first one without a
  // receipt goes, even if it is the newest; if all have receipts, the first entry goes.
  while (pending.size() > kept) {
    const auto unpaid = std::ranges::find_if(pending, [](const auto& one) { return !one || !one->Receipt; });
    pending.erase(unpaid == pending.end() ? pending.begin() : unpaid);
  }
}

}  // namespace

void PurchaseHistoryData::AddPurchase(const std::string& trackingId, float price) {
  // Done before the check of the id, so a price counts even without a product name. A price of 0
  // leaves the maximum as it is.
  HighestDollarPurchased = std::max(HighestDollarPurchased, price);
  if (trackingId.empty()) return;
  // Removing the earlier entry first moves a repeated product to the end without pushing out
  // another: a full list of 100 shrinks to 99 and grows back to 100.
  std::erase(PurchaseList, trackingId);
  if (PurchaseList.size() >= MaxPurchasesTracked) PurchaseList.erase(PurchaseList.begin());
  PurchaseList.push_back(trackingId);
}

void PurchaseHistoryData::AddPendingTransaction(std::shared_ptr<IapTransaction> transaction) {
  if (!transaction || transaction->TransactionId.empty()) return;
  // The object is shared with the caller, so a receipt added to it later is visible here too.
  PendingTransactions.push_back(std::move(transaction));
  DropOldest(PendingTransactions, MaxPendingTransactionsTracked);
}

// Unsuccessful transactions are closed as well, but without a delivery.
void PurchaseHistoryData::RecordCompletedTransaction(const std::shared_ptr<IapTransaction>& transaction) {
  if (!transaction || transaction->TransactionId.empty()) return;
  const std::string order = transaction->Receipt ? transaction->Receipt->OrderId : "";
  // This check must come before CloseTransaction, which makes the order count as completed. It
  // keeps a repeated report of the same order from adding its rewards twice.
  if (transaction->WasSuccessful() && !order.empty() && !IsCompleted(order))
    Deliveries.AddPayment(order, transaction->Product->Rewards);
  // Without an order id the transaction's own id is closed. Either one is enough for DropCompleted
  // to find the pending entry.
  CloseTransaction(order.empty() ? transaction->TransactionId : order);
}

void PurchaseHistoryData::CloseTransaction(const std::string& id) {
  if (id.empty()) return;
  // Looks at this list alone and not at IsCompleted, which is already true for an order that was
  // just added to Deliveries.
  if (!ListUtils::Contains(CompletedTransactionIds, id)) CompletedTransactionIds.push_back(id);
  DropCompleted();
}

void PurchaseHistoryData::DropCompleted() {
  std::erase_if(PendingTransactions, [&](const auto& one) {
    return !one || IsCompleted(one->TransactionId) || (one->Receipt && IsCompleted(one->Receipt->OrderId));
  });
}

bool PurchaseHistoryData::IsCompleted(const std::string& id) const {
  // `Deliveries` also contains older orders, because CompletedTransactionIds needs two entries for each
  // purchase.
  return ListUtils::Contains(CompletedTransactionIds, id) || Deliveries.Contains(id);
}

std::shared_ptr<IapTransaction> PurchaseHistoryData::GetTransactionOfOrder(const std::string& orderId) const {
  const auto found = std::ranges::find_if(PendingTransactions, [&](const auto& one) {
    return one && one->Receipt && one->Receipt->OrderId == orderId;
  });
  return found == PendingTransactions.end() ? nullptr : *found;
}

std::shared_ptr<IapTransaction> PurchaseHistoryData::GetRecentTransaction(
    const std::string& internalSku) const {
  // Searches from the back, because the latest transaction is last.
  const auto found =
      std::find_if(PendingTransactions.rbegin(), PendingTransactions.rend(),
                   [&](const auto& one) { return one && one->Product && one->Product->Sku == internalSku; });
  return found == PendingTransactions.rend() ? nullptr : *found;
}

float PurchaseHistoryData::GetDaysSinceLastIapPurchase() const {
  if (TimeOfLastCoinInAppPurchase <= 0) return -1;
  const int64_t passed = TimeUtils::GetTimeNowInMilliseconds() - TimeOfLastCoinInAppPurchase;
  // Dividing as double keeps parts of a day, so 36 hours give 1.5.
  return static_cast<float>(static_cast<double>(passed) / TimeUtils::MILLISECONDS_IN_A_DAY);
}

std::string PurchaseHistoryData::GetLastIapPurchaseDate() const {
  if (GetDaysSinceLastIapPurchase() < 0) return "never";
  // A calendar date can only be made from whole days, so the time of day is cut off.
  const auto day =
      std::chrono::floor<std::chrono::days>(TimeUtils::UnixTimeToDate(TimeOfLastCoinInAppPurchase));
  const std::chrono::year_month_day date(day);
  return fmt::format("{:02}-{:02}-{:04}", static_cast<unsigned>(date.month()),
                     static_cast<unsigned>(date.day()), static_cast<int>(date.year()));
}

std::string PurchaseHistoryData::PrintPurchaseList() const {
  std::string text;
  // Products A and then B give "B,A,".
  for (auto id = PurchaseList.rbegin(); id != PurchaseList.rend(); ++id) text += *id + ",";
  return text;
}

void PurchaseHistoryData::Merge(const PurchaseHistoryData& local, const PurchaseHistoryData& cache,
                                const PurchaseHistoryData& remote) {
  // Built separately and assigned at the end, so the inputs stay intact even if this object is one
  // of them.
  PurchaseHistoryData merged;
  merged.NumberOfCoinIAPPackagesPurchased =
      MergeUtils::MergeInt(local.NumberOfCoinIAPPackagesPurchased, cache.NumberOfCoinIAPPackagesPurchased,
                           remote.NumberOfCoinIAPPackagesPurchased);
  merged.TimeOfLastCoinInAppPurchase =
      MergeUtils::MergeValue(local.TimeOfLastCoinInAppPurchase, cache.TimeOfLastCoinInAppPurchase,
                             remote.TimeOfLastCoinInAppPurchase);
  merged.NumberOfCoinsPurchased = MergeUtils::MergeInt(
      local.NumberOfCoinsPurchased, cache.NumberOfCoinsPurchased, remote.NumberOfCoinsPurchased);
  merged.HighestDollarPurchased =
      std::max({local.HighestDollarPurchased, cache.HighestDollarPurchased, remote.HighestDollarPurchased});
  ListUtils::MergeUniqueLists(merged.PurchaseList, local.PurchaseList, cache.PurchaseList,
                              remote.PurchaseList, MaxPurchasesTracked);
  ListUtils::MergeUniqueLists(merged.CompletedTransactionIds, local.CompletedTransactionIds,
                              cache.CompletedTransactionIds, remote.CompletedTransactionIds,
                              MaxCompletedTransactionsTracked);

  // Deliveries and the completed ids must both be merged before DropCompleted below, which reads
  // them.
  merged.Deliveries = remote.Deliveries;
  merged.Deliveries.Merge(local.Deliveries);

  auto& pending = merged.PendingTransactions;
  std::vector<std::string> taken;
  // The device's transactions come first, since it may know of payments that the server doesn't.
  for (const PurchaseHistoryData* side : {&local, &remote, &cache}) {
    for (const auto& transaction : side->PendingTransactions) {
      // The first side to hold an id wins: if the device and the server both have T1, the device's
      // object is kept. Skipping null here lets the sort read timestamps without a check.
      if (!transaction || ListUtils::Contains(taken, transaction->TransactionId)) continue;
      taken.push_back(transaction->TransactionId);
      pending.push_back(transaction);
    }
  }
  // Restores the order by age that DropOldest and GetRecentTransaction need. Equal timestamps keep
  // the device's transaction in front.
  std::stable_sort(pending.begin(), pending.end(),
                   [](const auto& one, const auto& other) { return one->Timestamp < other->Timestamp; });
  // Removes transactions whose orders the other device has already delivered.
  merged.DropCompleted();
  // Trimmed after the completed ones are gone, so that they don't take up any of the ten places.
  DropOldest(pending, MaxPendingTransactionsTracked);
  *this = std::move(merged);
}

bool PurchaseHistoryData::HasSameValues(const PurchaseHistoryData& other) const {
  return NumberOfCoinIAPPackagesPurchased == other.NumberOfCoinIAPPackagesPurchased &&
         TimeOfLastCoinInAppPurchase == other.TimeOfLastCoinInAppPurchase &&
         NumberOfCoinsPurchased == other.NumberOfCoinsPurchased &&
         std::abs(HighestDollarPurchased - other.HighestDollarPurchased) <= 0.001f &&
         PurchaseList == other.PurchaseList && CompletedTransactionIds == other.CompletedTransactionIds &&
         std::equal(PendingTransactions.begin(), PendingTransactions.end(), other.PendingTransactions.begin(),
                    other.PendingTransactions.end(), [](const auto& one, const auto& two) {
                      // Transactions are compared by id and by whether they have a receipt, so one
                      // that has been paid since counts as a change, while a different timestamp
                      // does not.
                      return one == two || (one && two && one->TransactionId == two->TransactionId &&
                                            one->Receipt.has_value() == two->Receipt.has_value());
                    });
}

// A new field needs an entry here and a line in Merge, which starts from an empty object and would
// otherwise reset it.
void PurchaseHistoryData::Describe(Fields& fields) {
  fields("NumberOfCoinIAPPackagesPurchased", NumberOfCoinIAPPackagesPurchased);
  fields("TimeOfLastCoinInAppPurchase", TimeOfLastCoinInAppPurchase);
  fields("NumberOfCoinsPurchased", NumberOfCoinsPurchased);
  fields("HighestDollarPurchased", HighestDollarPurchased);
  fields("PurchaseList", PurchaseList);
  fields("CompletedTransactionIds", CompletedTransactionIds);
  fields("PendingTransactions", PendingTransactions);
  fields("Deliveries", Deliveries);
}
