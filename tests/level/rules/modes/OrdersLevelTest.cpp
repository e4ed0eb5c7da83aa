/*
 * Plays levels in which customers order pieces by colour and checks who is seated, what is
 * delivered and how the level ends. MakeProfile lists the customers in the order given, and their
 * names lead through OrderPresets to the elements they want. The tests empty the package list
 * before the swap, so what they read afterwards comes from that move.
 */
#include <gmock/gmock.h>

#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "level/rules/modes/ModeLevel.h"

namespace {

std::shared_ptr<FulfillOrdersSessionProfile> MakeProfile(
    const std::vector<std::string>& rows, const std::vector<std::pair<std::string, int>>& orders) {
  auto profile = std::make_shared<FulfillOrdersSessionProfile>();
  profile->SetBoardProfile(MakeModeBoard(rows));
  for (const auto& [name, amount] : orders) {
    auto customer = std::make_shared<OrderingCustomerProfile>();
    customer->CustomerName = name;
    customer->AmountRequested = amount;
    profile->Customers.push_back(customer);
  }
  return profile;
}

// The keys have to equal the customer names passed to MakeProfile, since the name is what links a
// customer to an element set.
const auto OrderPresets =
    MakePresets({{"RED", "element_cell_tile!match_RED"}, {"BLU", "element_cell_tile!match_BLU"}});

}  // namespace

TEST(OrdersLevel, IsWonWhenTheOnlyCustomerHasThreeRedPieces) {
  ModeLevel level(MakeProfile(OneRedMatch, {{"RED", 3}}), OrderPresets);
  ASSERT_EQ(level.Show(), "PLAYER_INPUT");
  EXPECT_EQ(level.Orders().ActiveCustomers.at(0)->CurrentSlot, 1) << "a single customer stands in the middle";
  level.TakePackages();
  level.Swap({1, 2}, {0, 2});
  while (level.Show() == "PLAYER_INPUT") FAIL() << "the level goes on";

  std::vector<std::shared_ptr<ItemDeliveryUpdatePackage>> deliveries;
  std::shared_ptr<GameSummaryUpdate> summary;
  int departedCustomers = 0;
  int matchScore = 0;
  for (const auto& tree : level.TakePackages()) {
    // Packages arrive as trees, so each tree is flattened to find deliveries and scores nested in
    // other packages.
    for (const auto& package : SessionResponder::GetAllIndividualPackages(tree)) {
      if (As<ItemDeliveryUpdatePackage>(package.get())) {
        deliveries.push_back(std::static_pointer_cast<ItemDeliveryUpdatePackage>(package));
      } else if (const auto* score = As<ScorePackage>(package.get()); score && matchScore == 0) {
        // Keeps the first score that isn't 0; later ones, such as those for deliveries, must not
        // replace it.
        matchScore = score->Points;
      } else if (As<GameSummaryUpdate>(package.get())) {
        summary = std::static_pointer_cast<GameSummaryUpdate>(package);
      }
      departedCustomers += As<CustomerLeaveUpdatePackage>(package.get()) != nullptr;
    }
  }
  // Stops the test here if the count is wrong, because the lines below index the list. Of the
  // three deliveries only the first carries an element, so code that handles them must expect
  // null.
  ASSERT_EQ(deliveries.size(), 3u);
  ASSERT_TRUE(deliveries[0]->DeliveredElement);
  EXPECT_EQ(deliveries[0]->DeliveredElement->UniqueId(), -1);
  EXPECT_FALSE(deliveries[1]->DeliveredElement);
  EXPECT_FALSE(deliveries[2]->DeliveredElement);
  EXPECT_EQ(departedCustomers, 1);
  EXPECT_EQ(matchScore, 50);
  ASSERT_TRUE(summary);
  EXPECT_TRUE(summary->HasWon);
}

TEST(OrdersLevel, SeatsTheNextCustomerInTheTurnAfterOneLeft) {
  // Three customers are seated and the fourth waits. The match fills the order for 3 red pieces in
  // slot 0, so the fourth, recognised by its amount of 5, takes that slot.
  ModeLevel level(MakeProfile(OneRedMatch, {{"RED", 3}, {"BLU", 2}, {"BLU", 3}, {"RED", 5}}), OrderPresets);
  ASSERT_EQ(level.Show(), "PLAYER_INPUT");
  EXPECT_EQ(level.Orders().WaitingCustomers.size(), 1u);
  level.TakePackages();
  level.Swap({1, 2}, {0, 2});
  level.Show();
  const auto entered = level.Take<CustomerEnterUpdatePackage>();
  ASSERT_EQ(entered.size(), 1u);
  EXPECT_EQ(entered[0]->Customer->Order.Amount, 5);
  EXPECT_EQ(entered[0]->Customer->CurrentSlot, 0);
  EXPECT_TRUE(level.Orders().WaitingCustomers.empty());
}
