/*
 * Tests swaps from the touch to the match, and the validation that keeps a board playable. Most
 * tests build a SwapBoard, send touches or run one mechanic, and compare the packages sent to the
 * view in the short form made by Take. Board texts list the top row first, so the cell (0, 0) is
 * the first letter of the last text.
 */
#include <gmock/gmock.h>

#include "level/match3/SwapBoard.h"
#include "level/match3/cascade/CascadePushExtension.h"
#include "level/match3/cascade/SwapPushInputWorker.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Lines = std::vector<std::string>;

/// The packages sent to the view, in short form.
Lines Take(PlayLevel& play) {
  // The order of the packages is kept, and types not named here are left out. Tests also call this
  // to discard what was sent so far.
  Lines told;
  for (const auto& package : play.TakePackages()) {
    if (const auto* selection = As<SwapInputSelectionUpdate>(package.get())) {
      told.push_back(selection->IsSelection ? "pick up" : "let go");
    } else if (const auto* swap = As<SwapUpdatePackage>(package.get())) {
      told.push_back(fmt::format("{} > {} {}", swap->FirstCell.ToString(), swap->SecondCell.ToString(),
                                 swap->IsSuccessfulSwap ? "swapped" : "refused"));
    } else if (const auto* shuffle = As<BoardShuffleUpdatePackage>(package.get())) {
      // The new positions are read only once the shuffle is over.
      told.push_back(shuffle->IsShuffling
                         ? "shuffle"
                         : fmt::format("shuffled {}", shuffle->NewPositionsAfterTheShuffle->size()));
    } else if (const auto* hint = As<HintUpdatePackage>(package.get())) {
      told.push_back(fmt::format("hint {}", hint->HintCells.size()));
    }
  }
  return told;
}

TEST(SwapInput, ADragInsideThePieceSwapsAndTheMatchIsFound) {
  SwapBoard board({"GBYPO", "RGRRB"});
  PlayLevel& play = board.Play;
  play.Start();
  const MatchThreeElement* dragged = &board.Piece(0, 0);
  play.Touch(CellPosition{0, 0}, TouchState::Began);
  // The offset is measured from the middle of the piece. At 0.39 nothing happens yet; at 0.4 the
  // swap starts, although the finger is still over the same cell.
  play.Touch(CellPosition{0, 0}, TouchState::Mid, {0.39, 0});
  EXPECT_THAT(Take(play), ElementsAre("pick up"));
  play.Touch(CellPosition{0, 0}, TouchState::Mid, {0.4, 0});
  EXPECT_THAT(Take(play), ElementsAre("let go", "0, 0 > 0, 1 swapped"));
  EXPECT_THAT(board.Rows(), ElementsAre("GBYPO", "GRRRB"));
  // Compares addresses: the piece itself has moved to the other cell, rather than the two cells
  // trading colours.
  EXPECT_EQ(&board.Piece(0, 1), dragged);
  EXPECT_EQ(board.Piece(0, 0).MovementTick, 0);
  EXPECT_EQ(board.Piece(0, 1).MovementTick, 0);

  EXPECT_FALSE(board.Act<MoveSearchMatchMechanic>());
  ASSERT_EQ(board.Events().AllEvents.size(), 2u);
  EXPECT_EQ(As<SwapEvent>(board.Events().AllEvents[0].get())->TouchedElement->Element, dragged);
  const auto* match = As<MatchEvent>(board.Events().AllEvents[1].get());
  ASSERT_TRUE(match);
  EXPECT_EQ(match->CreationId, "pattern_line-3");
  // Of the three pieces in the match, only the dragged one has moved. Its cell is therefore the
  // critical one, and its way from (0, 0) to (0, 1) gives the direction.
  EXPECT_EQ(match->CriticalCell, &board.At(0, 1));
  EXPECT_EQ(match->CriticalDirection, SquareDirection::Right);
  EXPECT_EQ(match->MatchComboNumber, 1);
}

TEST(SwapInput, ARefusedSwapLeavesTheBoardAsItWasAndWaitsForANewTouch) {
  // Swapping the first two pieces of the lower row gives GRBRP, which has no three in a row.
  const Lines rows = {"GBYPO", "RGBRP"};
  SwapBoard board(rows);
  PlayLevel& play = board.Play;
  play.Start();
  // This position lies outside the board, so the check below can tell a restored value from one
  // that the attempted swap wrote.
  board.Piece(0, 0).LastPosition = CellPosition{7, 7};
  play.Touch(CellPosition{0, 0}, TouchState::Began);
  play.Touch(CellPosition{0, 1}, TouchState::Mid);
  EXPECT_THAT(Take(play), ElementsAre("pick up", "let go", "0, 0 > 0, 1 refused"));
  EXPECT_EQ(board.Rows(), rows);
  EXPECT_EQ(board.Piece(0, 0).LastPosition, (CellPosition{7, 7}));
  EXPECT_EQ(board.Piece(0, 1).LastPosition, std::nullopt);
  // A refused swap doesn't count as a move, so the tick keeps its starting value.
  EXPECT_EQ(board.Rules().MovementTick, -1);

  // The finger is still down, but after a refusal further dragging does nothing until a touch
  // begins anew.
  play.Touch(CellPosition{0, 0}, TouchState::Mid);
  EXPECT_THAT(Take(play), IsEmpty());
  play.Touch(CellPosition{0, 0}, TouchState::Began);
  EXPECT_THAT(Take(play), ElementsAre("pick up"));
}

