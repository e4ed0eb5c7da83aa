/*
 * Plays small boards of three rows with machines on them and checks the pieces and update packages
 * that result. Rows are written from the top, but positions count from the bottom, so {2, 5} lies
 * in the first string. OneTurn plays a real swap and leaves the packages of that turn to be read,
 * while HitPlay sends hits straight into the event queue and empties it. A test finishes its level
 * profile first, because the session is built from it in the constructor of the play.
 */
#include <gmock/gmock.h>

#include "level/engine/session/EventCommunicator.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "level/rules/modes/ModeLevel.h"
#include "level/rules/obstacles/ConveyorBeltController.h"
#include "level/rules/obstacles/ElementDispenser.h"
#include "level/rules/obstacles/FlipperObstacle.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "level/rules/powerups/LineClearEffectPackage.h"

namespace {

using testing::ElementsAre;

// The default is a plain level; the farm test asks for a profile with customers. The result isn't
// const, so a test can keep adding elements until a play takes it.
template <class Profile = KQSessionProfile>
std::shared_ptr<Profile> MakeLevel(const std::vector<std::string>& rows) {
  auto level = std::make_shared<Profile>();
  level->SetBoardProfile(MakeModeBoard(rows));
  level->Moves = 1;
  return level;
}

/// Makes the red match in the lower left corner, which ends the only turn.
struct OneTurn : ModeLevel {
  explicit OneTurn(const std::shared_ptr<const KQSessionProfile>& level,
                   const std::shared_ptr<const KQRequiredLevelDataProfile>& data = MakePresets({}))
      : ModeLevel(level, data) {
    Show();
    // Drops the packages of the start, so that a later Take finds those of the turn.
    TakePackages();
    // The board needs R at {0, 0}, {0, 1} and {1, 2}. With "YGRYGP" above "RRPGYG", the swap
    // exchanges R and P, and the bottom row then begins with RRR.
    Swap({1, 2}, {0, 2});
    Show();
  }
};

/// Hits single cells and runs all reactions immediately.
struct HitPlay : ModeLevel {
  explicit HitPlay(const std::shared_ptr<const KQSessionProfile>& level) : ModeLevel(level, MakePresets({})) {
    Sequence.SetSession(Session.get(), nullptr);
    Sequence.PackageExportMode = SequencePackageExportMode::AfterSingleIteration;
  }
  // A position may be listed repeatedly, and each entry is a hit of its own: {first, first} hits
  // one cell twice. No turn ends here, so an element that waits for the end of a turn keeps
  // waiting.
  void Hit(const std::vector<CellPosition>& positions) {
    std::vector<Cell*> cells;
    for (const CellPosition position : positions) cells.push_back(&At(position));
    auto& events = *Session->GetCommunicator<EventCommunicator>();
    HitEvent::SendHitEvents(events, HitType::Adjacent, cells, nullptr, nullptr, "");
    // Keeps the session's random source in scope for as long as the handlers run.
    const LevelSessionRandomManager::Scope random(Session->GetRandom());
    // A handler may queue further events, so the loop runs until the queue is empty.
    while (const auto event = events.DequeueNextEvent())
      event->HandleEvent(Session->GetCommunication(), &Sequence);
  }
  Cell& At(CellPosition position) { return *Board().GetCellForPosition(position); }
  BoardLayout& Board() { return Session->GetCommunicator<BoardCommunicator>()->Layout(); }
  // Joins the rows from the top into one text of 18 characters. Characters 6 to 11 are the middle
  // row.
  std::string Rows() {
    std::string text;
    for (const std::string& row : TextBoard::Rows(Board(), 6, 3)) text += row;
    return text;
  }

  LevelSequence Sequence;
};

}  // namespace

