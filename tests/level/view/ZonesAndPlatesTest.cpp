/*
 * Checks that the board's view and the rules agree once play has come to rest. The first test
 * needs no board and maps a zone's borders to a shape name and its inner corners. The others load
 * level "01", alter its profile, call Start and let PlayUntilInput run to the next player turn.
 * After Swap they look for pieces that are missing, misplaced, scaled or hidden, or for a board
 * that never settles.
 */
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/rules/obstacles/ObstacleMix.h"
#include "level/view/BoardPlay.h"
#include "level/view/animation/BoardExpansiveAnimationsController.h"
#include "level/view/board/ZoneViewExtension.h"

using testing::ElementsAre;

namespace {

// A corner becomes an inner corner only if the sides next to it aren't listed. TopRight alone
// leaves the shape "full" and gives "TR", whereas TopLeft together with Left and Top gives
// nothing, and only BottomRight remains as "BR".
TEST(Zones, TheirOpenSidesChooseTheShape) {
  using D = SquareDirection;
  struct Case {
    std::vector<int> Borders;
    const char* Shape;
    std::vector<std::string> InnerCorners;
  };
  const Case cases[] = {
      {{}, "full", {}},
      {{D::TopRight}, "full", {"TR"}},
      {{D::Left, D::Top, D::TopLeft, D::BottomRight}, "left_corner_top", {"BR"}},
      {{D::Bottom, D::Right, D::Top}, "river_h_right", {}},
      {{D::Left, D::Right, D::Bottom}, "river_v_bottom", {}},
      {{0, 1, 2, 3, 4, 5, 6, 7}, "1x1", {}},
  };
  for (const Case& zone : cases) {
    EXPECT_EQ(ZoneViewExtension::GetLocationString(zone.Borders), zone.Shape);
    EXPECT_EQ(ZoneViewExtension::GetInnerCorners(zone.Borders), zone.InnerCorners) << zone.Shape;
  }
}

/// Plates remove pieces and return them, frost spreads and a jar fills: the view must stay consistent with
/// the rules.
TEST_F(BoardPlay, AfterTurnsWithObstaclesThePiecesStandWhereTheRulesHaveThem) {
  Load("01");
  // Appends to the cell's exports, so a second call for {4, 5} stacks the lock on the flipper. A
  // position that the level lacks adds nothing and reports nothing.
  const auto add = [&](CellPosition position, const char* id) {
    auto element = std::make_shared<CellElementProfile>();
    element->ClassId = id;
    for (const auto& cell : Profile->Board->Cells) {
      if (cell->Position == position) cell->ElementExports.push_back(element);
    }
  };
  add({5, 5}, "element_cell_flipper");
  add({4, 5}, "element_cell_flipper");
  add({4, 5}, "element_cell_lock");
  add({2, 1}, "element_cell_frost-spread");
  Place({2, 3}, "element_cell_color-energizer!color_RED!layer_4");
  Start();
  PlayUntilInput();
  for (int turn = 0; turn < 4; ++turn) {
    Swap();
    PlayUntilInput();
    // The piece transforms are compared with their resting values below, so movement that is still
    // running when input opens needs time to finish.
    Run(1);
    for (const Cell* cell :
         Session->GetCommunicator<BoardCommunicator>()->CellRelationships().GetAllCells()) {
      const CellPosition position = cell->GetPosition();
      SCOPED_TRACE(fmt::format("turn {}, {}, {}", turn, position.A, position.B));
      const CellElement* element = cell->GetElementOnLayer<MainLayer>();
      const auto shown = Board->GetElementOnCellOnLayer<MainLayer>(Board->GetCellView(position));
      // Both sides must agree on an empty cell before either pointer is dereferenced. The ids are
      // then compared, because a piece of the right kind could still be the wrong one.
      ASSERT_EQ(shown != nullptr, element != nullptr);
      if (!element) continue;
      ASSERT_EQ(shown->UniqueId, element->UniqueId);
      const Transform& place = shown->GetView()->GetTransform();
      EXPECT_TRUE(place.Position().IsNear(shown->GetCell()->CellOffset));
      EXPECT_TRUE(place.LocalScale().IsNear({1, 1, 1}));
      EXPECT_TRUE(shown->GetView()->Object().IsActive());
    }
  }
  // The jar must stay in the middle of its four cells, even if it is placed repeatedly.
  const CellContainerPtr first = Board->GetCellView(CellPosition{2, 3}),
                         last = Board->GetCellView(CellPosition{3, 4});
  KQCellElementView* jar = ViewAt({2, 3});
  // Only the first cell is passed in, yet the jar belongs halfway along the diagonal from {2, 3}
  // to {3, 4}, which is the centre of its four cells.
  jar->Reposition(first);
  EXPECT_TRUE(
      jar->SpineAdapter->GetTransform()->Position().IsNear(Lerp(first->CellOffset, last->CellOffset, 0.5f)));
}

/// After any combination of obstacles, the session must wait for the player's next turn. OBSTACLE_BOARDS sets
/// the number of boards, OBSTACLE_FIRST the number of the first board.
TEST_F(BoardPlay, TurnsOnBoardsWithAllObstaclesComeToRest) {
  // Text that isn't a number counts as 0, because atoi returns 0 for it.
  const auto number = [](const char* name, int otherwise) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
  };
  const int first = number("OBSTACLE_FIRST", 5);
  for (int board = first; board < first + number("OBSTACLE_BOARDS", 1); ++board) {
    // The seed depends only on the board's number, so a failing board can be repeated alone: board
    // 5 has the seed 185.
    ObstacleMix mix(board * 37);
    SCOPED_TRACE(fmt::format("board {}: {}", board, mix.Name()));
    Load("01");
    Profile->Board = mix.MakeLevel(20)->Board;
    Start();
    PlayUntilInput();
    for (int turn = 0; turn < 3 && !HasFatalFailure(); ++turn) {
      Swap();
      PlayUntilInput();
    }
    // A fatal assertion inside a helper leaves only that helper, so the test has to stop by
    // itself.
    if (HasFatalFailure()) return;
  }
}

