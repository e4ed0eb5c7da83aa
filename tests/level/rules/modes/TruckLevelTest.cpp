/*
 * Tests the truck mode on a small board where one swap clears the road between truck and house,
 * and moves a crow by hand. StartLevel builds the session itself instead of using ModeLevel,
 * because the session needs a factory that knows the mode's elements. Show then skips the pauses
 * up to the next sequence that wants an answer.
 */
#include <gmock/gmock.h>

#include "level/engine/session/LevelLimitModule.h"
#include "level/match3/lifecycle/SinglePostEventsOnBoardMechanic.h"
#include "level/rules/RulesLevel.h"
#include "level/rules/elements/Truck.h"
#include "level/rules/modes/ModeLevel.h"
#include "level/rules/modes/TruckinLevelSession.h"
#include "level/rules/modes/TruckinSessionProfile.h"

namespace {

class TruckBoardFactory : public RulesBoardFactory {
 public:
  TruckBoardFactory() {
    ElementFactory->Add<House>();
    ElementFactory->Add<Truck>();
    ElementFactory->Add<Crow>();
    ElementFactory->AddWithConfig<Road>({std::make_shared<ParallelDirectionConfiguration>(
        MakeBaseBoardLayout(Point(9, 8))->GetParallelSectionedMatchDirections())});
    // Comes after all the elements are added, so that they are part of what is built.
    ElementFactory->Build();
  }
};

/// A truck above a road with a house below. Swapping the third and the fourth piece of the middle row clears
/// the road.
std::unique_ptr<PlayLevel> StartLevel(const std::string& road) {
  auto profile = std::make_shared<TruckinSessionProfile>();
  profile->Moves = 1;
  // Unlike MakeModeBoard, this keeps the letters as the match values.
  profile->Board = MakeTextBoardProfile({"GP.YGP",  //
                                         "RRBRGB",  //
                                         "GP.PYG"});
  AddToCell(*profile->Board, {2, 2}, "element_cell_truck");
  VariantMap direction;
  direction.Set("direction", road);
  // The road shares its cell with the blue piece. Swapping that piece with the red one at (1, 3)
  // turns the row into RRRBGB, and the match at columns 0 to 2 covers the road.
  AddToCell(*profile->Board, {1, 2}, "element_cell_road", direction);
  AddToCell(*profile->Board, {0, 2}, "element_cell_house");
  auto session = std::make_shared<TruckinLevelSession>(std::make_shared<TruckBoardFactory>());
  session->Create(profile->GetSetup(), std::make_shared<KQLevelAdditions>(), 1);
  auto level = std::make_unique<PlayLevel>(std::move(session));
  level->Load(nullptr, profile, std::make_shared<KQRequiredLevelDataProfile>());
  level->Start();
  return level;
}

std::string Show(PlayLevel& level) {
  for (;;) {
    // Takes a copy of the name, since leaving the sequence changes the list it comes from. At
    // least one sequence must be active.
    const std::string waiting = level.Routine->GetAllActiveSequenceIDs().back();
    if (waiting != "GAME_DELAY" && waiting != "BLOCK_INPUT") return waiting;
    level.ExitSequence(waiting);
  }
}

}  // namespace

TEST(TruckLevel, IsWonWhenTheRoadLeadsHomeAndLostWhenTheMovesEndBefore) {
  for (const bool leadsHome : {true, false}) {
    const auto level = StartLevel(leadsHome ? "straight-vertical" : "straight-horizontal");
    ASSERT_EQ(Show(*level), "PLAYER_INPUT");
    level->Swap({1, 2}, {1, 3});
    // A horizontal road doesn't join the truck to the house below, so the only move is spent
    // without a win. The level then waits for an answer, and COMPLETE follows in both cases; the
    // summary tells a win from a loss.
    if (!leadsHome) {
      ASSERT_EQ(Show(*level), "INSERT_COIN_OR_LOSE");
      level->Input(std::make_shared<ContinueGameEvent>());
    }
    ASSERT_EQ(Show(*level), "COMPLETE");
    const auto summary = level->Take<GameSummaryUpdate>();
    ASSERT_EQ(summary.size(), 1u);
    EXPECT_EQ(summary[0]->HasWon, leadsHome);
  }
}

TEST(TruckLevel, RepeatsItsPackagesFromTheSeed) {
  std::string plays[2];
  for (std::string& packages : plays) {
    const auto level = StartLevel("straight-vertical");
    Show(*level);
    level->Swap({1, 2}, {1, 3});
    Show(*level);
    packages = level->TakeJson();
  }
  // Two empty texts would be equal as well, so the comparison needs this check.
  EXPECT_FALSE(plays[0].empty());
  EXPECT_TRUE(plays[0] == plays[1]);
}

TEST(TruckLevel, ACrowWalksToTheTruckAndStealsAMove) {
  const auto level = StartLevel("straight-vertical");
  ASSERT_EQ(Show(*level), "PLAYER_INPUT");
  auto& board = *level->Session->GetCommunicator<MatchThreeBoardCommunicator>();
  const auto& moves = *level->Session->GetCommunicator<MoveLimitCommunicator>();
  const auto crow = board.Layout().Make<Crow>();
  Cell& start = *board.CellRelationships().GetCellForPosition(CellPosition{2, 4});
  // The tile makes room for the crow. When one is found here again after the first step, it must
  // be the neighbour that changed places.
  start.RemoveElement<Tile>();
  start.AddElement(crow);
  LevelMechanicSequence sequence;
  sequence.SetSession(level->Session.get(), nullptr);
  // Sends the event straight to the crow without a swap by the player, so a lost move can only be
  // the crow's doing.
  const auto walk = [&] {
    crow->ReactToMechanicEvent(std::make_shared<PostResponseEvent>(), level->Session->GetCommunication(),
                               &sequence);
  };
  walk();
  ASSERT_TRUE(crow->ParentCell);
  EXPECT_EQ(crow->ParentCell->GetPosition(), (CellPosition{2, 3}));
  EXPECT_TRUE(start.GetElement<Tile>()) << "the two have changed places";
  EXPECT_EQ(moves.GetMoves(), 1);
  // From (2, 3) the crow is next to the truck at (2, 2). This step takes it off the board and the
  // moves drop from 1 to 0.
  walk();
  EXPECT_FALSE(crow->ParentCell);
  EXPECT_EQ(moves.GetMoves(), 0);
}
