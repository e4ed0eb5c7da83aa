#include <gmock/gmock.h>

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/session/ScorePackage.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/match3/stages/CustomerUpdatePackage.h"
#include "level/match3/stages/OrderModule.h"
#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "level/rules/modes/UnattendedPlay.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"

namespace {

std::shared_ptr<KQRequiredLevelDataProfile> MakePresets() {
  auto data = std::make_shared<KQRequiredLevelDataProfile>();
  for (const char* colour : {"RED", "BLU"}) {
    data->ElementPresets.AddPreset(
        colour, ElementSet({ElementOption("element_cell_tile", {std::string("match_") + colour})}));
    auto preset = std::make_shared<CustomerPreset>();
    preset->ElementName = colour;
    data->CustomerPresets.AddCustomerPreset(colour, preset);
  }
  return data;
}

/// A level without refill. Colours by their first letters.
class OrdersLevel : public PlayLevel {
 public:
  OrdersLevel(const std::vector<std::string>& rows, const std::vector<std::pair<std::string, int>>& orders)
      : OrdersLevel(MakeProfile(rows, orders)) {}

  std::string Show() {
    for (;;) {
      const std::string waiting = Routine->GetAllActiveSequenceIDs().back();
      if (waiting != "GAME_DELAY" && waiting != "BLOCK_INPUT") return waiting;
      ExitSequence(waiting);
    }
  }
  OrderModule& Orders() { return *Session->GetCommunicator<StageCommunicator>()->GetModuleAs<OrderModule>(); }

 private:
  explicit OrdersLevel(const std::shared_ptr<FulfillOrdersSessionProfile>& profile)
      : PlayLevel(MakeLevelSession(*profile, std::make_shared<KQLevelAdditions>(), 1)) {
    Load(nullptr, profile, MakePresets());
    Start();
  }
  static std::shared_ptr<FulfillOrdersSessionProfile> MakeProfile(
      const std::vector<std::string>& rows, const std::vector<std::pair<std::string, int>>& orders) {
    const std::map<std::string, std::string> colours = {{"R", "RED"}, {"B", "BLU"}, {"G", "GRN"},
                                                        {"P", "PRP"}, {"Y", "YLW"}, {"O", "ORG"}};
    auto profile = std::make_shared<FulfillOrdersSessionProfile>();
    auto board = MakeTextBoardProfile(rows);
    for (const auto& cell : board->Cells) {
      for (const auto& element : cell->ElementExports) {
        const std::string letter = *element->VariantObjects.Find("match")->As<std::string>();
        element->VariantObjects.Set("match", colours.at(letter));
      }
    }
    profile->SetBoardProfile(board);
    for (const auto& [name, amount] : orders) {
      auto customer = std::make_shared<OrderingCustomerProfile>();
      customer->CustomerName = name;
      customer->AmountRequested = amount;
      profile->Customers.push_back(customer);
    }
    return profile;
  }
};

const std::vector<std::string> oneRedMatch = {"GPYGPY",  //
                                              "YGRYGP",  //
                                              "RRPGYG"};

}  // namespace

TEST(OrdersLevel, IsWonWhenTheOnlyCustomerHasThreeRedPieces) {
  OrdersLevel level(oneRedMatch, {{"RED", 3}});
  ASSERT_EQ(level.Show(), "PLAYER_INPUT");
  EXPECT_EQ(level.Orders().ActiveCustomers.at(0)->CurrentSlot, 1) << "a single customer stands in the middle";
  level.TakePackages();
  level.Swap({1, 2}, {0, 2});
  while (level.Show() == "PLAYER_INPUT") FAIL() << "the level goes on";

  std::vector<std::shared_ptr<ItemDeliveryUpdatePackage>> deliveries;
  std::shared_ptr<GameSummaryUpdate> summary;
  int customersWhoLeft = 0;
  int matchScore = 0;
  for (const auto& tree : level.TakePackages()) {
    for (const auto& package : SessionResponder::GetAllIndividualPackages(tree)) {
      if (As<ItemDeliveryUpdatePackage>(package.get())) {
        deliveries.push_back(std::static_pointer_cast<ItemDeliveryUpdatePackage>(package));
      } else if (const auto* score = As<ScorePackage>(package.get()); score && matchScore == 0) {
        matchScore = score->Points;
      } else if (As<GameSummaryUpdate>(package.get())) {
        summary = std::static_pointer_cast<GameSummaryUpdate>(package);
      }
      customersWhoLeft += As<CustomerLeaveUpdatePackage>(package.get()) != nullptr;
    }
  }
  ASSERT_EQ(deliveries.size(), 3u);
  ASSERT_TRUE(deliveries[0]->DeliveredElement);
  EXPECT_EQ(deliveries[0]->DeliveredElement->UniqueId(), -1);
  EXPECT_FALSE(deliveries[1]->DeliveredElement);
  EXPECT_FALSE(deliveries[2]->DeliveredElement);
  EXPECT_EQ(customersWhoLeft, 1);
  EXPECT_EQ(matchScore, 50);
  ASSERT_TRUE(summary);
  EXPECT_TRUE(summary->HasWon);
}

TEST(OrdersLevel, SeatsTheNextCustomerInTheTurnAfterOneLeft) {
  OrdersLevel level(oneRedMatch, {{"RED", 3}, {"BLU", 2}, {"BLU", 3}, {"RED", 5}});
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
