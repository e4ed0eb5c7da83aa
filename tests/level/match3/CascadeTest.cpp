/*
 * Checks how pieces fall, slide, cross gaps and are refilled, and how generators choose what to
 * create. Most tests describe a board as text, let CascadeBoard settle it, and compare both the
 * moves and the final rows. The generator tests call generators and controllers directly, so they
 * open the random scope themselves. Rows are written from top to bottom but numbered from the
 * bottom: in a board of three strings, the first one is row 2.
 */
#include <gmock/gmock.h>

#include "framework/profiles/ProfileParser.h"
#include "level/match3/CascadeBoard.h"
#include "level/match3/UnfilledCell.h"
#include "level/match3/cascade/AfterCascadeSettleEventMechanic.h"

namespace {

using ::testing::ElementsAre;
using ::testing::FloatEq;
using Rows = std::vector<std::string>;
using Movement = CascadeBoard::Movement;

TEST(PullCascade, PiecesFallSlideAndCrossGaps) {
  // An edge names the missing cell first and then the cell below it. Here row 1 is the gap, and a
  // piece may drop through it into row 0.
  const std::vector<EdgeRules::FallThrough> gap = {{{1, 0}, {0, 0}}};
  struct Case {
    const char* Name;
    Rows Board;
    std::vector<EdgeRules::FallThrough> Gaps;
    std::vector<std::string> Ticks;
    Rows Settled;
  };
  // Flow numbers count from the hole backwards along the chain. In the second case B leaves row 1
  // for row 0 as number 0, G follows as 1 and R as 2. In the third case the hole at row 0, column
  // 1 lies below a rock, so the piece at row 1, column 2 slides in and the one above it follows.
  // In the last case the piece needs two ticks, one across the gap to row 1 and one down to row 0.
  const std::vector<Case> cases = {
      {"a full board", {"RG", "GR"}, {}, {}, {"RG", "GR"}},
      {"a whole column moves in one tick",
       {"R", "G", "B", "."},
       {},
       {"10>00:0 20>10:1 30>20:2"},
       {".", "R", "G", "B"}},
      {"the right neighbour slides first",
       {"RGB", "R#B", "R.B"},
       {},
       {"12>01:0 22>12:1"},
       {"RG.", "R#B", "RBB"}},
      {"below a rock the left one slides where the right one can't",
       {"RG#", "R##", "R.#"},
       {},
       {"10>01:0 20>10:1"},
       {".G#", "R##", "RR#"}},
      {"over a listed gap", {"R", " ", "."}, gap, {"20>00:0"}, {".", " ", "R"}},
      {"not over any other gap", {"R", " ", "."}, {}, {}, {"R", " ", "."}},
      {"over a gap to the last cell before it",
       {"R", " ", ".", "."},
       {{{2, 0}, {1, 0}}},
       {"30>10:0", "10>00:0"},
       {".", " ", ".", "R"}},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.Name);
    CascadeBoard board(test.Board);
    board.FallAcross(test.Gaps);
    EXPECT_EQ(board.Settle(), test.Ticks);
    EXPECT_EQ(board.Rows(), test.Settled);
    // The counter holds the index of the last tick, so a board on which nothing moves ends at -1.
    EXPECT_EQ(board.Communicator->MovementTick, static_cast<int>(test.Ticks.size()) - 1);
  }
}

TEST(PullCascade, RefillsFromAboveWithFlowNumbers) {
  CascadeBoard one({"R", "G", "."});
  one.AddGenerator(2, 0, "B");
  // G and R each drop one row, which frees row 2 for the queued B. The new piece continues the
  // numbering of the chain with 2.
  EXPECT_THAT(one.Settle(), ElementsAre("10>00:0 20>10:1 +20:2"));
  EXPECT_EQ(one.Rows(), (Rows{"B", "R", "G"}));

  // Of two holes, the upper one is filled in the first tick and the lower one in the second.
  CascadeBoard two({"R", "G", ".", "."});
  two.AddGenerator(3, 0, "BY");
  // Each tick starts its flow numbers at 0 again. B enters at row 3 in the first tick and moves to
  // row 2 in the second, which makes room for Y.
  EXPECT_THAT(two.Settle(), ElementsAre("20>10:0 30>20:1 +30:2", "10>00:0 20>10:1 30>20:2 +30:3"));
  EXPECT_EQ(two.Rows(), (Rows{"Y", "B", "R", "G"}));
}

