/*
 * Plays one fixed red match in the collecting and the unpacking mode and checks the order, the
 * score and the sequence in which the play stops. The tests pass a profile and preset data to
 * ModeLevel, which loads and starts the session, and then let PlayTheRedMatch make the move.
 */
#include <gmock/gmock.h>

#include "level/engine/session/ScoreModule.h"
#include "level/rules/modes/CollectionSessionProfile.h"
#include "level/rules/modes/ModeLevel.h"
#include "level/rules/modes/UnpackingSessionProfile.h"

namespace {

// The first Show brings the started level to its input; the second returns the sequence it stops
// in after the move. The board needs red pieces at (0, 0), (0, 1) and (1, 2).
std::string PlayTheRedMatch(ModeLevel& level) {
  level.Show();
  level.Swap({1, 2}, {0, 2});
  return level.Show();
}

}  // namespace

TEST(CollectionLevel, RequiresEveryLayerOnTheBoard) {
  const auto data = MakePresets({{"Brindle Customer", "element_cell_underlay-collectable"}});
  const auto makeLevel = [](int layers, int moves) {
    auto level = std::make_shared<CollectionSessionProfile>();
    level->SetBoardProfile(MakeModeBoard(OneRedMatch));
    // The order adds up layers, which count from 0: layers 0, 0, 0 give 1 + 1 + 1 = 3, and 2, 0, 0
    // give 3 + 1 + 1 = 5. The match takes one from each cell, so 5 - 3 = 2 remain.
    for (int column : {0, 1, 2})
      AddToCell(*level->Board, {0, column}, "element_cell_underlay-collectable",
                {{"layer", column == 0 ? layers : 0}});
    level->Moves = moves;
    return level;
  };
  ModeLevel won(makeLevel(0, 5), data);
  EXPECT_EQ(won.Orders().ActiveCustomers.at(0)->Order.Amount, 3);
  EXPECT_EQ(PlayTheRedMatch(won), "COMPLETE");
  ModeLevel lost(makeLevel(2, 1), data);
  EXPECT_EQ(lost.Orders().ActiveCustomers.at(0)->Order.Amount, 5);
  EXPECT_EQ(PlayTheRedMatch(lost), "INSERT_COIN_OR_LOSE");
  EXPECT_EQ(lost.Orders().ActiveCustomers.at(0)->Order.GetAmountNeeded(), 2);
}

TEST(UnpackingLevel, GoalDeliveriesScoreMoreThanOthers) {
  /// Difference in the score between two plays: each delivery of this element counts 1000 points in one and
  /// nothing in the other.
  const auto gain = [](const char* delivered) {
    int scores[2];
    // The number is both the index into the scores and the factor for the points. The two plays
    // are otherwise set up alike, so the subtraction leaves what the deliveries added.
    for (const int worth : {0, 1}) {
      const auto data = MakePresets({{"Pell-LastBoxLevelTypeOnly", "element_cell_box!layer_0"},
                                     {"ann", "element_cell_tile!match_RED"}});
      data->ScoreRules.DeliveryScoresByElementSetKey.Set(delivered, 1000 * worth);
      auto level = std::make_shared<UnpackingSessionProfile>();
      level->SetBoardProfile(MakeModeBoard({"GPYGPY",  //
                                            "..RYGP",  //
                                            "RRPGYG"}));
      for (int column : {0, 1}) AddToCell(*level->Board, {1, column}, "element_cell_box", {{"layer", 0}});
      level->Customers.push_back(std::make_shared<OrderingCustomerProfile>());
      level->Customers.back()->CustomerName = "ann";
      level->Customers.back()->AmountRequested = 3;
      level->Moves = 5;
      ModeLevel play(level, data);
      PlayTheRedMatch(play);
      scores[worth] = play.Session->GetCommunicator<ScoreCommunicator>()->GetCurrentScore();
    }
    return scores[1] - scores[0];
  };
  EXPECT_GE(gain("element_cell_box"), 2000);
  // The customer's red tiles are not the goal of this mode, so their 1000 points must not show.
  EXPECT_EQ(gain("element_cell_tile"), 0);
}

TEST(UnpackingLevel, DeliversTheLastLayerOfEachBox) {
  const auto data = MakePresets({{"Pell-LastBoxLevelTypeOnly", "element_cell_box!layer_0"}});
  const auto makeLevel = [](int layers, int moves) {
    auto level = std::make_shared<UnpackingSessionProfile>();
    level->SetBoardProfile(MakeModeBoard({"GPYGPY",  //
                                          "..RYGP",  //
                                          "RRPGYG"}));
    // This order counts boxes, not layers: layers 1 and 0 still give 2. The match delivers the
    // second box and takes one layer off the first, so 1 is still needed.
    for (int column : {0, 1})
      AddToCell(*level->Board, {1, column}, "element_cell_box", {{"layer", column == 0 ? layers : 0}});
    level->Moves = moves;
    return level;
  };
  ModeLevel won(makeLevel(0, 5), data);
  EXPECT_EQ(PlayTheRedMatch(won), "COMPLETE");
  ModeLevel lost(makeLevel(1, 1), data);
  EXPECT_EQ(PlayTheRedMatch(lost), "INSERT_COIN_OR_LOSE");
  EXPECT_EQ(lost.Orders().ActiveCustomers.at(0)->Order.Amount, 2);
  EXPECT_EQ(lost.Orders().ActiveCustomers.at(0)->Order.GetAmountNeeded(), 1);
}
