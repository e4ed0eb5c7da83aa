/*
 * Plays whole levels with the automated player and checks its choices, then checks how dynamic
 * difficulty steers the colours of new pieces. The helpers build order levels whose customers all
 * want red, either small ones with a known match or long ones that last until the moves run out.
 * Most checks read the packages that the level gathered during play, while the scores and the
 * weights for orders are asked for directly. The settings of the automation are shared by the
 * whole process, so a test that changes them has to restore them.
 */
#include <gmock/gmock.h>

#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/rules/ai/AiAverageMoveScorer.h"
#include "level/rules/ai/KQPlayerAiResponder.h"
#include "level/rules/difficulty/CascadeDynamicExtension.h"
#include "level/rules/difficulty/DynamicDifficultyWorker.h"
#include "level/rules/files/KQUpdatePackageConvertor.h"
#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "level/rules/modes/ModeLevel.h"
#include "level/rules/session/EditorToolsSessionResponder.h"

namespace {

// The key is the customer name that MakeOrders uses, which ties each of its customers to red
// pieces.
const auto Presets = MakePresets({{"RED", "element_cell_tile!match_RED"}});

// Makes one customer for each amount. They all have the same name, so they want the same pieces
// and differ only in how many.
std::shared_ptr<FulfillOrdersSessionProfile> MakeOrders(const std::vector<std::string>& rows,
                                                        const std::vector<int>& amounts) {
  auto profile = std::make_shared<FulfillOrdersSessionProfile>();
  profile->SetBoardProfile(MakeModeBoard(rows));
  for (const int amount : amounts) {
    auto customer = std::make_shared<OrderingCustomerProfile>();
    customer->CustomerName = "RED";
    customer->AmountRequested = amount;
    profile->Customers.push_back(customer);
  }
  return profile;
}

/// A level that ends only when the moves run out.
std::shared_ptr<FulfillOrdersSessionProfile> MakeLongLevel(int moves) {
  auto profile = MakeOrders({"??????", "??????", "??????", "??????", "??????", "??????"}, {1000});
  AddRefill(*profile->Board, 6);
  profile->Moves = moves;
  return profile;
}

KQLevelAdditions MakePlayer() {
  KQLevelAdditions additions;
  additions.EnableAi();
  return additions;
}

/// Lets the automated player play until the level is over.
void PlayToTheEnd(ModeLevel& level) {
  while (level.Show() != "COMPLETE") level.Settle();
}

}  // namespace

TEST(ComputerPlayer, CountsWhatCustomersStillNeedAndPrefersCombos) {
  ModeLevel level(MakeOrders(OneRedMatch, {2, 2}), Presets);
  ASSERT_EQ(level.Show(), "PLAYER_INPUT");
  // Looks at all the possible moves and keeps the highest score. It starts at 0, so a board
  // without moves gives 0.
  const auto findBestScore = [&] {
    int best = 0;
    for (const auto& move : AiAverageMoveScorer().ComputeAllPossibleMoves(*level.Session))
      best = std::max(best, move->Score);
    return best;
  };
  // The sum is 18. The match has three reds but each customer wants two, so the first is served by
  // two of them and one is left over for the second.
  EXPECT_EQ(findBestScore(), 3 + 2 * 5 + 5) << "the third piece goes to the second customer";

  const ICellRelationships& board = level.Session->GetCommunicator<BoardCommunicator>()->CellRelationships();
  auto& layout = level.Session->GetCommunicator<BoardCommunicator>()->Layout();
  // Puts two double bursts side by side, so that they can be swapped with each other. Each tile is
  // removed first to make room for the powerup.
  for (const CellPosition place : {CellPosition{2, 4}, CellPosition{2, 5}}) {
    Cell* cell = board.GetCellForPosition(place);
    cell->RemoveElement<Tile>();
    cell->AddElement(layout.Make("element_cell_powerup_double-burst-clear"));
  }
  // The best score rises from 18 to 65, so the combo now beats the plain red match.
  EXPECT_EQ(findBestScore(), 65);
}

TEST(ComputerPlayer, PlaysOnAsOftenAsItMay) {
  KQLevelAdditions additions = MakePlayer();
  // With one extra purchase allowed, the player pays the first time the moves run out and declines
  // the second time, which ends the level.
  additions.Ai->NumberOfBoostersAllowed.Set(KQPlayerAiResponder::ExtraMoves, 1);
  ModeLevel level(MakeLongLevel(2), Presets, additions);
  PlayToTheEnd(level);
  std::vector<bool> answers;
  for (const auto& answer : level.Take<ContinueGameUpdate>())
    answers.push_back(answer->ContinueEvent->DidInsertCoinForContinue);
  EXPECT_THAT(answers, testing::ElementsAre(true, false));
}

TEST(ComputerPlayer, MakesTheMoveOfATutorialInsteadOfItsOwn) {
  AiAutomation& automation = AiAutomation::Instance();
  automation.SetAutomatedPlayerExists(true);
  // The player exists but may not play, so settling the level must not bring a swap until
  // locations are given.
  automation.SetMayPlay(false);
  ModeLevel level(MakeOrders(OneRedMatch, {9}), Presets, MakePlayer());
  ASSERT_EQ(level.Show(), "PLAYER_INPUT");
  level.Settle();
  EXPECT_TRUE(level.Take<SwapUpdatePackage>().empty());
  // These two cells are the swap that the player has to make, although it still may not choose
  // moves itself.
  automation.SetTouchableLocations(AiAutomation::Locations{{1, 2}, {0, 2}});
  level.Settle();
  EXPECT_EQ(level.Take<SwapUpdatePackage>().size(), 1u);
  // The locations are used up by the move, so the same swap isn't made again.
  EXPECT_TRUE(automation.GetTouchableLocations()->empty());
  // The instance outlives this test, so the flag is cleared for the tests that run after it.
  automation.SetAutomatedPlayerExists(false);
}

