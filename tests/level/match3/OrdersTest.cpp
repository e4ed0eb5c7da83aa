/*
 * Plays the mechanics that serve customers' orders one at a time, without running the whole level.
 * OrdersPlay fills an OrderModule with customers, hands it to a session and puts six mechanics
 * into a sequence, yet keeps them as members so that tests can call Act() on them directly. The
 * usual path is Queue, which gives out places, then Delivery through Clear, then Complete, which
 * frees a place. Packages pile up until they are taken, so tests discard old ones before a step
 * they want to check.
 */
#include <gmock/gmock.h>

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/session/TestSession.h"
#include "level/match3/NoScore.h"
#include "level/match3/stages/OrderModule.h"
#include "level/match3/stages/OrderQueueMechanic.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A session with the given customers, who all order red pieces. "Guest" has no preset.
struct OrdersPlay {
  explicit OrdersPlay(const std::vector<std::pair<std::string, int>>& customers) {
    auto presets = std::make_shared<CustomerPresetsProfile>();
    for (const char* name : {"Ada", "Bo", "Cy", "Di", "Ed"}) {
      auto preset = std::make_shared<CustomerPreset>();
      preset->CharacterName = std::string("character-") + name;
      preset->ElementName = "red";
      preset->MaxIgnoredTurnsBeforeCustomerTaunt = 2;
      presets->AddCustomerPreset(name, preset);
    }
    // The loop below covers only names with a preset, so Guest's order is entered by hand.
    OrderedMap<std::string, std::string> orders{{"Guest", "red"}};
    for (const auto& [name, preset] : presets->Customers) orders.Set(name, preset->ElementName);
    const ElementSet red({ElementOption("element_cell_tile", {"match_R"})});
    // The 3 is the number of places, numbered 0 to 2.
    Orders =
        std::make_shared<OrderModule>(presets, 3, orders, OrderedMap<std::string, ElementSet>{{"red", red}});
    for (const auto& [name, amount] : customers) Orders->AddCustomerOrder(name, amount);
    Play.emplace(TestSession::Make([this](TestSession& session) {
      session.AddCommunicator<MatchThreeBoardCommunicator>();
      session.AddCommunicator<ScoreCommunicator>()->AddModule(std::make_shared<NoScore>());
      session.AddCommunicator<InitialCellTouchInputCommunicator>();
      session.AddCommunicator<StageCommunicator>()->AddModule(Orders);
      auto sequence = std::make_shared<LevelMechanicSequence>();
      sequence->AddMechanic(Queue);
      sequence->AddMechanic(Delivery);
      sequence->AddMechanic(Complete);
      sequence->AddMechanic(Taunt);
      sequence->AddMechanic(Touch);
      sequence->AddMechanic(Limit);
      session.AddSequence(sequence);
    }));
  }

  /// Clears a piece of that colour. Returns whether a customer received it.
  bool Clear(char colour, const std::string& id) {
    auto clear = std::make_shared<ElementClear>();
    clear->PreviousCellElement = clear->AfterClearElement = MakeTile(colour);
    clear->Pos = CellPosition{0, 0};
    clear->UniqueId = id;
    auto& board = *Play->Session->GetCommunicator<MatchThreeBoardCommunicator>();
    // Replaces earlier clears, so a call offers exactly one piece. Its id comes back as
    // CompletionDeliveryId when that piece completes an order.
    board.ClearQueue.assign({clear});
    return Delivery->Act();
  }
  CellElementPtr MakeTile(char colour) {
    CellElementPtr tile = Factory.ElementFactory->Make("element_cell_tile");
    tile->LoadVariants({{"match", std::string(1, colour)}});
    tile->RebuildVariantIds();
    return tile;
  }
  /// Takes the customers in the packages, as "name@place".
  std::vector<std::string> TakeCustomerUpdates() {
    std::vector<std::string> news;
    for (const auto& package : Play->Take<CustomerUpdatePackage>()) {
      // A slot of -1 stands for a customer who is announced but has no place yet.
      news.push_back(package->Customer->Name + "@" + std::to_string(package->Customer->CurrentSlot));
    }
    return news;
  }

  TextBoardFactory Factory;
  std::shared_ptr<OrderModule> Orders;
  std::shared_ptr<OrderQueueMechanic> Queue = std::make_shared<OrderQueueMechanic>();
  std::shared_ptr<OrderDeliveryMechanic> Delivery = std::make_shared<OrderDeliveryMechanic>();
  std::shared_ptr<OrderCompleteMechanic> Complete = std::make_shared<OrderCompleteMechanic>();
  std::shared_ptr<CustomerTauntMechanic> Taunt = std::make_shared<CustomerTauntMechanic>();
  std::shared_ptr<ReactToFirstTouchMechanic> Touch = std::make_shared<ReactToFirstTouchMechanic>();
  std::shared_ptr<CustomerLimitCheckMechanic> Limit = std::make_shared<CustomerLimitCheckMechanic>();
  // Optional because the session is made in the constructor body, after Orders is filled.
  std::optional<PlayLevel> Play;
};

