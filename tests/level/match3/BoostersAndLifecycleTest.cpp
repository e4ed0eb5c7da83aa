/*
 * Tests boosters, the start and end of a game, cheats and the reactions after a move, with only
 * the mechanics in question on a small board. AidsPlay connects a text board with a session that
 * has the communicators, input receivers and boosters these mechanics need. Most tests bypass the
 * sequences: Send gives an input to its receiver and then calls each mechanic once, so the effect
 * can be checked step by step. The continue test starts the play itself and lets the sequence run.
 * Results are read from the communicators and from the packages that the play has collected.
 */
#include <gmock/gmock.h>

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/TestSession.h"
#include "level/match3/NoScore.h"
#include "level/match3/boosters/BoosterUsedUpdate.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/boosters/LineClearBooster.h"
#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/match3/boosters/PlusMoveBooster.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/match3/lifecycle/GameStartMechanic.h"
#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "level/match3/lifecycle/QuitGameInputMechanic.h"
#include "level/match3/lifecycle/SinglePostEventsOnBoardMechanic.h"

namespace {

using testing::ElementsAre;

/// A board in a session that contains only the given mechanics.
struct AidsPlay : TextBoard {
  using Mechanics = std::vector<std::shared_ptr<LevelMechanic>>;

  // The base class is constructed before Play, so MakeSession can already use the finished board.
  explicit AidsPlay(Mechanics mechanics, int moves = 20,
                    const std::vector<std::string>& rows = {"RGBRG", "GBRGB"})
      : TextBoard(rows), Play(MakeSession(std::move(mechanics), moves)) {}

  std::shared_ptr<LevelSession> MakeSession(Mechanics mechanics, int moves) {
    return TestSession::Make([&](TestSession& session) {
      // Makes the session play on the board of this object, so tests can look at both sides.
      session.AddCommunicator<MatchThreeBoardCommunicator>()->ReplaceModule(Board.GetModule());
      session.AddCommunicator<EventCommunicator>();
      session.AddCommunicator<CellPositionInputCommunicator>();
      session.AddCommunicator<MidGameBoosterSelectionCommunicator>();
      session.AddCommunicator<ContinueGameCommunicator>();
      session.AddCommunicator<QuitGameInputCommunicator>();
      session.AddCommunicator<LevelCheatInputCommunicator>();
      session.AddCommunicator<ScoreCommunicator>()->AddModule(std::make_shared<NoScore>());
      auto limit = std::make_shared<MoveLimitationModule>();
      limit->LoadMoves(moves);
      session.AddCommunicator<MoveLimitCommunicator>()->AddModule(limit);
      // Only these four boosters can be created. A test with any other id covers a booster that
      // the game does not know.
      auto factory = std::make_shared<BoosterFactory>();
      factory->Add<PlusMoveBooster>();
      factory->Add<TilePopBooster>();
      factory->Add<HorizontalLineClearBooster>();
      factory->Add<VerticalLineClearBooster>();
      session.AddCommunicator<BoosterCommunicator>()->Factory = factory;
      session.AddInputReceiver<CellPositionLevelInputReceiver>();
      session.AddInputReceiver<MidGameBoosterSelectionInputReceiver>();
      session.AddInputReceiver<ContinueGameInputReceiver>();
      session.AddInputReceiver<QuitGameInputReceiver>();
      session.AddInputReceiver<LevelCheatInputReceiver>();
      auto sequence = std::make_shared<LevelMechanicSequence>();
      // The sequence stays active until a mechanic commands its exit, even if no mechanic has
      // anything to do.
      sequence->ExitCondition = SequenceExitCondition::OnManualExitCommand;
      for (auto& mechanic : mechanics) sequence->AddMechanic(std::move(mechanic));
      session.AddSequence(sequence);
    });
  }
  // The type must be one of those added in MakeSession, as the result is dereferenced without a
  // check.
  template <class T>
  T& Get() {
    return *Play.Session->GetCommunicator<T>();
  }
  /// Processes an input and runs each mechanic once.
  void Send(std::shared_ptr<InputEvent> input) {
    // Lasts until the end of the function, so it covers the receiver as well as the mechanics that
    // run in Act.
    const LevelSessionRandomManager::Scope random(Play.Session->GetRandom());
    // The receiver is found by the type of the input, so each kind of event sent by a test needs
    // its receiver in MakeSession.
    Play.Session->GetInputReceiverByInputType(input->ClassId)->ProcessInput(input);
    Act();
  }
  bool Act() {
    bool hasActed = false;
    // The operator does not short-circuit, so a mechanic runs even if an earlier one has already
    // acted.
    for (const auto& mechanic : Play.Session->GetAllMechanics()) hasActed |= mechanic->Act();
    return hasActed;
  }
  // An empty cell stands for a touch outside the board.
  void Touch(std::optional<CellPosition> cell, TouchState state) {
    Send(CellPositionInputEvent::Make(cell, state, {}));
  }
  /// The contents of the selection packages, such as "+booster_tile-pop".
  std::vector<std::string> TakeSelections() {
    std::vector<std::string> selections;
    for (const auto& update : Play.Take<BoosterSelectedUpdate>()) {
      selections.push_back((update->IsEnabled ? "+" : "-") + update->SelectedBoosterId);
    }
    return selections;
  }
  // Reads the events without removing them, so a later call returns them again. The cast requires
  // that hits are the only events in the communicator.
  std::vector<std::string> GetHits() {
    std::vector<std::string> hits;
    for (const auto& event : Get<EventCommunicator>().AllEvents) {
      hits.push_back(static_cast<const HitEvent&>(*event).Cell->GetPosition().ToString());
    }
    return hits;
  }