TEST(ConveyorBelt, CarriesOneSectionATurnAndComesRound) {
  // The three cells get a section in every call; the order of the belt is what differs.
  const auto makeLevel = [](const std::vector<PositionProfile>& belt) {
    auto level = MakeLevel({"GPYRBG",  //
                            "YGRYGP",  //
                            "RRPGYG"});
    for (int column : {3, 4, 5})
      AddToCell(*level->Board, {2, column}, "element_cell_conveyor",
                {{"direction", std::string("straight-horizontal")}});
    auto controller = std::make_shared<ConveyorBeltControllerProfile>();
    controller->ClassId = ConveyorBeltController().ElementId;
    controller->BeltPositions = belt;
    level->Board->BoardElements.push_back(std::move(controller));
    return level;
  };
  OneTurn play(makeLevel({{2, 3}, {2, 4}, {2, 5}}));
  const auto& board = play.Session->GetCommunicator<BoardCommunicator>()->Layout();
  // These cells start as RBG. Each piece moves one section on and the last comes round to the
  // first: G goes from column 5 to 3, R to 4 and B to 5. The red match clears columns 0 to 2 and
  // leaves them alone.
  EXPECT_EQ(TextBoard::Rows(board, 6, 3)[0].substr(3), "GRB");
  const auto moves = play.Take<ConveyorMoveUpdatePackage>();
  ASSERT_EQ(moves.size(), 1u);
  std::vector<std::pair<int, int>> columns;
  for (const ConveyorMoveItem& item : moves[0]->ElementsMoved)
    columns.emplace_back(item.LocationMovedFrom.B, item.LocationMovedTo.B);
  EXPECT_THAT(columns, ElementsAre(std::pair(5, 3), std::pair(3, 4), std::pair(4, 5)));

  // Here {2, 3} is followed by {2, 5}, which isn't its neighbour, so the belt stands still. The
  // step from the last section back to the first may span such a gap, as the belt above shows.
  OneTurn broken(makeLevel({{2, 4}, {2, 3}, {2, 5}}));
  EXPECT_TRUE(broken.Take<ConveyorMoveUpdatePackage>().empty());

  const auto frozen = makeLevel({{2, 3}, {2, 4}, {2, 5}});
  AddToCell(*frozen->Board, {2, 4}, "element_cell_frost-spread");
  EXPECT_TRUE(OneTurn(frozen).Take<ConveyorMoveUpdatePackage>().empty()) << "one frozen section holds all";
}

TEST(Dispenser, FillsWithHitsAndThrowsFourOnceATurn) {
  auto level = MakeLevel({"GPYGPY",  //
                          "YG..GP",  //
                          "RPRGYG"});
  for (int column : {2, 3})
    AddToCell(*level->Board, {1, column}, "element_cell_dispenser",
              {{"create", std::string("element_cell_tile#match_BLU")}, {"layer", 3}});
  HitPlay play(level);
  const CellPosition first{1, 2}, second{1, 3};
  const auto blue = [&] { return std::ranges::count(play.Rows(), 'B'); };
  // Layer 3 stands for three hits: two leave the board without blue, and the third throws four
  // blue pieces.
  play.Hit({first, first});
  EXPECT_EQ(blue(), 0);
  play.Hit({first});
  EXPECT_EQ(blue(), 4);
  play.Hit({first, first, first});
  EXPECT_EQ(blue(), 4) << "locked until the turn ends";
  // HitPlay doesn't end turns, so the dispensers get the event directly, without the queue.
  const auto endTurn = [&] {
    for (const CellPosition position : {first, second}) {
      play.At(position).GetElement<ElementDispenser>()->ReactToMechanicEvent(
          std::make_shared<EndTurnEvent>(), play.Session->GetCommunication(), &play.Sequence);
    }
  };
  endTurn();
  play.Hit({first, first, first});
  EXPECT_EQ(blue(), 8) << "ready again";
  endTurn();
  // Both dispensers launch, and neither throws at a cell that the other has just filled.
  play.Hit({first, first, first, second, second, second});
  // Two of the 18 cells are dispensers, which leaves 16 pieces, 8 of them blue by now. Two throws
  // of four reach 16 only if they hit eight different pieces that aren't blue yet.
  EXPECT_EQ(blue(), 16);
}

TEST(Dispenser, SparesFrozenPieces) {
  auto level = MakeLevel({"GPYGPY",  //
                          "YG.GPY",  //
                          "RPRGYG"});
  AddToCell(*level->Board, {1, 2}, "element_cell_dispenser",
            {{"create", std::string("element_cell_tile#match_BLU")}, {"layer", 3}});
  // Encases the top and bottom rows. That leaves five free pieces in the middle row, and four of
  // them must turn blue; a throw at an encased piece would lower this count.
  for (const int row : {0, 2}) {
    for (int column = 0; column < 6; ++column)
      AddToCell(*level->Board, {row, column}, "element_cell_encase", {{"layer", 0}});
  }
  HitPlay play(level);
  play.Hit({{1, 2}, {1, 2}, {1, 2}});
  EXPECT_EQ(std::ranges::count(play.Rows().substr(6, 6), 'B'), 4) << play.Rows();
}

