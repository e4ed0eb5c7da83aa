/*
 * Plays whole levels on random boards and checks that they settle properly and can be repeated.
 * MakeRandomLevel draws a board from a seed; the first test then makes moves by hint and, after
 * each, looks for unfilled cells and leftover matches. The second lets an automated player make
 * its moves and compares the resulting packages as text, with another level running on a second
 * thread.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <thread>

#include "level/match3/GenericLevel.h"
#include "level/match3/UnfilledCell.h"
#include "level/match3/input/SwapAiResponder.h"

namespace {

// Text that doesn't begin with a number counts as 0, as atoi defines it.
int ReadNumber(const char* variable, int otherwise) {
  const char* text = std::getenv(variable);
  return text ? std::atoi(text) : otherwise;
}

/// A random board shape with holes, rocks, gaps that pieces fall across, and generators.
std::shared_ptr<GenericLevelProfile> MakeRandomLevel(Random& random) {
  const auto chance = [&](int percent) { return random.NextInt(0, 100) < percent; };
  const int height = random.NextInt(4, 11);
  const int width = random.NextInt(4, 11);
  const int holes = random.NextInt(0, 20);
  const int rocks = random.NextInt(0, 10);
  std::vector<std::string> rows(static_cast<size_t>(height), std::string(static_cast<size_t>(width), '?'));
  for (std::string& row : rows) {
    for (char& sign : row) sign = chance(holes) ? ' ' : chance(rocks) ? '#' : chance(5) ? '.' : '?';
  }
  // The first text row is the top of the board, while A counts from the bottom: with a height of
  // 5, A = 0 reads rows[4]. A position above the top row has no cell; the other bounds are left to
  // the caller.
  const auto hasCell = [&](CellPosition at) {
    return at.A < height && rows[static_cast<size_t>(height - 1 - at.A)][static_cast<size_t>(at.B)] != ' ';
  };
  std::vector<CellPosition> generators;
  std::vector<EdgeRules::FallThrough> gaps;
  for (int row = 0; row < height; ++row) {
    for (int column = 0; column < width; ++column) {
      const CellPosition here{row, column};
      const CellPosition above{row + 1, column};
      // Only cells with nothing directly above are considered, since pieces can't reach them by
      // falling straight down. They may get a generator, a gap to fall through, both or neither.
      if (!hasCell(here) || hasCell(above)) continue;
      if (chance(row == height - 1 ? 90 : 30)) generators.push_back(here);
      // The top row gets no such edge, as there is nothing above it to fall from.
      if (row < height - 1 && chance(50)) gaps.push_back({above, here});
    }
  }
  std::vector<std::string> colours = {"R", "G", "B", "Y", "P", "O"};
  // Keeps the first four to six colours.
  colours.resize(static_cast<size_t>(random.NextInt(4, 7)));
  auto level = std::make_shared<GenericLevelProfile>(rows, colours, generators);
  auto edges = std::make_shared<EdgeRules>();
  edges->FallThroughEdges = std::move(gaps);
  level->Board().Edges = std::move(edges);
  for (const auto& cell : level->Board().Cells) {
    if (!chance(4)) continue;
    cell->ElementExports.push_back(std::make_shared<CellElementProfile>());
    cell->ElementExports.back()->ClassId = "element_cell_encase";
  }
  return level;
}

// RANDOM_LEVELS and RANDOM_MOVES set the number of levels and of moves in each. RANDOM_SEED is the seed of
// the first level.
TEST(RandomLevels, SettleWithEveryCellFilledThatCanBe) {
  const int levels = ReadNumber("RANDOM_LEVELS", 50);
  const int moves = ReadNumber("RANDOM_MOVES", 30);
  const int firstSeed = ReadNumber("RANDOM_SEED", 1);
  int played = 0;
  for (int seed = firstSeed; seed < firstSeed + levels; ++seed) {
    // A failure names its seed. Running again with that RANDOM_SEED and RANDOM_LEVELS=1 repeats
    // just this level, because the seed decides both the board and the play.
    SCOPED_TRACE("RANDOM_SEED=" + std::to_string(seed));
    Random random(seed);
    const auto profile = MakeRandomLevel(random);
    try {
      GenericLevel level(profile, seed);
      auto& validation = *level.Session->GetWorker<SwapLevelValidationWorker>();
      // The session ends early if the board has no more moves.
      for (int move = 0; move < moves && !level.Session->IsDone(); ++move) {
        level.SwapByHint();
        ++played;
        ASSERT_EQ(FindUnfilledCell(level.Layout(), static_cast<int>(profile->GetBoardSize().Y)), "");
        ASSERT_TRUE(validation.AssertNoMatches());
      }
    } catch (const std::runtime_error& error) {
      // Some boards can't be created.
      const std::string reason = error.what();
      // Only this kind of error is accepted, whether it comes from building the level or from a
      // later move. Any other message fails the test.
      ASSERT_TRUE(reason.starts_with("Unable to create a")) << reason;
    }
  }
  // Refused boards and sessions that end early cost moves. At least half must remain, which is 750
  // of 1500 with the default numbers.
  EXPECT_GE(played, levels * moves / 2);
}

/// Makes a given number of moves.
class Player : public SwapAiResponder {
 public:
  KIND(Player, SwapAiResponder)
  void Act() override {
    // With no moves left the player stays idle, so the level can settle.
    if (Moves == 0) return;
    const bool wasPinged = SessionCallbacks->GetCallbacks().HasPing();
    SwapAiResponder::Act();
    // A call counts as a move only if it caused a ping that wasn't there before; calls that merely
    // wait leave the counter alone.
    if (!wasPinged && SessionCallbacks->GetCallbacks().HasPing()) --Moves;
  }
  int Moves = 0;
};

/// The packages of 20 moves of the automated player, as text.
std::string PlayAlone(int32_t seed) {
  const std::string row(8, '?');
  const std::vector<std::string> colours = {"R", "G", "B", "Y", "P"};
  GenericLevel level(
      std::make_shared<GenericLevelProfile>(std::vector<std::string>(8, row), colours,
                                            std::vector<CellPosition>{{7, 0}, {7, 3}, {7, 4}, {7, 7}}),
      seed);
  auto player = level.Session->AddResponder<Player>();
  player->SequencePlayerInput = "PLAYER_INPUT";
  player->AiLevel = AiResponder::AiLevelToddler;
  player->Moves = 20;
  while (player->Moves > 0) level.Settle();
  // The loop ends as soon as the last move is made, so its consequences still have to be played
  // out before the packages are taken.
  level.Settle();
  return level.TakeJson();
}

TEST(GenericLevel, TheSeedAloneRepeatsAPlayAlsoBesideAnother) {
  const std::string alone = PlayAlone(3);
  std::string beside;
  std::thread other([&] { beside = PlayAlone(5); });
  const std::string again = PlayAlone(3);
  // The text written by the thread may be read only after the join.
  other.join();
  EXPECT_TRUE(alone == again);
  // Different seeds must give different plays; otherwise the equality above would prove little.
  EXPECT_FALSE(alone == beside);
}

}  // namespace
