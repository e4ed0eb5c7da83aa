/*
 * Tests matching by tracing a path, on square and on hexagonal cells, and the hexagon geometry
 * underneath. TraceBoard sets up a session with a single tracing mechanic; its Trace method plays
 * a finger gesture and returns the updates in short form. The last two tests need no session and
 * check the cells of each grid form and the conversion between points and cells.
 */
#include "level/match3/input/TraceMatchInputProcessorMechanic.h"

#include <gmock/gmock.h>

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/board/HexLayout.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/TestSession.h"
#include "level/match3/matching/AdjacencyMatchModule.h"

namespace {

using testing::ElementsAre;
using Lines = std::vector<std::string>;

/// The usual pieces on hexagonal cells.
class HexBoardFactory : public TextBoardFactory {
 public:
  std::shared_ptr<BoardLayout> MakeBaseBoardLayout(Point size) const override {
    // Only the layout differs from the usual board. The main layer has to be added here, since
    // this layout is made from scratch.
    auto layout = std::make_shared<HexLayout>(size);
    layout->AddLayer<MainLayer>();
    return layout;
  }
};

/// A board that is played by tracing a path.
class TraceBoard : public TextBoard {
 public:
  explicit TraceBoard(const Lines& rows,
                      std::shared_ptr<MatchThreeBoardFactory> factory = std::make_shared<TextBoardFactory>())
      : TextBoard(rows, std::move(factory)), Play(TestSession::Make([this](TestSession& session) {
          session.AddCommunicator<BoardCommunicator>()->ReplaceModule(Board.GetModule());
          session.AddCommunicator<MatchCommunicator>()->AddMatchModule(
              std::make_shared<AdjacencyMatchModule>());
          // Events and Validation are set while Play is initialised. Both are declared before
          // Play, so their null defaults are already in place and don't overwrite these values.
          Events = session.AddCommunicator<EventCommunicator>();
          session.AddCommunicator<CellPositionInputCommunicator>();
          session.AddInputReceiver<CellPositionLevelInputReceiver>();
          Validation = session.AddWorker<TraceLevelValidationWorker>();
          auto sequence = std::make_shared<LevelMechanicSequence>();
          sequence->ExitCondition = SequenceExitCondition::OnManualExitCommand;
          sequence->AddMechanic<TraceMatchInputProcessorMechanic>();
          session.AddSequence(sequence);
        })) {
    Play.Start();
  }

  /// Traces these cells with a finger. Returns the length of the path in each update, with "done" when it is
  /// completed.
  Lines Trace(const std::vector<CellPosition>& cells) {
    // The first cell is recognised by its position, so a path that returns there sends Began a
    // second time instead of Mid.
    for (const CellPosition cell : cells)
      Play.Touch(cell, cell == cells.front() ? TouchState::Began : TouchState::Mid);
    Play.Touch(cells.back(), TouchState::End);
    Lines told;
    for (const auto& update : Play.Take<TraceUpdatePackage>())
      told.push_back(std::to_string(update->CurrentCellsTraced.size()) +
                     (update->IsCompleted ? " done" : ""));
    return told;
  }

  EventCommunicator* Events = nullptr;
  TraceLevelValidationWorker* Validation = nullptr;
  PlayLevel Play;
};

}  // namespace

TEST(TraceInput, FollowsTheFingerAndMatchesWhenItIsLifted) {
  struct Case {
    std::vector<CellPosition> Cells;
    Lines Told;
    size_t Matches;
  };
  // Each update shows the length of the path. A cell of another colour repeats the length, a step
  // back to the previous cell shortens it, and a rock at the start gives no update, so the path
  // begins at the next cell. Lifting the finger gives "0 done" for three or more cells and a plain
  // "0" for fewer.
  const Case cases[] = {
      {{{1, 0}, {1, 1}, {0, 1}}, {"1", "2", "3", "0 done"}, 1},
      {{{1, 0}, {1, 1}}, {"1", "2", "0"}, 0},                            // too short
      {{{1, 0}, {1, 1}, {0, 1}, {1, 1}}, {"1", "2", "3", "2", "0"}, 0},  // back to the previous cell
      {{{1, 0}, {1, 1}, {1, 2}, {0, 1}, {1, 0}}, {"1", "2", "2", "3", "0 done"}, 1},  // another colour
      {{{0, 2}, {0, 1}, {1, 1}, {1, 0}}, {"1", "2", "3", "0 done"}, 1},               // starts on a rock
  };
  for (const Case& test : cases) {
    TraceBoard board({"RRGR", "GR#B"});
    EXPECT_EQ(board.Trace(test.Cells), test.Told);
    EXPECT_EQ(board.Events->AllEvents.size(), test.Matches);
  }
}

TEST(TraceInput, AGroupThatTouchesIsAMove) {
  TraceBoard board({"RRGR", "GR#B"});
  const LevelSessionRandomManager::Scope random(board.Play.Session->GetRandom());
  // The three R at (1, 0), (1, 1) and (0, 1) touch. The one at (1, 3) is cut off, and in the
  // second board only two R touch.
  EXPECT_EQ(board.Validation->AssertOneValidMove().size(), 3u);
  TraceBoard stuck({"RRGR", "GB#B"});
  EXPECT_TRUE(stuck.Validation->AssertOneValidMove().empty());
}