TEST(Flipper, ThatIsClosedAtTheStartHoldsItsPieceForATurn) {
  auto level = MakeLevel({"GPYGPY",  //
                          "YGRYGP",  //
                          "RRPGYG"});
  const auto flipper = std::make_shared<FlipperElementProfile>();
  flipper->ClassId = FlipperObstacle().ElementId;
  flipper->IsOpen = false;
  for (const auto& cell : level->Board->Cells) {
    if (cell->Position == PositionProfile{2, 5}) cell->ElementExports.push_back(flipper);
  }
  // Uses ModeLevel itself instead of OneTurn, because the board must also be checked before the
  // turn.
  ModeLevel play(level, MakePresets({}));
  const auto hasPiece = [&] {
    const auto& board = play.Session->GetCommunicator<BoardCommunicator>()->Layout();
    return board.GetCellForPosition(CellPosition{2, 5})->GetElement<Tile>() != nullptr;
  };
  // The closed flipper already holds the piece when the board first appears. The end of the turn
  // opens it and gives the piece back.
  play.Show();
  EXPECT_FALSE(hasPiece());
  play.Swap({1, 2}, {0, 2});
  play.Show();
  EXPECT_TRUE(hasPiece());
}

TEST(Farm, ProducesRequestedElements) {
  auto level = MakeLevel<FulfillOrdersSessionProfile>({"GPYGPY",  //
                                                       ".GRYGP",  //
                                                       "RRPGYG"});
  // The farm stands directly above {0, 0}, so the red match in the bottom row hits it once and it
  // delivers one of the three requested pieces.
  AddToCell(*level->Board, {1, 0}, "element_cell_farm", {{"create", std::string("element_cell_milk")}});
  auto customer = std::make_shared<OrderingCustomerProfile>();
  customer->CustomerName = "Thirsty";
  customer->AmountRequested = 3;
  level->Customers.push_back(customer);
  // The preset assigns the element to the customer by name, so both names must agree.
  OneTurn play(level, MakePresets({{"Thirsty", "element_cell_milk"}}));
  EXPECT_EQ(play.Orders().ActiveCustomers.at(0)->Order.Delivered, 1);
}

TEST(Cannon, CollectsItsColourAndFiresItsLine) {
  // The red match brings three pieces. They fill a cannon that needs 3, which fires, while one
  // that needs 4 counts the same three and waits.
  for (const int amount : {3, 4}) {
    auto level = MakeLevel({"GPYGPY",  //
                            "YGR.GP",  //
                            "RRPGYG"});
    auto cannon = std::make_shared<LineClearCannonProfile>();
    cannon->ClassId = LineClearCannon().ElementId;
    cannon->VariantObjects.Set("direction", std::string("Right"));
    cannon->Components = {"element_cell_tile!match_RED", amount};
    for (const auto& cell : level->Board->Cells) {
      if (cell->Position == PositionProfile{1, 3}) cell->ElementExports.push_back(cannon);
    }
    OneTurn play(level);
    const auto packages = play.TakePackages();
    std::vector<int> delivered;
    // Stays empty if there is no launch package, which is the expected result for 4.
    std::vector<LineEffect> lines;
    // Packages can contain others, so each tree is flattened before the search.
    for (const auto& tree : packages) {
      for (const auto& package : SessionResponder::GetAllIndividualPackages(tree)) {
        if (const auto* display = As<LineClearCannonDisplayUpdate>(package.get())) {
          delivered.push_back(display->AmountDelivered);
          EXPECT_EQ(display->Matchable, "RED");
        } else if (const auto* launch = As<LineClearEffectPackage>(package.get())) {
          lines = launch->LineEffects;
        }
      }
    }
    EXPECT_THAT(delivered, ElementsAre(1, 2, 3));
    ASSERT_EQ(lines.size(), amount == 3 ? 1u : 0u);
    // The line runs from the cannon in column 3 to the right edge in column 5.
    for (const LineEffect& line : lines) EXPECT_EQ(line.LastCellAffectedByLineClear, (PositionProfile{1, 5}));
  }
}
