/*
 * Checks when the gathering and harvesting modes count a target or collector towards the order,
 * and what happens to those that are queued, frozen or no longer needed. The tests place the
 * elements in gaps of a text board, optionally add a generator controller and a queue as board
 * elements, and play the red match with a single move. Because that move is the last, the sequence
 * in which the level stops tells whether the order was filled.
 */
#include <gmock/gmock.h>

#include "level/match3/cascade/CascadePushExtension.h"
#include "level/rules/elements/GatherCollector.h"
#include "level/rules/elements/GatherGeneratorController.h"
#include "level/rules/elements/HarvestCollector.h"
#include "level/rules/modes/GatherModeSessionProfile.h"
#include "level/rules/modes/HarvestModeSessionProfile.h"
#include "level/rules/modes/ModeLevel.h"

namespace {

// The match clears (0, 0) to (0, 2), so whatever stands in column 2 above it falls by one row. The
// tests rely on this fall to bring a target or collector to its place.
std::string GatherWithRedMatch(ModeLevel& level) {
  level.Show();
  level.Swap({1, 2}, {0, 2});
  return level.Show();
}

std::shared_ptr<GatherQueueControllerProfile> MakeQueue(int amount, const std::string& element) {
  auto queue = std::make_shared<GatherQueueControllerProfile>();
  // The id is read from a default-built controller, so that profile and element class can't drift
  // apart.
  queue->ClassId = GatherQueueController().ElementId;
  queue->ShortUniqueId = "default";
  queue->Amount = amount;
  queue->Element = std::make_shared<CellElementProfile>();
  queue->Element->ClassId = element;
  return queue;
}

std::shared_ptr<GatherGeneratorControllerProfile> MakeGenerators(bool hasDropQueue) {
  auto controller = std::make_shared<GatherGeneratorControllerProfile>();
  controller->ClassId = GeneratorController().ElementId;
  controller->ShortUniqueId = "default";
  controller->HasDropQueue = hasDropQueue;
  return controller;
}

}  // namespace

/// The move makes the target fall into a cell next to the collector.
TEST(GatherLevel, IsWonWithTheLastTarget) {
  // The board holds one target and the move collects it, so the play is won if the order is 1. A
  // queued element raises the order to 2 only if it is a target and the generators drop from the
  // queue, which is the second case.
  const struct {
    int Queued;
    const char* Element;
    bool DoGeneratorsDrop;
    const char* End;
  } cases[] = {{0, "element_cell_gather-target", true, "COMPLETE"},
               {1, "element_cell_gather-target", true, "INSERT_COIN_OR_LOSE"},
               {1, "element_cell_gather-target", false, "COMPLETE"},
               {1, "element_cell_tile", true, "COMPLETE"}};
  for (const auto& it : cases) {
    auto level = std::make_shared<GatherModeSessionProfile>();
    level->SetBoardProfile(MakeModeBoard({"GP.GPY",  //
                                          "YGRYGP",  //
                                          "RRP.YG"}));
    // The target falls from (2, 2) to (1, 2), diagonally above the collector at (0, 3).
    AddToCell(*level->Board, {2, 2}, "element_cell_gather-target");
    AddToCell(*level->Board, {0, 3}, "element_cell_gather-collector");
    // No cell gets a cascade generator here, so a queued target can't arrive during the play; the
    // queue matters just for the size of the order.
    if (it.Queued) {
      level->Board->BoardElements = {MakeGenerators(it.DoGeneratorsDrop), MakeQueue(it.Queued, it.Element)};
    }
    level->Moves = 1;
    ModeLevel play(level, MakePresets({{"Gather Customer", "element_cell_gather-target"}}));
    EXPECT_EQ(GatherWithRedMatch(play), it.End) << it.Queued << it.Element << it.DoGeneratorsDrop;
    // One target is collected in the lost case too, which shows that the loss comes from the
    // larger order and not from a missed target.
    EXPECT_EQ(play.Take<GathererHasCollectedTargetUpdate>().size(), 1u);
  }
}

TEST(GatherLevel, LeavesFrozenTargets) {
  auto level = std::make_shared<GatherModeSessionProfile>();
  level->SetBoardProfile(MakeModeBoard({"GPYGPY",  //
                                        "YGRY.P",  //
                                        "RRPG.G"}));
  AddToCell(*level->Board, {1, 4}, "element_cell_gather-target");
  // The target already stands right above the collector, so the encasing layer is what keeps it
  // from being collected. The match in the lower left corner doesn't touch that cell.
  AddToCell(*level->Board, {1, 4}, "element_cell_encase", {{"layer", 0}});
  AddToCell(*level->Board, {0, 4}, "element_cell_gather-collector");
  level->Moves = 1;
  ModeLevel play(level, MakePresets({{"Gather Customer", "element_cell_gather-target"}}));
  EXPECT_EQ(GatherWithRedMatch(play), "INSERT_COIN_OR_LOSE");
}

