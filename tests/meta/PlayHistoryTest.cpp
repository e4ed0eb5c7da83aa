/*
 * Tests how losses, purchases and pending transactions are recorded in the history classes and
 * what is left of them after a merge. Some results are compared as JSON text, so key order and
 * member order count as well as values. The purchase tests fill lists beyond their limits to show
 * which entries go first. A merge takes the local, cache and remote histories and is called on a
 * copy of the remote one, which then holds the result.
 */
#include <gtest/gtest.h>

#include "framework/core/Json.h"
#include "framework/values/TimeUtils.h"
#include "meta/catalogue/NodeProfile.h"
#include "meta/player/HistoryData.h"

namespace {

template <class Node>
Node At(const char* path, int number) {
  Node node;
  node.AttachLocation("main", 1, number, path);
  return node;
}

std::shared_ptr<IapTransaction> Transaction(const std::string& id, int64_t time) {
  auto transaction = std::make_shared<IapTransaction>();
  transaction->TransactionId = id;
  transaction->Timestamp = time;
  return transaction;
}

}  // namespace

TEST(GameHistory, KeepsLossesByTheLevelOfTheNode) {
  GameHistoryData game;
  // An empty path files the node in LinearHistory under a key such as main_1_11; the path "shop"
  // files it in NonLinearHistory as main_1_shop_1.
  const auto level = At<LevelNodeProfile>("", 1);
  const auto gate = At<GateNodeProfile>("", 11);
  const auto shop = At<ShopNodeProfile>("shop", 1);
  const auto lose = [&](const NodeProfile& node, int place) {
    // The result is dereferenced unchecked, so GetLevelHistory must give a usable object even for
    // a place the node lacks, and a loss counted there must not appear in the JSON below.
    ++game.GetLevelHistory(&node, LevelLocation(&node, place))->NumberOfLossesBeforeWinning;
  };
  lose(level, 1);
  lose(gate, 2);
  lose(shop, 2);
  // Levels that the nodes don't have.
  for (int place : {0, 4}) lose(gate, place);
  lose(shop, 3);
  EXPECT_EQ(WriteJson(game.LinearHistory),
            R"({"main_1_1":{"ClassId":"LevelNodeHistoryData","Level":{"NumberOfLossesBeforeWinning":1}},)"
            R"("main_1_11":{"ClassId":"GateHistoryData","Levels":[{"NumberOfLossesBeforeWinning":0},)"
            R"({"NumberOfLossesBeforeWinning":1},{"NumberOfLossesBeforeWinning":0}]}})");
  EXPECT_EQ(WriteJson(game.NonLinearHistory),
            R"({"main_1_shop_1":{"ClassId":"ShopHistoryData","Levels":[{"NumberOfLossesBeforeWinning":0},)"
            R"({"NumberOfLossesBeforeWinning":1}]}})");
  EXPECT_TRUE(game.GetNodeHistory(&gate)->DidPartiallyFailToAttempt());
  EXPECT_FALSE(game.GetNodeHistory(&shop)->DidPartiallyFailToAttempt());
}

TEST(GameHistory, IsMergedNodeByNode) {
  const auto lost = [](int times) {
    auto history = std::make_shared<LevelNodeHistoryData>();
    history->Level.NumberOfLossesBeforeWinning = times;
    return history;
  };
  GameHistoryData local, cache, remote;
  auto gate = GateHistoryData::MakeHistory();
  gate->Levels[1].NumberOfLossesBeforeWinning = 2;
  local.LinearHistory = {{"a", lost(3)}, {"became a gate", lost(7)}, {"became a shop", lost(1)}};
  cache.LinearHistory = {{"a", lost(1)}};
  remote.LinearHistory = {{"b", lost(5)},
                          {"a", lost(2)},
                          {"became a gate", gate},
                          {"became a shop", ShopHistoryData::MakeHistory()}};
  GameHistoryData merged = remote;
  // For "a" the local gain is added to the remote count: 2 + (3 - 1) = 4. The seven local losses
  // don't touch the remote gate, because the node's type has changed. The fresh shop history
  // doesn't reach the result at all.
  merged.Merge(local, cache, remote);
  EXPECT_EQ(merged.LinearHistory.Keys(), (std::vector<std::string>{"a", "became a gate", "b"}));
  EXPECT_TRUE(merged.LinearHistory.Get("a")->IsEqual(lost(4).get()));
  EXPECT_TRUE(merged.LinearHistory.Get("became a gate")->IsEqual(gate.get()));
  EXPECT_TRUE(merged.LinearHistory.Get("b")->IsEqual(lost(5).get()));
}