  PlayLevel Play;
};

void Select(AidsPlay& play, const std::string& booster) {
  play.Send(std::make_shared<MidGameBoosterSelectionEvent>(booster));
}

// Choosing another booster sends only its "+", with no "-" for the old one. Choosing the selected
// booster again, or sending "_invalid_", sends the "-".
TEST(MidGameBooster, SelectionSwitchesAndTheSecondRequestTakesItBack) {
  AidsPlay play({std::make_shared<MidGameBoosterInputMechanic>()});
  EXPECT_FALSE(play.Act());
  Select(play, "booster_tile-pop");
  Select(play, "booster_line-clear_horizontal");
  Select(play, "booster_line-clear_horizontal");
  Select(play, "booster_tile-pop");
  Select(play, "_invalid_");
  EXPECT_THAT(play.TakeSelections(),
              ElementsAre("+booster_tile-pop", "+booster_line-clear_horizontal",
                          "-booster_line-clear_horizontal", "+booster_tile-pop", "-booster_tile-pop"));
  // With nothing selected the mechanic has nothing to do, unlike in the test of the unknown
  // booster below.
  EXPECT_FALSE(play.Act());
}

TEST(MidGameBooster, LaunchesWhereTheFingerWasLastOnTheBoard) {
  AidsPlay play({std::make_shared<MidGameBoosterInputMechanic>()}, 20, {"RG BRG", "GBRGBR"});
  Select(play, "booster_line-clear_horizontal");
  // A touch that never reaches the board does not launch the booster, which stays selected for the
  // next one.
  play.Touch(std::nullopt, TouchState::Began);
  play.Touch(std::nullopt, TouchState::End);
  EXPECT_TRUE(play.GetHits().empty());
  play.Touch(CellPosition{1, 3}, TouchState::Began);
  // The finger leaves the board before it is lifted, so the launch uses 1, 3, the last cell it
  // touched.
  play.Touch(std::nullopt, TouchState::End);
  // The target is hit first, then the cells to its left going outwards and then those to its
  // right. The hole at 1, 2 is passed over and gets no hit.
  EXPECT_THAT(play.GetHits(), ElementsAre("1, 3", "1, 1", "1, 0", "1, 4", "1, 5"));
  EXPECT_THAT(play.TakeSelections(),
              ElementsAre("+booster_line-clear_horizontal", "-booster_line-clear_horizontal"));
  EXPECT_TRUE(play.Get<BoosterCommunicator>().UsedMidGameBoosterThisTurn);
  // There are 20 moves left, so the refusal comes from the booster used in this turn and not from
  // an empty limit.
  EXPECT_FALSE(play.Get<MoveLimitCommunicator>().AttemptMoveRemoval());

  AidsPlay column({std::make_shared<MidGameBoosterInputMechanic>()});
  Select(column, "booster_line-clear_vertical");
  column.Touch(CellPosition{0, 3}, TouchState::Began);
  column.Touch(CellPosition{0, 3}, TouchState::End);
  // The default board has two rows, so the column consists of the target and the cell above it.
  EXPECT_THAT(column.GetHits(), ElementsAre("0, 3", "1, 3"));
}

TEST(MidGameBooster, AnUnknownBoosterStaysSelectedAndDoesNothing) {
  AidsPlay play({std::make_shared<MidGameBoosterInputMechanic>()});
  Select(play, "booster_from-next-year");
  play.Touch(CellPosition{0, 0}, TouchState::Began);
  play.Touch(CellPosition{0, 0}, TouchState::End);
  EXPECT_TRUE(play.Play.Take<BoosterUsedUpdate>().empty());
  EXPECT_FALSE(play.Get<BoosterCommunicator>().UsedMidGameBoosterThisTurn);
  // The booster is still selected, so the mechanic keeps reporting that it is busy, although no
  // launch took place.
  EXPECT_TRUE(play.Act());
}

TEST(ContinueGame, GivesTheKnownBoostersThatWereBought) {
  // The play starts without moves, so the five moves found afterwards all come from the booster.
  AidsPlay play({std::make_shared<ContinueGameMechanic>()}, 0);
  play.Play.Start();
  play.Play.Input(std::make_shared<ContinueGameEvent>(
      true, std::vector<std::string>{"booster_from-next-year", "booster_tile-pop", "booster_plus-moves"}));
  EXPECT_EQ(play.Get<MoveLimitCommunicator>().GetMoves(), 5);
  const auto packages = play.Play.TakePackages();
  std::vector<std::string> names;
  // Compares the names of the kinds, which checks type and order of the packages in one list.
  for (const auto& package : packages) names.emplace_back(package->GetKind().Name());
  EXPECT_THAT(names, ElementsAre("ContinueGameUpdate", "PlusBoosterUpdate", "BoosterUsedUpdate"));
  // The sequence waits for an exit command, so the end of the session shows that the mechanic gave
  // it.
  EXPECT_TRUE(play.Play.Session->IsDone());
}

TEST(GameLifecycle, MovesBroughtAlongAreNoMovesPlayed) {
  auto start = std::make_shared<GameStartMechanic>();
  start->PreBoosters.push_back(std::make_shared<PlusMoveBooster>());
  // The order matters. A single pass starts the game, handles the quit and then writes the
  // summary, which gives the two packages checked below.
  AidsPlay play(
      {start, std::make_shared<QuitGameInputMechanic>(), std::make_shared<GameOverSummaryMechanic>()});
  play.Send(std::make_shared<QuitGameInputEvent>());
  const auto packages = play.Play.TakePackages();
  ASSERT_EQ(packages.size(), 2u);
  const auto* started = As<GameStartUpdatePackage>(packages[0].get());
  ASSERT_TRUE(started);
  ASSERT_EQ(started->PreBoosterUpdates.size(), 1u);
  // The 20 moves of the limit plus five from the booster.
  EXPECT_EQ(static_cast<const PlusBoosterUpdate&>(*started->PreBoosterUpdates[0]).Moves, 25);
  const auto* summary = As<GameSummaryUpdate>(packages[1].get());
  ASSERT_TRUE(summary);
  // The number of moves has changed from 20 to 25, but that must not count as playing, so the
  // player has still left before the first move.
  EXPECT_TRUE(summary->DidQuit && summary->HasLeftGameBeforePlaying && !summary->HasWon);
}

TEST(GameLifecycle, CheatsWinOrLoseAtOnce) {
  AidsPlay lost({std::make_shared<LevelCheatInputMechanic>()});
  lost.Send(std::make_shared<LevelCheatInputEvent>(LevelCheatType::Lose));
  // Losing takes away the moves and leaves the goals open. Winning completes the goals and leaves
  // the 20 moves untouched.
  EXPECT_EQ(lost.Get<MoveLimitCommunicator>().GetMoves(), 0);
  EXPECT_FALSE(lost.Get<ScoreCommunicator>().HaveGoalsBeenCompleted());
  AidsPlay won({std::make_shared<LevelCheatInputMechanic>()});
  won.Send(std::make_shared<LevelCheatInputEvent>(LevelCheatType::Win));
  EXPECT_EQ(won.Get<MoveLimitCommunicator>().GetMoves(), 20);
  EXPECT_TRUE(won.Get<ScoreCommunicator>().HaveGoalsBeenCompleted());
}

TEST(GameLifecycle, TheSummaryIsFoundInsideOtherPackages) {
  auto summary = std::make_shared<GameSummaryUpdate>();
  auto inner = std::make_shared<UpdatePackage>();
  auto outer = std::make_shared<UpdatePackage>();
  inner->AddToGroup(summary);
  outer->AddToGroup(inner);
  GameResultsResponder responder;
  EXPECT_FALSE(responder.GetResults()->Summary);
  // The summary lies two levels deep, in a group within a group, so looking only at the direct
  // content would miss it.
  responder.RespondToPackageContainer(outer);
  EXPECT_EQ(responder.GetResults()->Summary, summary);
}

/// Records its reactions.
class Farm : public BoardElement {
 public:
  BOARD_ELEMENT(Farm, BoardElement)
  bool CanReactToMechanicEvent(const BoardEvent& event, LevelCommunicationAccessor&,
                               LevelSequence*) override {
    return event.GetKind() == PostResponseEvent::ClassKind;
  }
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>&, LevelCommunicationAccessor&,
                            LevelSequence*) override {
    // Uses the actual kind of the element, so a Belt adds "B" through this inherited method and a
    // Farm adds "F".
    Reactions += GetKind().Name()[0];
  }
  // Shared by all elements, so that the order across them is visible. The test has to clear it
  // first.
  static inline std::string Reactions;
};
class Belt : public Farm {
 public:
  BOARD_ELEMENT(Belt, Farm)
};
class Absent : public Farm {
 public:
  BOARD_ELEMENT(Absent, Farm)
};