TEST(DynamicDifficulty, MakesMissingColoursLikelierAndShowsOnlyRealPieces) {
  KQLevelAdditions additions = MakePlayer();
  additions.EnableDynamicDifficulty();
  const auto profile = MakeLongLevel(20);
  ModeLevel level(profile, Presets, additions);
  // Added before the play starts, so that it records all twenty moves.
  const auto tools = level.Session->AddResponder<EditorToolsSessionResponder>();
  PlayToTheEnd(level);

  const ICellRelationships& board = level.Session->GetCommunicator<BoardCommunicator>()->CellRelationships();
  int steered = 0;
  /// Steering strength by the distance to the match that needs the colour.
  std::map<int, float> gains;
  std::set<int> known;
  for (const auto& tree : level.TakePackages()) {
    for (const auto& package : SessionResponder::GetAllIndividualPackages(tree)) {
      if (const auto* cascade = As<CascadeUpdatePackage>(package.get())) {
        for (const auto& tick : cascade->Instructions) {
          for (const auto& step : tick) {
            if (const auto* generation = As<GenerationStep>(step.get())) {
              EXPECT_NE(generation->Element->ClassId, BlankDynamicElement().ElementId);
              // The insertion fails for an id that is already in the set, which covers the pieces
              // generated during the whole level and not just in one cascade.
              EXPECT_TRUE(known.insert(generation->Element->UniqueId()).second) << "two pieces share an id";
            }
          }
        }
      }
      const auto* update = As<DebuggingUpdate>(package.get());
      if (!update) continue;
      // Starts empty for each update, so a location may influence only one result within an update
      // but may do so again in a later one.
      std::set<std::string> served;
      for (const ManipulationResult& result : update->Results) {
        ASSERT_TRUE(result.OptInfluencerLocation);
        EXPECT_TRUE(served.insert(result.OptInfluencerLocation->ToString()).second);
        // The distance can carry a sign, and only its size matters here.
        const int distance =
            std::abs(board.GetDistanceBetweenPositions(result.Location, result.OptInfluencerLocation));
        const float gain = result.CalculateTotalNewPercentage() - result.CalculateTotalOriginalPercentage();
        // Dividing by the curve value makes gains from different moments of the level comparable.
        // A later result replaces an earlier one for the same distance.
        gains[distance] = gain / update->ActiveCurveValue;
        ++steered;
      }
    }
  }
  // Makes sure that the loop saw enough results, since its checks would also pass if there were
  // none.
  EXPECT_GT(steered, 5);
  constexpr float curveAtStart = 25;
  // At distance 1 a curve value of 25 adds 0.1, which is 0.004 for each unit of the curve.
  EXPECT_NEAR(gains.at(1) * curveAtStart, 0.1f, 1e-3f);
  // The map is sorted by distance, so its last entry belongs to the farthest match.
  EXPECT_LT(gains.rbegin()->second, gains.at(1)) << "closer matches count more";
  for (const Cell* cell : board.GetAllCells()) EXPECT_FALSE(cell->GetElement<BlankDynamicElement>());

  const auto& looks = tools->ItemsForPickup;
  EXPECT_EQ(std::ranges::count_if(looks, &ToolsUpdateContainer::IsStartOfPlayerMove), 20);
  EXPECT_TRUE(std::ranges::any_of(looks, [](const auto& look) { return look.UpdatePackage != nullptr; }));
  ASSERT_EQ(looks[0].CellRelationships->GetAllCells().size(), board.GetAllCells().size());
  // The sizes agree but the cells are different objects, so the record holds a board of its own
  // that later moves don't change.
  EXPECT_NE(looks[0].CellRelationships->GetAllCells()[0], board.GetAllCells()[0]);
}

TEST(DynamicDifficulty, CanFavourWhatCustomersWant) {
  ModeLevel level(MakeLongLevel(20), Presets);
  level.Show();
  const auto& worker = *level.Session->GetWorker<KQDynamicDifficultyWorker>();
  const auto& board = level.Session->GetCommunicator<BoardCommunicator>()->Layout();
  // Row 5 is the top of the six rows, where the refill puts its generators.
  const auto* generator =
      board.GetCellForPosition(CellPosition{5, 0})->GetElement<CascadingElementGenerator>();
  ASSERT_TRUE(generator);
  // The open order for red gives a single weight of 0.1 at a curve value of 25. Naming red in the
  // second argument, as below, leaves nothing to favour.
  const Weights wanted = worker.CalculateForOrderModule(25, {}, *generator, level.Orders());
  ASSERT_EQ(wanted.size(), 1u);
  EXPECT_NEAR(wanted.Get("RED"), 0.1f, 1e-6f);
  EXPECT_TRUE(worker.CalculateForOrderModule(25, {"RED"}, *generator, level.Orders()).empty());
}