/// The piece moves under a cover, where no entry animation is played.
TEST_F(BoardPlay, AForcedShuffleLeavesNoPieceInvisible) {
  Load("01");
  for (const auto& cell : Profile->Board->Cells) {
    if (cell->Position != PositionProfile{3, 3}) continue;
    cell->ElementExports.push_back(std::make_shared<CellElementProfile>());
    cell->ElementExports.back()->ClassId = "element_cell_encase";
  }
  Start();
  PlayUntilInput();
  const auto covered = Board->GetElementOnCellOnLayer<MainLayer>(Board->GetCellView(CellPosition{3, 3}));
  const auto free = Board->GetElementOnCellOnLayer<MainLayer>(Board->GetCellView(CellPosition{4, 4}));
  // The two pieces trade places: the covered one goes to {4, 4} and the free one goes under the
  // cover at {3, 3}. Both pointers were fetched before the shuffle, so the checks below follow the
  // pieces and not the cells.
  std::vector<ElementShufflePackage> positions = {{covered->UniqueId, {4, 4}}, {free->UniqueId, {3, 3}}};
  const WatcherPtr watcher = BaseUpdatePackageWatcher::Wrap(std::make_shared<UpdatePackage>(), {});
  Board->GetBoardExpansiveAnimationsController()->StartForcedShuffleAnimation(positions, watcher);
  Run(3);
  for (const auto& piece : {covered, free}) {
    EXPECT_TRUE(piece->GetView()->Object().IsActive());
    EXPECT_TRUE(piece->GetView()->GetTransform().Position().IsNear(piece->GetCell()->CellOffset));
  }
  EXPECT_EQ(free->GetCell()->GetBoardPosition(), (CellPosition{3, 3}));
}

}  // namespace