TEST(HexBoard, IsPlayedLikeASquareOne) {
  // The middle cell has all other cells as neighbours except (0, 0) and (2, 2).
  TraceBoard board({"RBG", "BRB", "GBR"}, std::make_shared<HexBoardFactory>());
  const BoardLayout& layout = board.Board.Layout();
  EXPECT_EQ(layout.GetAllNeighbors(board.At(1, 1)).size(), 6u);
  EXPECT_EQ(layout.GetNeighborFromDirection(board.At(1, 1), HexDirection::BottomRight), &board.At(2, 0));
  // The third hexagon coordinate is minus the sum of the other two. The differences here are 2, -1
  // and -1, and the largest of them is the distance.
  EXPECT_EQ(layout.Distance({0, 0}, {2, -1}), 2);
  EXPECT_EQ(layout.GetDirectionOfNeighbor(board.At(0, 0), board.At(1, 1)), -1);
  EXPECT_EQ(layout.GetOpposingDirection(HexDirection::TopLeft), HexDirection::BottomRight);
  // The three R lie on a diagonal of the text, and each is a neighbour of the next on hexagonal
  // cells.
  EXPECT_THAT(board.Trace({{2, 0}, {1, 1}, {0, 2}}), ElementsAre("1", "2", "3", "0 done"));
}

TEST(HexGrid, HasTheCellsOfItsForm) {
  using Form = HexGrid::Formation;
  struct Case {
    Form Formation;
    int Width;
    int Height;
    size_t Cells;
    // The last cell tells forms apart that have equally many cells, such as OutIn and InOut with
    // ten each. It also fixes the order in which the grid is filled.
    CellPosition Last;
  };
  // The counts can be worked out by hand: Rect has 3 x 2 cells, Parallel 3 x 3, Triangle 3 + 2 +
  // 1, and Hexagon a centre with two rings, 1 + 6 + 12.
  const Case cases[] = {{Form::Rect, 3, 2, 6, {2, 0}},     {Form::Parallel, 2, 9, 9, {2, 2}},
                        {Form::Triangle, 2, 9, 6, {2, 0}}, {Form::Hexagon, 4, 9, 19, {2, 0}},
                        {Form::OutIn, 3, 4, 10, {0, 3}},   {Form::InOut, 3, 4, 10, {1, 3}}};
  const HexPositioning positioning(HexPositioning::Flat, {1, 1}, {0, 0});
  for (const Case& test : cases) {
    SCOPED_TRACE(static_cast<int>(test.Formation));
    const HexGrid grid(test.Width, test.Height, positioning, test.Formation);
    EXPECT_EQ(grid.Map.size(), test.Cells);
    EXPECT_EQ(grid.Map.back(), test.Last);
  }
}

TEST(HexPositioning, FindsItsWayBetweenPointsAndCells) {
  // Halves go to the even neighbour: 0.5 becomes 0 and 1.5 becomes 2. Rounding halves away from
  // zero would give Hex(1, -1) in the first case.
  EXPECT_EQ(HexFractional::HexRound({0.5, -0.5, 0}), Hex(0, 0));
  EXPECT_EQ(HexFractional::HexRound({1.5, -1.5, 0}), Hex(2, -2));
  EXPECT_THAT(HexFractional::HexLinedraw({0, 0}, {3, 0}),
              ElementsAre(Hex(0, 0), Hex(1, 0), Hex(2, 0), Hex(3, 0)));
  for (const HexOrientation& orientation : {HexPositioning::Flat, HexPositioning::Pointy}) {
    // The two sizes and the two parts of the origin differ, so mixing up X and Y would break the
    // way there and back.
    const HexPositioning positioning(orientation, {2, 3}, {5, 7});
    const Point point = positioning.PositionToPixel({-3, 4});
    EXPECT_EQ(HexFractional::HexRound(positioning.PixelToHex(point)), Hex(-3, 4));
    // Adjacent cells share corners.
    const Point corner = positioning.PolygonCorners({0, 0})[0];
    // One corner of the first cell must coincide with some corner of its neighbour. They are
    // compared by distance because both are computed in floating point.
    const auto beside = positioning.PolygonCorners(HexDirection::TrueDirections[HexDirection::TopRight]);
    EXPECT_TRUE(
        std::ranges::any_of(beside, [&](Point other) { return Point::Distance(corner, other) < 1e-9; }));
  }
  // An angle of 30 degrees shifts the end of this vertical path to the left by three units.
  const HexPositioning flat(HexPositioning::Flat, {1, 1}, {0, 0});
  const auto path = flat.Path(Hex(2, 0), Hex(2, 3), 30);
  EXPECT_EQ(path.Travelled.front(), Hex(2, 0));
  // With size 1, the centres of flat hexagons are √3 apart vertically. Three steps make 3√3, and
  // times tan 30° = 1/√3 that is 3.
  EXPECT_NEAR(path.CriticalPoints[1].X, path.CriticalPoints[0].X - 3, 1e-9);
  EXPECT_EQ(HexLayout::GetHexInDirection({0, 0}, 2, HexDirection::Top), Hex(-1, 2));
}
