#include <gtest/gtest.h>

#include "level/match3/SwapBoard.h"
#include "level/match3/input/SwapAiResponder.h"

namespace {

TEST(SwapAi, PlaysAValidSwapAsTouchesAndFailsWithoutOne) {
  SwapBoard board({"GBYPO", "RGRRB"});
  const auto player = board.Play.Session->AddResponder<SwapAiResponder>();
  player->SequencePlayerInput = "Input";
  board.Play.Start();
  player->AiLevel = AiResponder::AiLevelToddler;
  // Touches a cell, then drags to the next. The swap is not resolved here, so the next cycle would make
  // another move.
  board.Play.Step();
  board.Play.Step();
  const auto swaps = board.Play.Take<SwapUpdatePackage>();
  ASSERT_EQ(swaps.size(), 1u);
  EXPECT_TRUE(swaps[0]->IsSuccessfulSwap);

  SwapBoard stuck({"GBYPO", "RYGOB"});
  const auto helpless = stuck.Play.Session->AddResponder<SwapAiResponder>();
  helpless->SequencePlayerInput = "Input";
  stuck.Play.Start();
  helpless->AiLevel = AiResponder::AiLevelToddler;
  EXPECT_THROW(stuck.Play.Step(), std::runtime_error);
}

}  // namespace