TEST(PurchaseHistory, KeepsTheLatestPurchases) {
  PurchaseHistoryData history;
  // Ids 0 to 100 are one too many, so 0 drops out. Adding 50 again moves it to the end; storing it
  // twice would push out 1 too.
  for (int i = 0; i < 101; ++i) history.AddPurchase(std::to_string(i), 4.99f);
  history.AddPurchase("50", 0);
  EXPECT_EQ(history.PurchaseList.size(), 100u);
  EXPECT_EQ(history.PurchaseList.front(), "1");
  EXPECT_EQ(history.PrintPurchaseList().substr(0, 7), "50,100,");
  EXPECT_EQ(history.HighestDollarPurchased, 4.99f);

  EXPECT_EQ(history.GetLastIapPurchaseDate(), "never");
  // The clock is shared by the whole process, so the old one is kept and put back at the end. One
  // and a half days before this fixed time is still November 13.
  const auto clock = TimeUtils::Source.exchange(+[]() -> int64_t { return 1'700'000'000'000; });
  history.TimeOfLastCoinInAppPurchase = 1'700'000'000'000 - 3 * TimeUtils::MILLISECONDS_IN_A_DAY / 2;
  EXPECT_FLOAT_EQ(history.GetDaysSinceLastIapPurchase(), 1.5f);
  EXPECT_EQ(history.GetLastIapPurchaseDate(), "11-13-2023");
  TimeUtils::Source = clock;
}

TEST(PurchaseHistory, MergesPendingPurchases) {
  PurchaseHistoryData local, cache, remote;
  for (int i = 0; i < 11; ++i) local.AddPendingTransaction(Transaction("l" + std::to_string(i), 100 + i));
  EXPECT_EQ(local.PendingTransactions.front()->TransactionId, "l1");
  // This holds its own pointer to l4, so it stays valid whatever recording does to the list.
  const auto done = local.PendingTransactions[3];
  local.RecordCompletedTransaction(done);
  local.RecordCompletedTransaction(done);
  EXPECT_EQ(local.CompletedTransactionIds, std::vector<std::string>{"l4"});
  remote.PendingTransactions = {Transaction("r1", 1), Transaction("l4", 104), Transaction("r2", 200)};
  PurchaseHistoryData merged = remote;
  merged.Merge(local, cache, remote);
  ASSERT_EQ(merged.PendingTransactions.size(), 10u);
  // Without the completed l4, eleven transactions remain for ten places, and r1 goes because its
  // time is the oldest. Had l4 come back from the remote list, l1 would have been dropped too.
  EXPECT_EQ(merged.PendingTransactions.front()->TransactionId, "l1");
  EXPECT_EQ(merged.PendingTransactions.back()->TransactionId, "r2");

  // Paid ones stay longest.
  merged.PendingTransactions.front()->Receipt.emplace();
  // Nine additions are just enough to push out the nine entries without a receipt.
  for (int i = 0; i < 9; ++i) merged.AddPendingTransaction(Transaction("m" + std::to_string(i), 300 + i));
  EXPECT_EQ(merged.PendingTransactions.front()->TransactionId, "l1");
}

// The list of completed ids is too short for all orders.
TEST(PurchaseHistory, RecognisesEachDeliveredOrder) {
  PurchaseHistoryData local, cache, remote;
  constexpr int orders = PurchaseHistoryData::MaxCompletedTransactionsTracked + 1;
  for (int i = 0; i < orders; ++i) {
    // The transactions share one id, so only the number in the receipt tells the orders apart.
    const auto paid = Transaction("transaction", i);
    paid->Product = std::make_shared<Product>();
    paid->Receipt = IapReceipt{std::to_string(i), {}, {}};
    paid->IsPaid = true;
    local.RecordCompletedTransaction(paid);
  }
  PurchaseHistoryData merged = remote;
  merged.Merge(local, cache, remote);
  for (int i = 0; i < orders; ++i) EXPECT_TRUE(merged.IsCompleted(std::to_string(i))) << i;
}
