/*
 * Builds a level with a dispenser, a cannon and a three-cell conveyor belt, then plays turns until
 * the board asks for input again. In between, a conveyor move is sent by hand to check the view's
 * side of it.
 */
#include "level/rules/obstacles/ConveyorBeltController.h"
#include "level/rules/obstacles/ConveyorSection.h"
#include "level/view/BoardPlay.h"

/// After any action of the machines on the board, the session must wait for the player's next turn.
TEST_F(BoardPlay, ATurnWithMachinesComesToRest) {
  Load("03");
  // Both act in the first turn: the dispenser is full, and the cannon needs no charge.
  Place({5, 2}, "element_cell_dispenser!create_element_cell_tile#match_RED!layer_0");
  Place({5, 6}, "element_cell_cannon!direction_Left");
  auto belt = std::make_shared<ConveyorBeltControllerProfile>();
  belt->ClassId = ConveyorBeltController().ElementId;
  for (const int column : {3, 4, 5}) {
    auto section = std::make_shared<CellElementProfile>();
    section->ClassId = "element_cell_conveyor";
    section->VariantObjects.Set("direction", std::string("straight-horizontal"));
    // The belt is described twice, by a section on each of its cells and by the controller's list
    // of positions, so both must name the same cells.
    for (const auto& cell : Profile->Board->Cells) {
      if (cell->Position == PositionProfile{4, column}) cell->ElementExports.push_back(section);
    }
    belt->BeltPositions.push_back({4, column});
  }
  Profile->Board->BoardElements.push_back(belt);
  Start();
  PlayUntilInput();
  const ElementContainerPtr carried =
      Board->GetElementOnCellOnLayer<MainLayer>(Board->GetCellView(CellPosition{4, 5}));
  ASSERT_TRUE(carried);
  const auto views = Board->Object().GetComponentsInChildren<KQCellElementView>();
  EXPECT_EQ(std::ranges::count_if(
                views, [](const auto* view) { return As<ConveyorHood>(view->LastElement.get()) != nullptr; }),
            2)
      << "both ends of the belt are closed";
  auto move = std::make_shared<ConveyorMoveUpdatePackage>();
  // The piece goes from the last cell of the belt back to the first. Its cell and its drawn
  // position are checked separately, since either could be left behind.
  move->ElementsMoved.push_back({carried->UniqueId, {4, 5}, {4, 3}});
  Send(move);
  Settle();
  EXPECT_EQ(carried->GetCell(), Board->GetCellView(CellPosition{4, 3}));
  EXPECT_TRUE(carried->GetView()->GetTransform().Position().IsNear(carried->GetCell()->CellOffset));
  Swap();
  PlayUntilInput();
}