TEST(PullCascade, ReportsStepsThatReadBackByTheirType) {
  CascadeBoard board({"R", "."});
  board.AddGenerator(1, 0, "B");
  // Act is called instead of Settle, because Settle would take the package before TakeJson could
  // turn it into text.
  ASSERT_TRUE(board.Act());
  const std::string text = board.TakeJson();
  // The steps are stored in one list of a common base type, so reading needs the converter to
  // create the right class for each.
  const auto read =
      ProfileParser::ImportProfile<CascadeUpdatePackage>(text, {std::make_shared<CascadeStepConverter>()});
  ASSERT_TRUE(read);
  const CascadeTick& tick = read->Instructions.at(0);
  ASSERT_TRUE(As<MoveStep>(tick.at(0).get()));
  // The piece has already landed at row 0, column 0, so its id can be compared with the element on
  // that cell.
  EXPECT_EQ(As<MoveStep>(tick[0].get())->ElementToMoveId, board.At(0, 0).GetElement<Tile>()->UniqueId);
  ASSERT_TRUE(As<GenerationStep>(tick.at(1).get()));
  EXPECT_EQ(As<GenerationStep>(tick[1].get())->Element->ClassId, "element_cell_tile");
  // A new piece starts one row above its generator. The generator is at row 1, so the step begins
  // at row 2, outside the board.
  EXPECT_EQ(tick[1]->FromPosition, (CellPosition{2, 0}));
}

TEST(PullCascade, HeldPlacesNeitherMoveNorFill) {
  CascadeBoard board({"R", ".", "."});
  board.AddGenerator(1, 0, "B");
  // The cage holds the cell in the middle, which is also the cell of the generator. R can't enter
  // it, B isn't created in it, and so nothing reaches the empty cell below.
  board.Put(1, 0, "element_cell_encase");
  EXPECT_TRUE(board.Settle().empty());
  EXPECT_EQ(board.Rows(), (Rows{"R", ".", "."}));
}

TEST(PullCascade, GeneratorWithNothingToGiveLetsPiecesSlideIn) {
  CascadeBoard board({".R", ".G"});
  // With neither a queue nor a controller the generator has nothing to create. Its column must not
  // wait for it: R slides from row 1, column 1 into row 0, column 0.
  board.AddGenerator(1, 0).GetExtension<ElementGeneratorExtension>()->Controller = nullptr;
  board.Settle();
  EXPECT_EQ(board.Rows(), (Rows{"..", "RG"}));
}

TEST(PullCascade, LeavesNoCellEmptyThatCanBeFilled) {
  // The fixed seed gives the same 300 boards in each run, so a failing round can be repeated.
  Random random(7);
  for (int round = 0; round < 300; ++round) {
    // The upper bound is exclusive, as the index into the signs below requires. Heights are 1 to 8
    // and widths 1 to 11.
    const int height = random.NextInt(1, 9);
    const int width = random.NextInt(1, 12);
    // Repeated characters set the density. The first string has pieces in 3 of 9 places and many
    // holes, the second has pieces in 9 of 14.
    const std::string signs = random.NextInt(0, 2) ? "RGB....# " : "RGBRGBRGB...# ";
    Rows rows(static_cast<size_t>(height), std::string(static_cast<size_t>(width), 'R'));
    for (std::string& row : rows) {
      for (char& sign : row)
        sign = signs[static_cast<size_t>(random.NextInt(0, static_cast<int>(signs.size())))];
    }
    CascadeBoard board(rows, Movement::Pull, round);
    std::vector<EdgeRules::FallThrough> gaps;
    for (const Cell* cell : board.Board.Layout().GetAllCells()) {
      const CellPosition here = cell->GetPosition();
      const CellPosition above = here + CellPosition{1, 0};
      // Only a cell with nothing directly above it can get a gap edge or a generator. That is true
      // of the top row and of cells below a gap.
      if (!board.Board.Layout().GetCellForPosition(above)) {
        if (random.NextInt(0, 2)) gaps.push_back({above, here});
        if (random.NextInt(0, 2)) board.AddGenerator(here.A, here.B);
      }
      if (random.NextInt(0, 10) == 0) board.Put(here.A, here.B, "element_cell_encase");
    }
    board.FallAcross(gaps);
    // A single run must be enough here, unlike the built-in movement, which may need several.
    board.Act();
    // An empty string means that no fillable cell was found. The assertion stops at the first bad
    // board and prints it.
    ASSERT_EQ(FindUnfilledCell(board.Board.Layout(), board.Height), "")
        << "round " << round << "\n"
        << ::testing::PrintToString(board.Rows());
  }
}