TEST(SwapInput, OnlyADragTowardsANeighbourSwaps) {
  struct Case {
    std::string Name;
    CellPosition Where;
    TouchState State;
    Point At;
    // What is told after the initial "pick up", which the loop takes away first.
    Lines Told;
  };
  // At (0.5, 0.5) both parts exceed the 0.4 that suffices for a straight drag, yet no direction
  // prevails and nothing happens. At (0.8, 0.4) the horizontal part prevails and the piece goes
  // right.
  const Case cases[] = {
      {"a tap", {0, 0}, TouchState::End, {}, {"let go"}},
      {"a diagonal within the piece", {0, 0}, TouchState::Mid, {0.5, 0.5}, {}},
      {"a diagonal neighbour", {1, 1}, TouchState::Mid, {}, {}},
      {"lifted far away", {0, 3}, TouchState::End, {}, {"let go"}},
      {"off the board", {0, -1}, TouchState::Mid, {}, {}},
      {"an empty cell", {1, 0}, TouchState::Mid, {}, {}},
      {"upwards onto the empty cell", {0, 0}, TouchState::Mid, {0, 1}, {}},
      {"to the right", {0, 0}, TouchState::Mid, {0.8, 0.4}, {"let go", "0, 0 > 0, 1 swapped"}},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.Name);
    SwapBoard board({".BYPO", "RGRRB"});
    board.Play.Start();
    board.Play.Touch(CellPosition{0, 0}, TouchState::Began);
    Take(board.Play);
    board.Play.Touch(test.Where, test.State, test.At);
    EXPECT_EQ(Take(board.Play), test.Told);
  }
}

TEST(SwapInput, InAPushLevelTheSwapTurnsTheFall) {
  TextBoard board({"GB", "RY"});
  PushCommunicator* push = nullptr;
  SwapPushInputWorker* swaps = nullptr;
  // Make runs this function before it returns, so both pointers are set when the checks begin. The
  // session is kept in a variable because the objects belong to it.
  const auto session = TestSession::Make([&](TestSession& made) {
    made.AddCommunicator<MatchThreeBoardCommunicator>()->ReplaceModule(board.Board.GetModule());
    push = made.AddCommunicator<PushCommunicator>();
    swaps = made.AddWorker<SwapPushInputWorker>();
  });
  EXPECT_EQ(push->LatestGravityDirection, -1);
  swaps->DoSwapMove(board.At(0, 0), board.At(0, 1));
  // The fall follows the swap from the first cell to the second: (0, 0) to (0, 1) is Right, and
  // (1, 1) to (0, 1) is Bottom. The order of the arguments therefore matters.
  EXPECT_EQ(push->LatestGravityDirection, SquareDirection::Right);
  EXPECT_THAT(board.Rows(), ElementsAre("GB", "YR"));
  swaps->DoSwapMove(board.At(1, 1), board.At(0, 1));
  EXPECT_EQ(push->LatestGravityDirection, SquareDirection::Bottom);
}

TEST(SwapInput, ACopyOfTheBoardAnswersLikeTheBoardItself) {
  SwapBoard board({"GBYPO", "RGRRB"});
  for (const bool isDirect : {true, false}) {
    const auto matches =
        board.Swaps().GetMatchesForSwap(board.At(0, 0), board.At(0, 1), isDirect, true, false);
    ASSERT_EQ(matches.size(), 1u);
    EXPECT_EQ(matches[0]->Elements.size(), 3u);
    EXPECT_EQ(matches[0]->CriticalCell->GetPosition().A, 0);
    // The swap is only tried out, so the board must read as before in both modes.
    EXPECT_THAT(board.Rows(), ElementsAre("GBYPO", "RGRRB"));
  }
  // Rocks can't be swapped.
  SwapBoard rocks({"R#RR"});
  // An exchange would give #RRR, a line of three. The empty result thus comes from the rock and
  // not from a lack of matching pieces.
  EXPECT_THAT(rocks.Swaps().GetMatchesForSwap(rocks.At(0, 0), rocks.At(0, 1), true, true, false), IsEmpty());
}