TEST(Orders, CustomersTakeTheFreePlacesAndTheNextOneIsAnnouncedOnce) {
  OrdersPlay alone({{"Ada", 1}});
  alone.Queue->Act();
  // A lone customer gets the middle of the three places.
  EXPECT_THAT(alone.TakeCustomerUpdates(), ElementsAre("Ada@1"));

  OrdersPlay play({{"Ada", 3}, {"Bo", 1}, {"Cy", 3}, {"Di", 3}, {"Ed", 3}});
  play.Queue->Act();
  // Three customers fill the places and Di is announced as next; Ed, further back, isn't mentioned
  // until Di moves up.
  EXPECT_THAT(play.TakeCustomerUpdates(), ElementsAre("Ada@0", "Bo@1", "Cy@2", "Di@-1"));
  play.Queue->Act();
  EXPECT_THAT(play.TakeCustomerUpdates(), IsEmpty());
  // Bo needs only one piece and so gets this one, which lets Complete free place 1 for Di.
  EXPECT_TRUE(play.Clear('R', "clear"));
  EXPECT_TRUE(play.Complete->Act());
  // Drops what completion sent, so the next check sees only the queue's packages.
  play.TakeCustomerUpdates();
  play.Queue->Act();
  EXPECT_THAT(play.TakeCustomerUpdates(), ElementsAre("Di@1", "Ed@-1"));
}

TEST(Orders, PiecesGoToTheCustomerWhoNeedsTheFewest) {
  OrdersPlay play({{"Ada", 2}, {"Bo", 1}});
  play.Queue->Act();
  EXPECT_FALSE(play.Clear('G', "green"));
  EXPECT_FALSE(play.Complete->Act());
  play.Play->TakePackages();
  EXPECT_TRUE(play.Clear('R', "red"));
  const auto delivery = play.Play->Take<ItemDeliveryUpdatePackage>();
  ASSERT_EQ(delivery.size(), 1u);
  EXPECT_EQ(delivery[0]->Customer->Name, "Bo");
  // One of three ordered pieces, 2 for Ada and 1 for Bo, has been delivered.
  EXPECT_FLOAT_EQ(play.Orders->GetGoalProgress(), 1.0f / 3);
  ASSERT_TRUE(play.Complete->Act());
  EXPECT_EQ(play.Orders->CompletedCustomers.at(0)->CompletionDeliveryId, "red");
  EXPECT_FALSE(play.Orders->IsGoalComplete());
  EXPECT_TRUE(play.Clear('R', "red2") && play.Clear('R', "red3"));
  EXPECT_FALSE(play.Clear('R', "red4"));
  // The goal counts as reached on delivery; Complete hasn't run for Ada.
  EXPECT_TRUE(play.Orders->IsGoalComplete());
}

TEST(Orders, IgnoredCustomersTaunt) {
  OrdersPlay play({{"Ada", 9}, {"Guest", 9}});
  play.Queue->Act();
  play.TakeCustomerUpdates();
  std::vector<size_t> taunts;
  for (int turn = 1; turn <= 6; ++turn) {
    // The preset's limit is 2, so turns 1 and 2 without a piece lead to a taunt on turn 2. The red
    // piece keeps turn 3 from counting, and turns 4 and 5 then lead to the next taunt.
    if (turn == 3) play.Clear('R', "red");
    play.Taunt->Act();
    taunts.push_back(play.TakeCustomerUpdates().size());
  }
  EXPECT_THAT(taunts, ElementsAre(0u, 1u, 0u, 0u, 1u, 0u));
}

TEST(Orders, CustomersLookUpWhenTheirPieceIsTouched) {
  OrdersPlay play({{"Ada", 9}, {"Bo", 9}});
  play.Queue->Act();
  play.TakeCustomerUpdates();
  TextBoard board({"RG"});
  auto& touch = *play.Play->Session->GetCommunicator<InitialCellTouchInputCommunicator>();
  touch.TouchCell = board.At(0, 0).Copy();
  // Act() reports false although both customers get an update, so its result can't tell whether
  // somebody looked up.
  EXPECT_FALSE(play.Touch->Act());
  EXPECT_THAT(play.TakeCustomerUpdates(), ElementsAre("Ada@0", "Bo@1"));
  touch.TouchCell = board.At(0, 1).Copy();
  play.Touch->Act();
  play.Touch->Act();
  EXPECT_THAT(play.TakeCustomerUpdates(), IsEmpty());
}

TEST(Orders, WhatIsLackingIsToldOnlyWhenNobodyWaits) {
  for (const size_t count : {3u, 4u}) {
    OrdersPlay play({{"Ada", 2}, {"Guest", 3}, {"Cy", 4}});
    if (count == 4) play.Orders->AddCustomerOrder("Di", 1);
    play.Queue->Act();
    play.Limit->SendLimitPackage();
    const auto limit = play.Play->Take<CustomerLimitCheckMechanic::CharacterLimitReachedUpdate>();
    ASSERT_EQ(limit.size(), 1u);
    std::vector<std::string> characters;
    for (const auto& progress : limit[0]->LeftoverProgress) {
      characters.push_back(progress.Character + std::to_string(progress.Leftover));
    }
    // With three customers all have places and each leftover is listed; Guest has no preset, hence
    // no character name before the 3. With four, Di waits without a place and the list is empty,
    // though the package is still sent.
    if (count == 3) {
      EXPECT_THAT(characters, ElementsAre("character-Ada2", "3", "character-Cy4"));
    } else {
      EXPECT_THAT(characters, IsEmpty());
    }
  }
}

}  // namespace