TEST(BuiltInCascade, SettlesAndRepeatsFromItsSeed) {
  const Rows rows = {"RGBRG", "R#B.G", "..B#.", "....."};
  std::vector<std::string> plays;
  for (int play = 0; play < 2; ++play) {
    CascadeBoard board(rows, Movement::BuiltIn, 5);
    board.AddGenerator(3, 2);
    // Sliding pieces leave cells that vertical drops fill in the next run.
    int runs = 0;
    while (board.Act()) ASSERT_LT(++runs, 20);
    // The text covers the packages of all runs and the final board, so a difference in either the
    // moves or the result shows up.
    plays.push_back(board.TakeJson() + ::testing::PrintToString(board.Rows()));
    EXPECT_EQ(board.Rows().back().find('.'), std::string::npos);
  }
  EXPECT_EQ(plays[0], plays[1]);
}

TEST(PushCascade, FallsTheWayOfTheLastSwap) {
  CascadeBoard board({"GR."}, Movement::Push);
  auto& generator = static_cast<PushCascadingElementGenerator&>(board.AddGenerator(0, 0, "B"));
  // Gravity still points to the bottom, and a board of one row has nothing below it, so nothing
  // moves.
  EXPECT_TRUE(board.Settle().empty());
  // With gravity to the right, R moves into the hole at column 2, G follows, and B enters at
  // column 0 where the board ends on the left.
  board.Push->LatestGravityDirection = SquareDirection::Right;
  EXPECT_THAT(board.Settle(), ElementsAre("01>02:0 00>01:1 +00:2"));
  EXPECT_EQ(board.Rows(), (Rows{"BGR"}));

  // Without a list of sides, a generator creates pieces at each side where the board ends; with a list, only
  // at the listed sides.
  PushGenerationInformation info;
  info.Data = board.Communicator;
  const auto generatingDirections = [&] {
    std::vector<int> directions;
    for (int direction : SquareDirection::CrossDirections) {
      // Pieces enter from the side opposite to gravity. The generator is in the left corner of a
      // single row, so Left is the one direction that fails: its source would be the occupied cell
      // at column 1.
      info.Gravity = direction;
      if (generator.CanGenerateElement(info)) directions.push_back(direction);
    }
    return directions;
  };
  EXPECT_THAT(generatingDirections(),
              ElementsAre(SquareDirection::Top, SquareDirection::Right, SquareDirection::Bottom));
  // The list names the side where a piece enters, not the direction of the fall. Top therefore
  // allows a piece only while gravity points to the bottom.
  generator.AllowedGravityDirections = {SquareDirection::Top};
  EXPECT_THAT(generatingDirections(), ElementsAre(SquareDirection::Bottom));
}

TEST(Generators, QueueThenLimitsThenWeights) {
  CascadeBoard board({"."});
  auto& generator = board.AddGenerator(0, 0, "OR");
  auto limiter = std::make_shared<DropLimiterController>();
  limiter->BuildUniqueId();
  limiter->Elements.push_back({ElementSet::MakeFromKey("element_cell_tile!match_R"), {}});
  limiter->Elements[0].Configuration.AbsoluteMax = 2;
  board.Board.Layout().AddBoardElement(limiter);
  // The generator was placed before the limiter existed, so it is linked again now that the
  // limiter is on the board.
  generator.Link();
  // The huge weight makes R practically certain for as long as the limit allows it.
  board.Controller->Weights.At("R").Weight = 1e6f;

  const LevelSessionRandomManager::Scope random(board.Session->GetRandom());
  GenerationInformation info;
  info.Data = board.Communicator;
  const auto next = [&] { return generator.GenerateElement(info)->GetTag<MatchableTag>()->MatchIdentifier; };
  std::string made;
  // O and R come from the queue. The next two are weighted choices of R, which use up the limit of
  // 2.
  for (int i = 0; i < 4; ++i) made += next();
  // The queued R does not count towards any limit.
  EXPECT_EQ(made, "ORRR");
  for (int i = 0; i < 50; ++i) EXPECT_NE(next(), "R");

  // After all goals are complete, the board's default rules replace limits and weights.
  board.Communicator->DefaultGenerationRules = std::make_shared<ElementGenerationRules>();
  board.Communicator->DefaultGenerationRules->Add({board.MakeTile("P"), 0});
  info.ShouldOverrideAllGeneratorsWithTheDefault = true;
  EXPECT_EQ(next(), "P");
}