TEST(MoveValidation, TheTurnStartsWithAHintAndAShuffleWhereNeeded) {
  SwapBoard playable({"GBYPO", "RGRRB"});
  EXPECT_TRUE(playable.Act<ValidSwapMoveSearchMechanic>());
  EXPECT_THAT(Take(playable.Play), ElementsAre("hint 2"));
  EXPECT_THAT(playable.Rows(), ElementsAre("GBYPO", "RGRRB"));

  // The rock stays in place; the pieces are shuffled until there is a valid move and no match.
  SwapBoard stuck({"RGBR", "GB#G", "BRGR"});
  EXPECT_TRUE(stuck.Act<ValidSwapMoveSearchMechanic>());
  // There are twelve cells, and the rock doesn't take part, which leaves eleven.
  EXPECT_THAT(Take(stuck.Play), ElementsAre("shuffle", "shuffled 11", "hint 2"));
  EXPECT_TRUE(As<Rock>(&stuck.Piece(1, 2)));
  EXPECT_TRUE(stuck.Validation().AssertNoMatches());
  // Both modes of the search have to find the same number of moves.
  EXPECT_EQ(stuck.Validation().GetAllPossibleMoves({}, true).size(),
            stuck.Validation().GetAllPossibleMoves({}, false).size());

  // A random arrangement of only three colours nearly always contains a match.
  SwapBoard crowded({"RGBRGBRG", "GBRGBRGB", "BRGBRGBR", "RGBRGBRG", "GBRGBRGB", "BRGBRGBR", "RGBRGBRG"});
  EXPECT_FALSE(crowded.Validation().ShuffleUntilOneValidMoveFound().empty());
  EXPECT_TRUE(crowded.Validation().AssertNoMatches());

  // Four different colours can never form a line, so the shuffle is announced and carried out
  // before the search gives up.
  SwapBoard hopeless({"RGBY"});
  EXPECT_THROW(hopeless.Act<ValidSwapMoveSearchMechanic>(), std::runtime_error);
  EXPECT_THAT(Take(hopeless.Play), ElementsAre("shuffle", "shuffled 4"));
}

TEST(MoveValidation, TheStartingBoardIsBuiltWithItsItemsOrRefused) {
  SwapBoard board({"GBYPO", "RGRRB"});
  // Both items have the same preferred cell.
  const auto find = [](const BoardLayout& built, const std::vector<Cell*>& chosen) {
    ReplacementSet::ReplacementResults results;
    for (Cell* cell : built.GetAllCells()) {
      // Takes the first cell that no earlier item has chosen. Both items want the same cell, so
      // the second one moves on to the next, which gives the two rocks side by side.
      if (!results.ChosenCell && std::find(chosen.begin(), chosen.end(), cell) == chosen.end()) {
        results.ChosenCell = cell;
      }
    }
    return results;
  };
  for (int i = 0; i < 2; ++i)
    board.Validation().AddReplacementSet({find, ElementOption("element_cell_rock", {})});
  board.Board.Load(MakeTextBoardProfile({"GBYRR", "RGRBP"}));
  board.Validation().CreateValidBoard();
  EXPECT_THAT(board.Rows(), ElementsAre("GBYRR", "##RBP"));

  // A single row of three equal pieces is a match in every arrangement, so no correction can help.
  SwapBoard matched({"RRR"});
  matched.Board.Load(MakeTextBoardProfile({"RRR"}));
  EXPECT_THROW(matched.Validation().CreateValidBoard(), std::runtime_error);
  // This match is part of the level, so building the board again can't remove it. The board is corrected
  // instead.
  SwapBoard mended({"RRRB", "GYGB"});
  mended.Board.Load(MakeTextBoardProfile({"RRRB", "GYGB"}));
  mended.Validation().CreateValidBoard();
  EXPECT_TRUE(mended.Validation().IsCurrentBoardValid());
  // With so few colours, exchanging single pieces leaves matches. Shuffles remove them.
  const std::vector<std::string> twoColours = {"RGRGGRGG", "RRGGGRGR", "GRRGRRGG", "GGRGRRRG",
                                               "GGRGGGRG", "GGRRGGRR", "RGRRGGGR"};
  SwapBoard crowded(twoColours);
  crowded.Board.Load(MakeTextBoardProfile(twoColours));
  crowded.Validation().CreateValidBoard();
  EXPECT_TRUE(crowded.Validation().IsCurrentBoardValid());
  // The initial board has no valid move; a shuffle creates one.
  SwapBoard stuck({"RGBR", "GBYG", "BRGR"});
  stuck.Validation().CreateValidBoard();
  EXPECT_TRUE(stuck.Validation().IsCurrentBoardValid());
}

}  // namespace
