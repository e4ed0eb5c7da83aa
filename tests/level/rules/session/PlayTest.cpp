/*
 * Plays levels through the rules alone, without a screen, and checks the packages they send to the
 * presentation. A test usually builds a RulesLevel, calls Start and then Show, which returns the
 * name of the sequence that waits. It then arranges pieces with Put, empties the packages with
 * TakePackages, makes a move and reads what that move alone has sent. The quiet board keeps
 * unplanned matches out of these scenes.
 */
#include <gmock/gmock.h>

#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/match3/input/SwapAiResponder.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/match3/stages/StageCommunicator.h"
#include "level/rules/RulesLevel.h"
#include "level/rules/boss/BossModule.h"
#include "level/rules/powerups/CreatePowerupAttemptMechanic.h"
#include "level/rules/powerups/EffectReport.h"
#include "level/rules/powerups/LineClearEffectPackage.h"
#include "level/rules/powerups/RandomCreatedLineClearPopEffect.h"
#include "level/rules/session/KQCharacterLimitCheckMechanic.h"
#include "level/rules/session/KQGameStartMechanic.h"
#include "level/rules/session/KQSwapInputProcessorMechanic.h"
#include "level/rules/session/KQSwapLevelValidationWorker.h"

namespace {

using testing::ElementsAre;

/// Has a valid move only in the lower left corner.
const std::vector<std::string> QuietBoard = {"GBYPGBYPG", "YPGBYPGBY", "GBYPGBYPG", "YPGBYPGBY",
                                             "GBYPGBYPG", "YPGBYPGBY", "GBRPGBYPG", "RRGBYPGBY"};

// Adds a responder that makes the moves itself when the sequence for player input is reached, so a
// whole level runs without calls to Swap.
void LetTheComputerPlay(LevelSession& session) {
  auto player = session.AddResponder<SwapAiResponder>();
  player->SequencePlayerInput = KQLevelSession::SequencePlayerInput;
  player->AiLevel = AiResponder::AiLevelToddler;
}

/// Every package of a whole play as text.
std::string PlayWholeLevel(int32_t seed, bool isWonAtOnce) {
  RulesLevel level({.Moves = 12, .Seed = seed, .Prepare = LetTheComputerPlay});
  *level.Rules().IsWon = isWonAtOnce;
  level.Start();
  // The play stops either at its end or at the offer to go on after the last move. The offer is
  // declined, which leads to the end. Another stop is unexpected and is thrown, since a fatal
  // assertion can't be used in a function that returns a value.
  for (std::string waiting = level.Show(); waiting != "COMPLETE"; waiting = level.Show()) {
    if (waiting != "INSERT_COIN_OR_LOSE") throw std::runtime_error("the play waits in " + waiting);
    level.Input(std::make_shared<ContinueGameEvent>(false, std::vector<std::string>()));
  }
  // Taken before the last sequence is left, so the text ends with what was sent up to the
  // completion.
  std::string text = level.TakeJson();
  level.ExitSequence("COMPLETE");
  EXPECT_TRUE(level.Rules().IsDone());
  return text;
}

TEST(BasicLevel, TheSeedAloneRepeatsAPlay) {
  const std::string play = PlayWholeLevel(7, false);
  EXPECT_EQ(play, PlayWholeLevel(7, false));
  EXPECT_NE(play, PlayWholeLevel(8, false));
  // The text ends with a line break, so the search starts one character before it. For "a\nb\n" it
  // starts at index 2, finds the break at index 1 and yields "b\n".
  const std::string last = play.substr(play.rfind('\n', play.size() - 2) + 1);
  EXPECT_THAT(last, testing::HasSubstr("GameSummaryUpdate"));
}

TEST(BasicLevel, MovesLeftBecomeLineClearsOnceItIsWon) {
  const std::string play = PlayWholeLevel(7, true);
  EXPECT_THAT(play, testing::HasSubstr("TransformMovesIntoPowerupsUpdatePackage"));
  // The comma belongs to the search text, or 100000 points would fit as well.
  EXPECT_THAT(play, testing::HasSubstr("\"Points\":10000,")) << "for each move";
  EXPECT_THAT(play, testing::HasSubstr("\"HasWon\":true"));
  EXPECT_THAT(play, testing::Not(testing::HasSubstr("LimitReachedUpdate")));
}

TEST(BasicLevel, AnEndlessCascadeEndsThePlayButCostsNoWin) {
  for (const bool isWon : {false, true}) {
    // New pieces can be nothing but red, so after the first match the refilled cells go on
    // matching.
    RulesLevel level({.Rows = QuietBoard, .GeneratedColours = {"R"}});
    level.Start();
    level.Show();
    *level.Rules().IsWon = isWon;
    std::string reason;
    try {
      // Positions are row and column, with row 0 at the bottom. The red piece at row 1, column 2
      // drops beside the two red ones in the bottom row and completes a line of three.
      level.Swap({1, 2}, {0, 2});
    } catch (const std::runtime_error& error) {
      reason = error.what();
    }
    EXPECT_THAT(reason, testing::StartsWith(isWon ? "" : "the pieces never stop matching"));
    if (isWon) {
      // A level that is already won has to reach its regular end in spite of the cascade.
      EXPECT_EQ(level.Show(), "COMPLETE");
    }
  }
}

TEST(BasicLevel, BeginsWithWhatThePresentationNeeds) {
  auto additions = std::make_shared<KQLevelAdditions>();
  additions->IncludedPreBoosters = {"booster_unknown", "booster_color-clear"};
  auto tutorial = std::make_shared<LevelTutorialProfile>();
  tutorial->AtLevelBeginTutorialID = "snow-cone-booster";
  RulesLevel level({.Moves = 10, .Additions = additions, .Tutorial = tutorial});
  std::vector<std::string> kinds;
  // These packages are there before Start is called, and their order is part of the expectation.
  for (const auto& package : level.TakePackages()) kinds.emplace_back(package->GetKind().Name());
  EXPECT_THAT(kinds, ElementsAre("SessionReadyUpdate", "ScorePackage", "MoveUpdate",
                                 "MatchThreeBoardCreationUpdate"));
  level.Start();
  EXPECT_EQ(level.Show(), "PLAYER_INPUT");
  const auto start = level.Take<KQGameStartUpdatePackage>();
  ASSERT_EQ(start.size(), 1u);
  // Two boosters were requested, but the unknown one yields no position. The remaining entry must
  // point to the cell where the colour clear was placed.
  const auto& positions = start[0]->EnterLevelTutorialData.GeneratedItemPositions;
  ASSERT_TRUE(positions && positions->size() == 1 && positions->at(0));
  EXPECT_TRUE(level.At(positions->at(0)->A, positions->at(0)->B).GetElement<ColorClearPowerup>());
}

TEST(BasicLevel, ReportsTheBossHealthWhenTheMovesRunOut) {
  auto boss = std::make_shared<BossProfile>();
  boss->CharacterName = "crab";
  boss->Health = 12;
  // The boss and its stage get different names, so the checks below can tell which of the two ends
  // up as Identifier and which as Character.
  const auto stage = std::make_shared<BossModule>(nullptr, boss, std::vector<ElementSet>());
  stage->CharacterName = "Captain";
  RulesLevel level({.Rows = QuietBoard, .Moves = 1});
  level.Rules().IsLastLevelInShop = true;
  // The module is added before Start, so it is in place when the level begins.
  level.Rules().GetCommunicator<StageCommunicator>()->AddModule(stage);
  level.Start();
  level.Show();
  level.TakePackages();
  // Uses up the one move of this level. It does the boss no harm, so the full health of 12 is left
  // over.
  level.Swap({1, 2}, {0, 2});
  EXPECT_EQ(level.Show(), "INSERT_COIN_OR_LOSE");
  const auto limits = level.Take<KQCharacterLimitReachedUpdate>();
  ASSERT_EQ(limits.size(), 1u);
  EXPECT_TRUE(limits[0]->IsSecondLevelInsideShop);
  ASSERT_EQ(limits[0]->LeftoverProgress.size(), 1u);
  EXPECT_EQ(limits[0]->LeftoverProgress[0].Leftover, 12);
  EXPECT_EQ(limits[0]->LeftoverProgress[0].Identifier, "crab");
  EXPECT_EQ(limits[0]->LeftoverProgress[0].Character, "Captain");
}

TEST(Formations, TakeThePiecesOfTheirMatchAlong) {
  RulesLevel level({.Rows = QuietBoard});
  level.Start();
  level.Show();
  // The swap completes a line of four.
  for (int column : {2, 3, 5}) level.Put<Tile>(4, column, "R");
  // Row 4 now has red pieces in columns 2, 3 and 5, with this one waiting below the gap. The quiet
  // board has no other red pieces up here that could lengthen the line.
  level.Put<Tile>(3, 4, "R");
  level.TakePackages();
  level.Swap({3, 4}, {4, 4});
  const auto packages = level.Take<MatchFormElementUpdatePackage>();
  ASSERT_GE(packages.size(), 1u);
  EXPECT_EQ(packages[0]->FormationElementIds.size(), 4u);
  // The new powerup appears in the cell that the swapped piece has moved to.
  EXPECT_EQ(packages[0]->Location, (CellPosition{4, 4}));
  EXPECT_EQ(packages[0]->ElementToForm->ClassId, "element_cell_powerup_line-clear");
}

TEST(Formations, ARectangleMakesTwoLineClearsAndASquareOne) {
  for (const int width : {2, 3}) {
    RulesLevel level({.Rows = QuietBoard});
    level.Start();
    level.Show();
    // Builds two rows of orange, a colour the quiet board doesn't contain, and leaves out the cell
    // at row 4, column 2. The swap from column 1 fills it. Width 2 makes a square and one line
    // clear, width 3 a rectangle and two.
    for (int column = 2; column < 2 + width; ++column) {
      level.Put<Tile>(3, column, "O");
      if (column > 2) level.Put<Tile>(4, column, "O");
    }
    level.Put<Tile>(4, 1, "O");
    level.TakePackages();
    level.Swap({4, 1}, {4, 2});
    EXPECT_EQ(level.Take<RandomLineClearPopEffectPackage>().size(), static_cast<size_t>(width - 1));
  }
}

TEST(ColorClear, TakesTheColourItIsSwappedWithAndObeysBoosters) {
  RulesLevel level({.Rows = QuietBoard});
  level.Start();
  level.Show();
  level.Put<ColorClearPowerup>(4, 4);
  level.Put<Tile>(4, 5, "O");
  level.Put<Tile>(7, 8, "O");
  level.TakePackages();
  level.Swap({4, 4}, {4, 5});
  const auto launches = level.Take<LightningEffectPackage>();
  ASSERT_EQ(launches.size(), 1u);
  EXPECT_EQ(launches[0]->CellsAffectedByLaunch->size(), 1u) << "the other orange piece";
  // Lets the board come to rest before a new powerup is placed, as the first one has been used up.
  level.Show();
  level.Put<ColorClearPowerup>(4, 4);
  level.TakePackages();
  // Selecting the booster makes the next touch use it on the touched cell. Popping the powerup
  // this way must launch it once, just like a swap.
  level.Input(std::make_shared<MidGameBoosterSelectionEvent>("booster_tile-pop"));
  level.Touch(CellPosition{4, 4}, TouchState::Began);
  level.Touch(CellPosition{4, 4}, TouchState::End);
  EXPECT_EQ(level.Take<LightningEffectPackage>().size(), 1u);
}

TEST(DoubleBurst, TwoOfThemBurstTwiceAndDeep) {
  RulesLevel level({.Rows = QuietBoard});
  level.Start();
  level.Show();
  level.Put<DoubleBurstPowerup>(4, 4, "R");
  level.Put<DoubleBurstPowerup>(4, 5, "R");
  level.TakePackages();
  level.Swap({4, 5}, {4, 4});
  const auto bursts = level.Take<DoubleBurstEffectPackage>();
  // The pieces that fall afterwards may set off more, so this is a lower limit and the first two
  // bursts are checked.
  ASSERT_GE(bursts.size(), 2u);
  // The first burst still has one launch to come and knows its partner. The second is the last
  // launch and has no partner any more.
  EXPECT_EQ(bursts[0]->LaunchesLeft, 1);
  EXPECT_EQ(bursts[0]->DepthOfClear, 2);
  EXPECT_TRUE(bursts[0]->Secondary);
  EXPECT_EQ(bursts[1]->LaunchesLeft, 0);
  EXPECT_FALSE(bursts[1]->Secondary);
}

TEST(Tutorials, RestrictTheSwapsOfOnePlay) {
  RulesLevel level({.Rows = QuietBoard});
  level.Start();
  level.Show();
  level.Put<Tile>(4, 2, "R");
  level.Put<Tile>(4, 3, "R");
  level.Put<Tile>(3, 4, "R");
  int refusals = 0;
  // The restriction is set through a static function and not on a level, so it could reach from
  // one play into the next. The last part of the test is about that.
  const auto enforce = [&](std::vector<CellPosition> cells) {
    KQSwapInputProcessorMechanic::EnforceAllowedPositions(std::move(cells), true, [&] { ++refusals; });
  };
  // The swap below would complete a line of three in row 4. It is refused just because its cells
  // are not in this list.
  enforce({{0, 0}, {0, 1}});
  level.Swap({3, 4}, {4, 4});
  EXPECT_EQ(refusals, 1);
  EXPECT_EQ(level.Show(), "PLAYER_INPUT");
  EXPECT_TRUE(level.Take<SwapUpdatePackage>().empty()) << "the cells are not allowed";
  enforce({{3, 4}, {4, 4}});
  level.Swap({3, 4}, {4, 4});
  EXPECT_EQ(refusals, 1);
  EXPECT_EQ(level.Take<SwapUpdatePackage>().size(), 1u);
  // One allowed cell leaves no swap at all for the old play.
  enforce({{0, 0}});
  RulesLevel next({.Rows = QuietBoard});
  next.Start();
  next.Show();
  // This swap makes no match, but a rejected swap is reported to the presentation too, so the
  // package still shows that the input was accepted.
  next.Swap({0, 3}, {0, 4});
  EXPECT_EQ(next.Take<SwapUpdatePackage>().size(), 1u) << "a new play is free again";
}

TEST(NoShuffleRules, KeepPiecesInTheirPlaces) {
  auto rules = std::make_shared<PlacementRulesBoardElementProfile>();
  rules->ClassId = PlacementRulesBoardElement::GetElementId();
  rules->ShortUniqueId = "no-shuffle";
  // Two cells are excluded, so exactly two fewer than all cells may be shuffled.
  rules->Ignored = {{0, 0}, {3, 3}};
  RulesLevel level({.BoardElements = {rules}});
  const auto& cells = level.Board().Layout().GetAllCells();
  EXPECT_EQ(
      level.Rules().GetWorker<KQSwapLevelValidationWorker>()->FindAllShuffleAllowedTilesInCells(cells).size(),
      cells.size() - 2);
}

}  // namespace