TEST(PostResponse, OneKindReactsACallInOrderOfPriority) {
  Farm::Reactions.clear();
  auto mechanic = std::make_shared<SinglePostEventsOnBoardMechanic>();
  // Absent has the highest priority but no element on the board. It must not use up a call, so the
  // first one already goes to Belt.
  mechanic->PriorityQueueOfObjects = {&Absent::ClassKind, &Belt::ClassKind, &Farm::ClassKind};
  mechanic->ObjectsThatAreIgnoredDuringBoosterMoves.push_back(&Belt::ClassKind);
  AidsPlay play({mechanic});
  for (const std::shared_ptr<BoardElement>& element :
       {std::shared_ptr<BoardElement>(std::make_shared<Farm>()),
        std::shared_ptr<BoardElement>(std::make_shared<Belt>())}) {
    // Gives the two elements different ids before they are added.
    element->UniqueId = element->GetKind().Name();
    play.Board.BoardElements().AddBoardElement(element);
  }
  EXPECT_TRUE(mechanic->Act());
  EXPECT_EQ(Farm::Reactions, "B");
  EXPECT_TRUE(mechanic->Act());
  // The turn of Farm reaches both elements in the order in which they were added, which appends
  // "FB" to the "B" of the first call.
  EXPECT_EQ(Farm::Reactions, "BFB");  // a belt is a farm, too
  EXPECT_FALSE(mechanic->Act());

  // Without this the mechanic would stay finished, as the false result above shows.
  mechanic->Clean();
  play.Get<BoosterCommunicator>().UsedMidGameBoosterThisTurn = true;
  EXPECT_TRUE(mechanic->Act());
  // In a booster's turn the step for Belt is skipped and the first call goes to Farm. The belt
  // still reacts as a farm, so "FB" is appended to "BFB".
  EXPECT_EQ(Farm::Reactions, "BFBFB");
}

}  // namespace
