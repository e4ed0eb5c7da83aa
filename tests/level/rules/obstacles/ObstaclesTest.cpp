/*
 * Tests obstacles in a full session on a board of 8 rows and 9 columns. ObstaclePlay sets up the
 * board, and each test adds obstacles with Add, makes moves and then looks at the cells and at the
 * packages of the last move. Move discards older packages before it swaps, so results must be read
 * before the next move. The last test takes random boards from ObstacleMix and checks that they
 * can be played to the end.
 */
#include <gmock/gmock.h>

#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/match3/stages/StageCommunicator.h"
#include "level/rules/RulesLevel.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "level/rules/obstacles/ObstacleMix.h"
#include "level/rules/obstacles/ObstaclePackages.h"
#include "level/rules/powerups/LineClearEffectPackage.h"
#include "level/rules/session/KQSwapLevelValidationWorker.h"

namespace {

/// Some obstacles become inactive when no goal is left.
class UnmetGoal : public StageModule {
 public:
  std::shared_ptr<UpdatePackage> MakeStageCreationPackage() const override { return nullptr; }
  bool HasGoal() const override { return true; }
  bool IsGoalComplete() const override { return false; }
  float GetGoalProgress() const override { return 0; }
};

/// A level whose first move clears the three cells in the lower left corner.
struct ObstaclePlay : RulesLevel {
  ObstaclePlay()
      : RulesLevel({.Rows = {"GBYPGBYPG", "YPGBYPGBY", "GBYPGBYPG", "YPGBYPGBY", "GBYPGBYPG", "YPGBYPGBY",
                             "GBRPGBYPG", "RRGBYPGBY"}}) {
    // Comes before Start, so that the goal exists when the level begins.
    Rules().GetCommunicator<StageCommunicator>()->AddModule(std::make_shared<UnmetGoal>());
    Start();
    Show();
  }
  /// Adds an element above or below the existing piece, or replaces the piece if both need the same layer.
  template <class T>
  T& Add(int row, int column, const VariantMap& variants = {}) {
    // The variants are loaded before the element enters the cell, and the old element on that
    // layer leaves before the new one takes its place. Link follows when the element is in its
    // cell. The returned reference doesn't keep the element alive, so ask the cell again where a
    // move may have removed it.
    const auto element = Make<T>();
    element->LoadVariants(variants);
    element->RebuildVariantIds();
    At(row, column).RemoveElement(At(row, column).GetElementOnLayer(*element->AllowedLayer));
    At(row, column).AddElement(element);
    element->Link();
    return *element;
  }
  // Needs R at {0, 0}, {0, 1} and {1, 2}, as on the starting board. To clear the corner again, a
  // test must first put these colours back.
  void ClearCorner() { Move({1, 2}, {0, 2}); }
  // Makes some valid move at a random place, for tests that just need another turn. The at calls
  // throw if no move was found.
  void MoveAnywhere() {
    const auto cells =
        Rules().GetWorker<KQSwapLevelValidationWorker>()->SearchForOneRandomValidSwapMove(true);
    Move(cells.at(0)->GetPosition(), cells.at(1)->GetPosition());
  }
  void Move(CellPosition from, CellPosition to) {
    // Take then finds the packages of this move alone.
    TakePackages();
    Swap(from, to);
    Show();
  }
  // Counts cells, so an element that covers several cells may count more than once.
  template <class T>
  int Count() {
    return static_cast<int>(std::ranges::count_if(Board().Layout().GetAllCells(),
                                                  [](Cell* cell) { return cell->GetElement<T>(); }));
  }
};

TEST(Lock, GoesWithTheMatchOfItsPieceWhichStays) {
  ObstaclePlay level;
  level.Add<LockObstacle>(0, 1);
  level.Swap({0, 1}, {1, 1});
  EXPECT_TRUE(level.Take<SwapUpdatePackage>().empty()) << "the piece is held";
  const CellElement* piece = level.At(0, 1).GetElement<Tile>();
  // This rock borders on the locked cell of the match, and the one at {0, 3} borders on the
  // unlocked cell {0, 2}. That is how the test tells the two effects apart.
  const Rock& above = level.Add<Rock>(1, 1, {{"layer", 2}});
  const Rock& beside = level.Add<Rock>(0, 3, {{"layer", 2}});
  level.Add<LockObstacle>(2, 0);
  const CellElement* hanging = level.At(2, 0).GetElement<Tile>();
  level.ClearCorner();
  EXPECT_EQ(level.At(2, 0).GetElement<Tile>(), hanging) << "locked pieces don't fall";
  EXPECT_FALSE(level.At(0, 1).GetElement<LockObstacle>());
  EXPECT_EQ(level.At(0, 1).GetElement<Tile>(), piece);
  // A match in a locked cell does not hit adjacent cells.
  EXPECT_TRUE(above.VariantIds.contains("layer_2"));
  EXPECT_TRUE(beside.VariantIds.contains("layer_1"));
}

TEST(MovableRock, IsSwappedHitAndFalls) {
  ObstaclePlay level;
  const MovableRock& rock = level.Add<MovableRock>(0, 2, {{"layer", 2}});
  level.ClearCorner();
  // The swap lifts the rock to {1, 2} and completes RRR below it. The match hits the rock, which
  // drops from layer 2 to 1 and falls back into the emptied {0, 2}.
  EXPECT_EQ(level.At(0, 2).GetElement<MovableRock>(), &rock);
  EXPECT_TRUE(rock.VariantIds.contains("layer_1"));
}

TEST(BurstClear, HitsAllAroundWithItsLastLayer) {
  ObstaclePlay level;
  level.Add<BurstClearObstacle>(0, 3, {{"layer", 1}});
  level.ClearCorner();
  EXPECT_TRUE(level.At(0, 3).GetElement<BurstClearObstacle>());
  EXPECT_TRUE(level.Take<BurstClearObstacleLaunchUpdate>().empty());

  ObstaclePlay last;
  last.Add<BurstClearObstacle>(0, 3);
  // {1, 4} touches {0, 3} only diagonally and the match not at all, so a lost layer here must come
  // from the burst.
  const Rock& corner = last.Add<Rock>(1, 4, {{"layer", 2}});
  const auto& below = last.Add<UnderlayCollectable>(0, 3, {{"layer", 2}});
  last.ClearCorner();
  EXPECT_TRUE(below.VariantIds.contains("layer_1")) << "its own cell";
  EXPECT_FALSE(last.At(0, 3).GetElement<BurstClearObstacle>());
  EXPECT_TRUE(corner.VariantIds.contains("layer_1"));
  EXPECT_EQ(last.Take<BurstClearObstacleLaunchUpdate>().size(), 1u);
}

TEST(Energizer, CountsAMatchOnceAndClearsItsColourWhenFull) {
  ObstaclePlay level;
  // The match touches two cells of the energizer, but must count once.
  auto& energizer = level.Add<ColorEnergizer>(1, 0, {{"color", std::string("B")}});
  energizer.SetRequiredHits(2);
  level.ClearCorner();
  // Of two required hits one is left. Had the match counted for both cells, the energizer would
  // have fired.
  EXPECT_TRUE(energizer.VariantIds.contains("layer_1"));
  EXPECT_TRUE(level.Take<ActivateCellElementUpdate>().empty());

  energizer.SetRequiredHits(1);
  // Restores the corner: red at {0, 0}, {0, 1} and {1, 2}, with another colour at {0, 2} so that
  // no match is ready before the move.
  level.Put<Tile>(0, 0, "R");
  level.Put<Tile>(0, 1, "R");
  level.Put<Tile>(0, 2, "G");
  level.Put<Tile>(1, 2, "R");
  level.ClearCorner();
  EXPECT_EQ(level.Take<ActivateCellElementUpdate>().size(), 1u);
  EXPECT_FALSE(energizer.DidFire);
  // It has fired and is charged anew, with its one required hit ahead.
  EXPECT_TRUE(energizer.VariantIds.contains("layer_1"));
}

TEST(Flipper, TakesThePieceAwayForATurnUnlessItIsFrozen) {
  ObstaclePlay level;
  level.Add<FlipperObstacle>(7, 8);
  // The lock travels with the piece, so two items are on the flipper. As locked pieces don't fall,
  // the piece can be expected in the same cell after the second move.
  level.Add<LockObstacle>(7, 8);
  level.Add<FlipperObstacle>(7, 4);
  level.Add<FrostSpread>(7, 4);
  const CellElement* piece = level.At(7, 8).GetElement<Tile>();
  level.ClearCorner();
  EXPECT_FALSE(level.At(7, 8).GetElement<Tile>());
  EXPECT_TRUE(level.At(7, 4).GetElement<Tile>());
  const auto turned = level.Take<FlipperObstacleUpdatePackage>();
  ASSERT_EQ(turned.size(), 1u);
  EXPECT_TRUE(turned[0]->FlipperStartsEventAsFull);
  EXPECT_EQ(turned[0]->ItemsOnFlipperObstacle.size(), 2u);
  level.MoveAnywhere();
  EXPECT_EQ(level.At(7, 8).GetElement<Tile>(), piece);
  const auto* lock = level.At(7, 8).GetElement<LockObstacle>();
  ASSERT_TRUE(lock);
  EXPECT_FALSE(level.At(7, 8).IsBlockingTagForElement<ClearableTag>(*lock)) << "can be hit again";
}

TEST(Cannon, CollectsOverSeveralTurnsAndFiresAgain) {
  ObstaclePlay level;
  auto& cannon = level.Add<LineClearCannon>(5, 3, {{"direction", std::string("Right")}});
  cannon.Components = {"element_cell_tile!match_R", 6};
  // Each turn delivers three red pieces. The cannon needs six, so it fires in turns 2 and 4 and
  // starts from zero after each shot.
  for (int turn = 1; turn <= 4; ++turn) {
    for (const auto& [row, column] : {std::pair(0, 0), {0, 1}, {1, 2}}) level.Put<Tile>(row, column, "R");
    level.Put<Tile>(0, 2, "G");
    level.ClearCorner();
    EXPECT_EQ(level.Take<LineClearEffectPackage>().size(), turn % 2 == 0 ? 1u : 0u) << turn;
  }
}

TEST(Obstacles, ABoosterFiresACannonAndIsNoTurnForFlippers) {
  ObstaclePlay level;
  auto& cannon = level.Add<LineClearCannon>(5, 3, {{"direction", std::string("Right")}});
  cannon.Components = {"element_cell_tile!match_R", 3};
  level.Add<FlipperObstacle>(7, 8);
  level.TakePackages();
  level.Input(std::make_shared<MidGameBoosterSelectionEvent>("booster_tile-pop"));
  // Touching the cannon with the booster fires it although it has collected nothing. The flipper
  // would take its piece if this counted as a turn.
  level.Touch(CellPosition{5, 3}, TouchState::Began);
  level.Touch(CellPosition{5, 3}, TouchState::End);
  level.Show();
  EXPECT_EQ(level.Take<LineClearEffectPackage>().size(), 1u);
  EXPECT_TRUE(level.At(7, 8).GetElement<Tile>());
}

TEST(Frost, SpreadsToTheMarkedPiecesUnlessSomeIsCleared) {
  ObstaclePlay level;
  level.Add<FrostSpread>(7, 8);
  level.ClearCorner();
  // The corner piece has two neighbours, and both are marked. The next turn freezes them, which
  // makes three, and marks two more.
  EXPECT_EQ(level.Count<FrostHint>(), 2);
  EXPECT_EQ(level.Count<FrostSpread>(), 1);
  level.MoveAnywhere();
  EXPECT_EQ(level.Count<FrostHint>(), 2);
  EXPECT_EQ(level.Count<FrostSpread>(), 3);

  // Prepares a red match in row 2, columns 2 to 4, directly below the new frost at {3, 3}. The
  // match clears that one, which brings four back to three. A spread in the same turn would have
  // made five.
  level.Put<Tile>(2, 2, "R");
  level.Put<Tile>(2, 3, "R");
  level.Put<Tile>(1, 4, "R");
  level.Add<FrostSpread>(3, 3);
  level.Move({1, 4}, {2, 4});
  EXPECT_FALSE(level.At(3, 3).GetElement<FrostSpread>());
  EXPECT_EQ(level.Count<FrostSpread>(), 3);
}

TEST(Frost, SparesLockedPieces) {
  ObstaclePlay level;
  level.Add<FrostSpread>(7, 8);
  level.Add<LockObstacle>(7, 7);
  level.ClearCorner();
  EXPECT_EQ(level.Count<FrostHint>(), 1);
}

TEST(Frost, FromEdgeToEdgeEndsThePlay) {
  ObstaclePlay level;
  for (int row = 0; row < 8; ++row) {
    for (int column = 0; column < 9; ++column) {
      // These four cells stay free of frost, so that the swap and its match can take place.
      const bool isPartOfTheMove = (row == 0 && column < 3) || (row == 1 && column == 2);
      if (!isPartOfTheMove) level.Add<FrostSpread>(row, column);
    }
  }
  level.Move({1, 2}, {0, 2});
  ASSERT_EQ(level.Show(), "COMPLETE");
  const auto summary = level.Take<GameSummaryUpdate>();
  ASSERT_EQ(summary.size(), 1u);
  EXPECT_FALSE(summary[0]->HasWon);
}

/// A sample of the boards that `bench/obstacles` plays.
TEST(Obstacles, BesideEachOtherComeToRest) {
  int played = 0;
  for (int board = 0; board < 40; ++board) {
    // The factor spreads the 40 numbers over 0 to 1443, so that the later picks vary as well and
    // not just the first obstacle.
    ObstacleMix mix(board * 37);
    SCOPED_TRACE(mix.Name());
    try {
      mix.Play(15);
      ++played;
    } catch (const std::runtime_error& error) {
      // Some of these boards can't be created.
      ASSERT_TRUE(std::string(error.what()).starts_with("Unable to create a")) << error.what();
    }
  }
  // Boards that can't be created are skipped, so this makes sure that at least half of the sample
  // was really played.
  EXPECT_GE(played, 20);
}

}  // namespace
