/*
 * Checks the visible board while a real level is played: where the pieces stand after turns, swaps
 * and cascades, and how finger touches become input for the session. The first tests send packages
 * to the screen or play turns with BoardPlay. CellTouch adds the real touch handling but lets it
 * report to a recorder, so that the exact events can be compared. QuickSwaps connects the same
 * handling to the running session and counts the moves that are used up.
 */
#include "engine/platform/Input.h"
#include "level/engine/session/ILevelSessionAccessor.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/match3/boosters/BoosterUsedUpdate.h"
#include "level/match3/cascade/CascadeStep.h"
#include "level/match3/hits/CustomMechanic.h"
#include "level/rules/elements/HarvestCollector.h"
#include "level/view/BoardPlay.h"
#include "level/view/input/CellTouchInputExtension.h"

using testing::ElementsAre;

namespace {

/// After a whole turn, each visible piece must be in the cell that the rules assign to it.
TEST_F(BoardPlay, AfterATurnThePiecesStandWhereTheRulesHaveThem) {
  Start("01");
  PlayUntilInput();
  for (int turn = 0; turn < 5; ++turn) {
    Swap();
    PlayUntilInput();
    // Gives short movements that outlast the turn a second to end, since positions are compared
    // below.
    Run(1);
    size_t pieces = 0;
    for (const Cell* cell :
         Session->GetCommunicator<BoardCommunicator>()->CellRelationships().GetAllCells()) {
      const CellElement* element = cell->GetElementOnLayer<MainLayer>();
      // A cell may have nothing on its main layer, and then there is no view to compare.
      if (!element) continue;
      ++pieces;
      SCOPED_TRACE(fmt::format("turn {}, {}, {}", turn, cell->GetPosition().A, cell->GetPosition().B));
      const auto container = Board->GetElementView(element);
      // Stops the test before a missing view is used.
      ASSERT_TRUE(container && container->GetView());
      EXPECT_EQ(container->GetCell()->GetBoardPosition(), cell->GetPosition());
      EXPECT_EQ(container->LastElement->VariantIds, element->VariantIds);
      EXPECT_TRUE(container->GetView()->GetTransform().Position().IsNear(container->GetCell()->CellOffset));
      EXPECT_TRUE(container->GetView()->Object().IsActive());
    }
    // Makes sure that the loop has really compared pieces and didn't pass for lack of them.
    EXPECT_GT(pieces, 20u);
  }
}

/// Harvest collectors start their wave at size 0, since it is their entrance.
TEST_F(BoardPlay, AllPiecesStayVisibleWhileTheBoardRests) {
  Load("29");
  // Replaces a large part of one row so that collectors are certain to be on the board.
  for (const int column : {1, 2, 3, 4, 5, 6, 7}) Place({4, column}, "element_cell_harvest-collector");
  Start();
  PlayUntilInput();
  Run(2);
  int waves = 0, hidden = 0;
  for (KQCellElementView* view : Board->Object().GetComponentsInChildren<KQCellElementView>()) {
    // The old callback is kept by value and called at the end of the new one, so the view goes on
    // working as before. The two values belong to this pass of the loop and must be copied into
    // the lambda too; the counters are shared by reference.
    const auto note = view->SpineAdapter->OnAnimationStart;
    const bool isCollector = As<HarvestCollector>(view->LastElement.get()) != nullptr;
    view->SpineAdapter->OnAnimationStart = [&, isCollector, note](const SpineAnimationIdPtr& id) {
      if (id->EnumId == "Wave") ++(isCollector ? hidden : waves);
      note(id);
    };
  }
  Run(60);
  // Shows that resting pieces did wave within the minute. Without this, a count of 0 for the
  // collectors would prove nothing.
  EXPECT_GT(waves, 0);
  EXPECT_EQ(hidden, 0);
}

/// Falls keep the speed of the level's first cascade, and new pieces follow one another at the same speed.
TEST_F(BoardPlay, ANewPieceWaitsForItsTurnAfterTheSpeedHasChanged) {
  Start("01");
  PlayUntilInput();
  // An empty cascade is enough to count as the first one of the level, before the speed is
  // changed.
  Send(std::make_shared<CascadeUpdatePackage>());
  Settle();
  const CellPosition position{3, 3};
  const auto old = Board->GetElementOnCellOnLayer<MainLayer>(Board->GetCellView(position));
  auto step = std::make_shared<GenerationStep>();
  step->FromPosition = {4, 3};
  step->ToPosition = {3, 3};
  step->Element = old->LastElement->ExportProfile();
  // The copy needs an id of its own, since the original piece was known to the board under the
  // exported one.
  step->Element->SetUniqueId(9000);
  Board->DeleteItem(old->UniqueId, true);
  Controller->Controller->SpeedMultiplier = 0.5f;
  auto cascade = std::make_shared<CascadeUpdatePackage>();
  // Nine empty instructions come before the one with the new piece.
  cascade->Instructions.resize(10);
  cascade->Instructions.back() = {step};
  Send(cascade);
  // Nine ticks of 0.06 seconds.
  Run(0.4f);
  // The piece is due after 9 * 0.06 = 0.54 seconds, between the checks at 0.4 and 0.7. If the new
  // multiplier were applied, ticks of half or double the length would put it at 0.27 or 1.08
  // seconds, and one of the two checks would fail.
  EXPECT_FALSE(ViewAt(position));
  Run(0.3f);
  EXPECT_TRUE(ViewAt(position));
}

/// A running animation, such as a rejected swap or a hint, must not move the piece back to its previous cell.
TEST_F(BoardPlay, ASwappedPieceStaysOnItsNewCell) {
  Start("01");
  PlayUntilInput();
  const CellPosition from{3, 3}, to{3, 4};
  // Tells the screen about a swap without asking the rules, so the test decides whether it
  // succeeds and no match follows.
  const auto swap = [&](CellPosition first, CellPosition second, bool isSuccess) {
    auto package = std::make_shared<SwapUpdatePackage>();
    package->FirstCell = first;
    package->SecondCell = second;
    package->IsSuccessfulSwap = isSuccess;
    Send(std::move(package));
  };
  const auto expectOnTheirCells = [&](const char* before) {
    for (const CellPosition cell : {from, to}) {
      EXPECT_TRUE(ViewAt(cell)->GetTransform().Position().IsNear(Board->GetCellView(cell)->CellOffset))
          << before << ", " << cell.B;
    }
  };
  // The second swap moves the same piece 0.2 seconds later, when the way back from the first may
  // still be running.
  swap(from, {4, 3}, false);
  Run(0.2f);
  swap(from, to, true);
  Run(0.3f);
  expectOnTheirCells("a refused swap");

  auto hint = std::make_shared<HintUpdatePackage>();
  hint->HintCells = {from, to};
  Send(std::move(hint));
  Send(std::make_shared<HintTimerStartPackage>());
  Run(7.2f);
  // The hint must have moved the piece off its place at this moment, or the check after it would
  // say nothing.
  EXPECT_FALSE(ViewAt(from)->GetTransform().Position().IsNear(Board->GetCellView(from)->CellOffset));
  // Using a booster ends the hint, and the pieces have to return to their cells.
  Send(std::make_shared<BoosterUsedUpdate>("booster_tile-pop"));
  Run(0.2f);
  expectOnTheirCells("a hint");
}

/// Records the touches that reach the session.
class SilentCallbacks : public ILevelSessionCallbacks {
 public:
  bool HasPing() override { return false; }
  // The leading colons are needed because this method hides the class of the same name.
  void Ping(std::shared_ptr<::Ping> ping) override {
    const auto* input = As<InputPing>(ping.get());
    const auto* event = input ? As<CellPositionInputEvent>(input->InputObject.get()) : nullptr;
    ASSERT_TRUE(event);
    // Writes the touch state as a number, then the cell or "-" if there is none, then the point
    // within the cell. A first touch in the middle of row 3, column 3 reads "1 3, 3 (0, 0)"; a
    // lifted finger reads "3 - (0, 0)".
    Heard.push_back(fmt::format("{} {} ({}, {})", static_cast<int>(event->TouchState),
                                event->CellPosition ? event->CellPosition->ToString() : "-",
                                event->PercentagePointWithinCell.X, event->PercentagePointWithinCell.Y));
  }
  void ExitSequenceOnlyIfActiveNow(const std::string&) override {}
  void ExitSequence(const std::string&) override {}
  std::vector<std::string> GetAllActiveSequenceIDs() override {
    // Claims that a move is awaited at all times, so whether a touch is held back depends on the
    // screen alone.
    return {KQLevelSession::SequencePlayerInput};
  }
  std::string GetAllActiveSequenceIdsAsAString() override { return ""; }
  std::vector<std::string> Heard;
};

class CellTouch : public BoardPlay {
 protected:
  // The touches go to the recorder and not to the session, so no swipe changes the board behind
  // the back of a test.
  CellTouch() {
    auto& manager = Game->Create("Input").AddComponent<InputManager>();
    manager.SceneCamera = Camera::Main();
    auto touches = std::make_shared<KQCellTouchInputExtension>(Controller);
    touches->AttachCallbacks(&Callbacks);
    manager.AddExtension(touches);
    Touches = touches;
    Start("01");
    PlayUntilInput();
  }
  // Puts a touch into the engine's input at the middle of the cell as the camera sees it. Unlike
  // Touch, this takes the whole way through the touch handling, and it needs a frame to be
  // noticed.
  void Finger(TouchPhase phase, CellPosition at = {3, 3}) {
    const Vec3 cell = Board->GetCellView(at)->CellOffset;
    Game->GetInput().PushTouch(0, phase, Camera::Main()->WorldToScreen(cell).XY());
  }
  SilentCallbacks Callbacks;
  std::shared_ptr<KQCellTouchInputExtension> Touches;
};

TEST_F(CellTouch, ARestingFingerIsReportedOnce) {
  Finger(TouchPhase::Began);
  Run(0.2f);
  Finger(TouchPhase::Ended);
  Run(0.2f);
  // The finger rests for several frames, but its position is reported once between the start and
  // the end.
  EXPECT_THAT(Callbacks.Heard, ElementsAre("1 3, 3 (0, 0)", "2 3, 3 (0, 0)", "3 - (0, 0)"));
}

/// The finger leaves the cell and is lifted between two frames, while the view still shows the response to
/// the first touch.
TEST_F(CellTouch, AQuickFlickReportsEveryCellOnItsPath) {
  Finger(TouchPhase::Began);
  Game->RunFrame();
  Controller->SetIsWaitingForOfficialStart(true);
  Finger(TouchPhase::Ended, {3, 5});
  Run(0.2f);
  const auto isOn = [](const char* cell) { return testing::StartsWith(fmt::format("2 {} ", cell)); };
  // No touch was ever placed on this cell. It is reported because it lies between the first and
  // the last position.
  EXPECT_THAT(Callbacks.Heard, Contains(isOn("3, 4")));
  // Protects the access to the last but one entry below.
  ASSERT_GT(Callbacks.Heard.size(), 2u);
  EXPECT_THAT(Callbacks.Heard.end()[-2], isOn("3, 5"));
  EXPECT_EQ(Callbacks.Heard.back(), "3 - (0, 0)");
}

/// A player may start the next drag before the animation of a rejected swap or of the last falling pieces has
/// ended.
TEST_F(CellTouch, AnEarlyDragCountsOnceAllIsShownIfItsPieceIsStillThere) {
  // Starts a drag while the screen is still busy and keeps the finger down until it is free again.
  // What happens in between is up to the caller.
  const auto dragWhileBlocked = [this](const std::function<void()>& meanwhile) {
    Callbacks.Heard.clear();
    Controller->SetIsWaitingForOfficialStart(true);
    Finger(TouchPhase::Began);
    Run(0.1f);
    Finger(TouchPhase::Moved, {3, 4});
    Run(0.1f);
    // Nothing may reach the session while the screen is busy.
    EXPECT_TRUE(Callbacks.Heard.empty());
    meanwhile();
    Controller->SetIsWaitingForOfficialStart(false);
    Run(0.1f);
    Finger(TouchPhase::Ended, {3, 4});
    Run(0.1f);
  };
  dragWhileBlocked([] {});
  ASSERT_GT(Callbacks.Heard.size(), 2u);
  // The held-back drag is delivered from its beginning, including the first touch at the old cell.
  EXPECT_EQ(Callbacks.Heard.front(), "1 3, 3 (0, 0)");
  EXPECT_EQ(Callbacks.Heard.end()[-2], "2 3, 4 (0, 0)");

  dragWhileBlocked([this] {
    // Takes away the piece under the finger, so there is nothing left to drag. The plain case has
    // to run before this one because it needs the piece.
    const auto held = Board->GetElementOnCellOnLayer<MainLayer>(Board->GetCellView(CellPosition{3, 3}));
    Board->DeleteItem(held->UniqueId, true);
  });
  EXPECT_TRUE(Callbacks.Heard.empty());
  dragWhileBlocked([this] { Finger(TouchPhase::Ended), Run(0.3f); });
  EXPECT_TRUE(Callbacks.Heard.empty()) << "the finger was lifted where it had begun";
}

/// A swipe that ends during an animation counts afterwards, unless the player can't mean it any more.
TEST_F(CellTouch, AnEarlySwipeIsRemembered) {
  // Differs from the drag above in that the finger is lifted before the screen is free. Returns
  // whether the swipe reached the session.
  const auto counts = [this](const std::function<void()>& meanwhile) {
    Callbacks.Heard.clear();
    Controller->SetIsWaitingForOfficialStart(true);
    Finger(TouchPhase::Began);
    Run(0.1f);
    Finger(TouchPhase::Ended, {3, 4});
    Run(0.1f);
    EXPECT_TRUE(Callbacks.Heard.empty());
    const ElementContainerPtr piece =
        Board->GetElementOnCellOnLayer<MainLayer>(Board->GetCellView(CellPosition{3, 3}));
    // Read anew at each call. The piece is enlarged as long as the swipe is remembered and must be
    // back at its normal size afterwards, whether the swipe counted or not.
    const auto size = [&] { return piece->GetView()->GetTransform().LocalScale().X; };
    EXPECT_GT(size(), 1);
    meanwhile();
    Controller->SetIsWaitingForOfficialStart(false);
    Run(0.1f);
    EXPECT_EQ(size(), 1);
    return !Callbacks.Heard.empty();
  };
  EXPECT_FALSE(counts([this] {
    Finger(TouchPhase::Began, {5, 5});
    Run(0.1f);
    Finger(TouchPhase::Ended, {5, 5});
    Run(0.1f);
  })) << "the player has touched something else";
  EXPECT_TRUE(counts([] {}));
  EXPECT_EQ(Callbacks.Heard.front(), "1 3, 3 (0, 0)");
  EXPECT_EQ(Callbacks.Heard.end()[-2], "2 3, 4 (0, 0)");
  EXPECT_EQ(Callbacks.Heard.back(), "3 - (0, 0)");
  EXPECT_FALSE(counts([this] {
    const auto neighbor = Board->GetElementOnCellOnLayer<MainLayer>(Board->GetCellView(CellPosition{3, 4}));
    // The neighbour receives its own exported profile, so it looks the same as before. The
    // transformation by itself is enough to drop the swipe.
    Board->TransformAttributes(neighbor->UniqueId, true, *neighbor->LastElement->ExportProfile(), {});
  })) << "the neighbour has changed";
}

class QuickSwaps : public CellTouch {
 protected:
  // Replaces the recorder by the real session, so that a swipe is now a move.
  QuickSwaps() { Touches->AttachCallbacks(Routine.get()); }
  // The frame comes first: it turns the finger into input, which the session can handle right
  // away.
  void Frame() {
    Game->RunFrame();
    RunSession();
  }
  // A frame lies between touching and lifting, so the two are seen separately.
  void Swipe(std::pair<CellPosition, CellPosition> cells) {
    Finger(TouchPhase::Began, cells.first);
    Frame();
    Finger(TouchPhase::Ended, cells.second);
    Frame();
  }
  int Moves() { return Session->GetCommunicator<MoveLimitCommunicator>()->GetMoves(); }
  // Returns the first allowed swap that is valid or not, as requested. It looks at the next column
  // and the next row alone, which covers each pair of neighbours once.
  std::pair<CellPosition, CellPosition> FindSwap(bool isValid) {
    const LevelSessionRandomManager::Scope random(Session->GetRandom());
    auto& worker = *Session->GetWorker<SwapInputWorker>();
    const ICellRelationships& board = Session->GetCommunicator<BoardCommunicator>()->CellRelationships();
    for (Cell* cell : board.GetAllCells()) {
      const CellPosition from = cell->GetPosition();
      for (const CellPosition to : {CellPosition{from.A, from.B + 1}, CellPosition{from.A + 1, from.B}}) {
        // Null for a position beyond the edge of the board.
        Cell* other = board.GetCellForPosition(to);
        if (other && worker.IsAllowedToSwap(*cell, *other, board) &&
            worker.IsAValidSwapMove(*cell, *other, board, true, true) == isValid)
          return {from, to};
      }
    }
    throw std::runtime_error("the board has no such swap");
  }
};

/// The second swipe may end before the animation of the rejected swap does.
TEST_F(QuickSwaps, CountAfterARejectedOne) {
  // Tries pauses from 0 to 10 frames, so that the second swipe falls into different parts of the
  // first one's animation. The rejected swap is free and the valid one costs a move, which makes
  // one move in all.
  for (int pause = 0; pause < 12; pause += 2) {
    const int before = Moves();
    Swipe(FindSwap(false));
    for (int i = 0; i < pause; ++i) Frame();
    Swipe(FindSwap(true));
    for (int i = 0; i < 20; ++i) Frame();
    EXPECT_EQ(Moves(), before - 1) << "after a pause of " << pause << " frames";
    // Finishes the turn so that the next pass starts from a board at rest.
    PlayUntilInput();
  }
}

/// The finger touches the board while the session is still leaving its input block.
TEST_F(QuickSwaps, CountFromTheFirstFrameOfATurn) {
  const int before = Moves();
  Swipe(FindSwap(true));
  // True once all animations are over but the session hasn't yet been told to go on.
  // PlayUntilInput can't be used to get here, as it would leave this sequence by itself.
  const auto isBlocking = [this] {
    return Routine->GetAllActiveSequenceIDs().back() == KQLevelSession::SequenceBlockInput &&
           !Controller->IsPackagePresentationRunning();
  };
  for (int i = 0; i < 5000 && !isBlocking(); ++i) Frame();
  ASSERT_TRUE(isBlocking());
  // The second swipe starts at once, without a session cycle in between. Both valid swaps must be
  // counted, hence two moves less.
  Routine->ExitSequence(KQLevelSession::SequenceBlockInput);
  Swipe(FindSwap(true));
  for (int i = 0; i < 20; ++i) Frame();
  EXPECT_EQ(Moves(), before - 2);
}

}  // namespace