TEST(Generators, LimiterAddsMissingElements) {
  CascadeBoard board({"RG"});
  DropLimiterController limiter;
  limiter.Elements.push_back({ElementSet::MakeFromKey("element_cell_tile!match_R"), {0, 0, 0, 0}});
  // This reference points into the vector, so no further entry may be added to Elements while it
  // is in use.
  DropElementConfiguration& limits = limiter.Elements[0].Configuration;
  limits.ScreenMin = 2;
  limits.OverridePercentageWhenUnderScreenMin = 0.5f;
  const auto shares = [&] {
    const auto overriding =
        limiter.DetermineOverridingCalculationsOnGenerator(board.Board, board.Controller->Weights);
    return overriding.Values();
  };
  // One R is on the board and the minimum is 2, so R gets the override share of 0.5. G and B
  // divide the other half.
  EXPECT_THAT(shares(), ElementsAre(FloatEq(0.5f), FloatEq(0.25f), FloatEq(0.25f)));
  board.At(0, 1).RemoveElement<Tile>();
  board.At(0, 1).AddElement(board.MakeTile("R"));
  // With the second R the minimum is met. No limit applies, and the empty result leaves the normal
  // weights in force.
  EXPECT_TRUE(shares().empty());
  limits.ScreenMax = 2;
  // Two R reach the maximum, so R drops out and the other two colours get half each.
  EXPECT_THAT(shares(), ElementsAre(FloatEq(0.5f), FloatEq(0.5f)));
}

TEST(Generators, StickyControllerRepeatsItsFirstChoiceUnlessItIsTheDefault) {
  CascadeBoard board({"."});
  const LevelSessionRandomManager::Scope random(board.Session->GetRandom());
  GenerationInformation info;
  info.Data = board.Communicator;
  const auto countColours = [&] {
    std::set<std::string> colours;
    // With three equal shares, the chance that 40 draws miss a colour is below one in a million.
    for (int i = 0; i < 40; ++i) {
      colours.insert(board.Controller->Generate(info, nullptr)->GetTag<MatchableTag>()->MatchIdentifier);
    }
    return colours.size();
  };
  board.Controller->DoesRecalculateRandomEachGeneration = false;
  EXPECT_EQ(countColours(), 3u);
  // A new id means that the controller is no longer the default one. Only then does the flag take
  // effect and the first choice repeat.
  board.Controller->GenUniqueId();
  EXPECT_EQ(countColours(), 1u);
}

TEST(Generators, StartUpGeneratorTurnsIntoAPiece) {
  CascadeBoard board({"."});
  auto& placeholder = board.Put(0, 0, "element_cell_startup-generator");
  const LevelSessionRandomManager::Scope random(board.Session->GetRandom());
  const CellElementPtr made = placeholder.DoSpawn(*board.Communicator);
  // The placeholder must be gone from the cell, which holds nothing but the new piece.
  EXPECT_EQ(board.At(0, 0).GetElements(), std::vector<CellElement*>{made.get()});
  EXPECT_TRUE(As<Tile>(made.get()));
}

TEST(LevelFile, KeepsGeneratorsControllersAndLimits) {
  CascadeBoard board({".."}, Movement::Push);
  auto& generator = static_cast<PushCascadingElementGenerator&>(board.AddGenerator(0, 1, "OB"));
  generator.AllowedGravityDirections = {SquareDirection::Top};
  board.Controller->Weights.At("G").Weight = 2;
  const auto special = board.Board.Layout().BoardElementAccess.Make<GeneratorController>();
  special->DoesRecalculateRandomEachGeneration = false;
  board.Board.Layout().AddBoardElement(special);
  auto& extension = *generator.GetExtension<ElementGeneratorExtension>();
  extension.ResetControllerTo(special);
  extension.Deltas.Adjustments.Set("R", 1.5f);
  const auto limiter = board.Board.Layout().BoardElementAccess.Make<DropLimiterController>();
  limiter->Elements.push_back({ElementSet::MakeFromKey("element_cell_tile!match_R"), {}});
  limiter->Elements[0].Configuration.ScreenMax = 3;
  board.Board.Layout().AddBoardElement(limiter);

  const std::shared_ptr<BoardProfile> stored = board.Board.Layout().ExportProfile();
  const std::string text = WriteJson(*stored);
  // The board is loaded from its own export and built again. A second export must give the same
  // text, so a value that is written but not read back shows up.
  board.Board.Load(stored);
  board.Board.Build();
  EXPECT_EQ(WriteJson(*board.Board.Layout().ExportProfile()), text);
  // The earlier references belong to the elements from before the load, so the generator is
  // fetched from its cell again.
  const auto& rebuilt = *board.At(0, 1).GetElement<CascadingElementGenerator>();
  EXPECT_EQ(rebuilt.GetExtension<ElementGeneratorExtension>()->Controller->UniqueId, special->UniqueId);
  // The test never sets this controller itself. The generator has to find the limiter while the
  // board is built.
  EXPECT_TRUE(rebuilt.GetExtension<ElementDropExtension>()->Controller);
}

}  // namespace