TEST(GatherLevel, DropsTargetsOnlyWhileTheBoardHoldsTooFew) {
  auto level = std::make_shared<GatherModeSessionProfile>();
  level->SetBoardProfile(MakeModeBoard(OneRedMatch));
  level->Moves = 1;
  const auto controller = MakeGenerators(true);
  // The rock is the sole weighted option, so new pieces that don't come from the queue can be
  // counted as rocks.
  GenerationSetProfile& option = controller->WeightedOptions["milk"];
  option.Profile = std::make_shared<CellElementProfile>();
  option.Profile->ClassId = "element_cell_rock";
  level->Board->BoardElements = {controller, MakeQueue(3, "element_cell_gather-target")};
  for (int column = 0; column < 6; ++column) {
    // AddToCell can't be used, because it makes a plain CellElementProfile and the generator also
    // needs its gravity direction.
    auto generator = std::make_shared<PushElementProfile>();
    generator->ClassId = "element_cell_cascade-generator";
    generator->AllowedGravityDirections = {SquareDirection::Top};
    for (const auto& cell : level->Board->Cells) {
      if (cell->Position == PositionProfile{2, column}) cell->ElementExports.push_back(generator);
    }
  }
  ModeLevel play(level, MakePresets({{"Gather Customer", "element_cell_gather-target"}}));
  GatherWithRedMatch(play);
  const auto& board = play.Session->GetCommunicator<BoardCommunicator>()->Layout();
  const auto& cells = board.GetAllCells();
  // The match leaves three gaps to refill. The board holds no target at first, so one comes from
  // the queue of 3; with it there the board has enough, and the other two new pieces are rocks.
  EXPECT_EQ(std::ranges::count_if(cells, [](const Cell* cell) { return cell->GetElement<GatherTarget>(); }),
            1);
  EXPECT_EQ(std::ranges::count_if(cells, [](const Cell* cell) { return cell->GetElement<Rock>(); }), 2);
}

/// The move makes the collector fall onto the zone.
TEST(HarvestLevel, IsWonWithTheLastCollector) {
  // With 0 the order is the one collector on the board, which falls from (2, 2) onto the zone at
  // (1, 2). With 2 the same fall leaves one wanting, and the move is spent.
  for (const int wanted : {0, 2}) {
    auto level = std::make_shared<HarvestModeSessionProfile>();
    level->SetBoardProfile(MakeModeBoard({"GP.GPY",  //
                                          "YGRYGP",  //
                                          "RRPGYG"}));
    AddToCell(*level->Board, {2, 2}, "element_cell_harvest-collector");
    AddToCell(*level->Board, {1, 2}, "element_cell_harvest-zone");
    level->Moves = 1;
    level->OverrideCustomerAmount = wanted;
    ModeLevel play(level, MakePresets({{"Harvest Customer", "element_cell_harvest-collector"}}));
    EXPECT_EQ(GatherWithRedMatch(play), wanted ? "INSERT_COIN_OR_LOSE" : "COMPLETE");
    EXPECT_EQ(play.Orders().CompletedCustomers.size(), wanted ? 0u : 1u);
  }
}

TEST(HarvestLevel, CollectorsThatNobodyNeedsLeave) {
  auto level = std::make_shared<HarvestModeSessionProfile>();
  level->SetBoardProfile(MakeModeBoard({"GP.GP.",  //
                                        "YGRYGP",  //
                                        "RRPGYG"}));
  // The collector in column 2 lands on the zone and fills the order of 1. The one in column 5 has
  // no zone below it and must leave by itself, which gives the single exit update.
  for (const int column : {2, 5}) AddToCell(*level->Board, {2, column}, "element_cell_harvest-collector");
  AddToCell(*level->Board, {1, 2}, "element_cell_harvest-zone");
  level->Moves = 1;
  level->OverrideCustomerAmount = 1;
  ModeLevel play(level, MakePresets({{"Harvest Customer", "element_cell_harvest-collector"}}));
  EXPECT_EQ(GatherWithRedMatch(play), "COMPLETE");
  EXPECT_EQ(play.Take<HarvestCollectorExitUpdate>().size(), 1u);
}
