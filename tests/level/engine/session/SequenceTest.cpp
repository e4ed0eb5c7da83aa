/*
 * Plays small trees of sequences and checks the order in which they start, end, loop and release
 * their packages. Each test builds its tree in the setup function given to TestSession::Make and
 * hands the session to PlayLevel, whose Start runs it as far as it gets without input. A Diary has
 * to be added between these two steps, or it would miss the first sequence. The expected lists
 * therefore read as traces: who was announced, in which order, and when a container of packages
 * went out between the announcements.
 */
#include <gmock/gmock.h>

#include "level/PlayLevel.h"
#include "level/engine/session/TestSession.h"

namespace {

using ::testing::ElementsAre;
using Exit = SequenceExitCondition;
using Export = SequencePackageExportMode;

/// Records the responder's calls: sequences as +Id and -Id, packages as their outline.
class Diary : public SessionResponder {
 public:
  KIND(Diary, SessionResponder)
  void RespondToSequenceStart(LevelSequence& sequence) override { Entries.push_back("+" + sequence.Id()); }
  void RespondToSequenceEnd(LevelSequence& sequence) override { Entries.push_back("-" + sequence.Id()); }
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override {
    Entries.push_back(container->ToString());
  }
  std::vector<std::string> Entries;
};

// The prefix shows up in the id that SendPackage returns, such as "clear_0", and in the outline of
// the package.
std::shared_ptr<UpdatePackage> Named(const std::string& prefix) {
  auto package = std::make_shared<UpdatePackage>();
  package->ReferencePrefixId = prefix;
  return package;
}

// Reports that nothing happened. A sequence with a single iteration still ends after it, while one
// with a manual exit condition keeps waiting.
bool Idle(TestMechanic&) {
  return false;
}

// In the first pass M1 sends two packages and stops at its third, unsuccessful call. Something has
// happened, so T runs again. In the second pass M1 stops at once and M2 is idle as before, which
// ends T.
TEST(SequenceTree, LoopsWhileSomethingHappensAndSendsThePackagesOfEachPass) {
  std::vector<std::string> ids;
  std::string parentId;
  auto session = TestSession::Make([&](TestSession& session) {
    auto top = std::make_shared<LevelSequenceContainer>();
    top->SetId("T");
    top->PackageExportMode = Export::AfterSingleIteration;
    top->WillLoopAfterIteration = true;
    const auto send = [&](TestMechanic& mechanic) {
      // The limit counts both passes together, so the second pass sends nothing and the loop of T
      // can end.
      if (ids.size() == 2) return false;
      // The second package names the first one, "_0", as its parent, which nests it one level
      // deeper in the outline.
      ids.push_back(mechanic.SendPackage(std::make_shared<UpdatePackage>(), ids.empty() ? "" : ids.back()));
      return true;
    };
    session.AddSequence(top);
    // M1 passes its packages up to T, so they leave at the end of T's iteration, after "-M2", and
    // not when M1 ends.
    top->AddSequence(MakeSequence("M1", Exit::OnUnsuccessfulLoop, {send}, Export::DelegateToParentSequence));
    top->AddSequence(MakeSequence("M2", Exit::OnSingleIteration, {Idle}));
  });
  auto diary = session->AddResponder<Diary>();
  PlayLevel(session).Start();
  // The outline has three levels: the container, package "_0" and, inside it, "_1". The second
  // pass has no outline because it sent no package.
  EXPECT_THAT(diary->Entries, ElementsAre("+T", "+M1", "-M1", "+M2", "-M2", R"({"" : [{"" : [{"" : []}]}]})",
                                          "-T", "+T", "+M1", "-M1", "+M2", "-M2", "-T"));
  EXPECT_THAT(ids, ElementsAre("_0", "_1"));
  EXPECT_TRUE(session->IsDone());
}

// The answers are false, true, false. The first success is b, so that mode stops after "ab", and
// the first failure is a, so that mode stops after "a".
TEST(SequenceTree, IterationModesStopTheListOfMechanics) {
  struct Case {
    SequenceIterationMode Mode;
    std::string Ran;
  };
  for (const Case& expected : {Case{SequenceIterationMode::RunThroughAll, "abc"},
                               Case{SequenceIterationMode::BreakOnFirstSuccess, "ab"},
                               Case{SequenceIterationMode::BreakOnFirstFailure, "a"}}) {
    std::string ran;
    const auto answer = [&](char name, bool hasActed) {
      // The comma notes the name before it returns the answer. The name and the answer are copied
      // because they are parameters of a call that is over when the mechanic runs.
      return [&ran, name, hasActed](TestMechanic&) { return ran += name, hasActed; };
    };
    auto session = TestSession::Make([&](TestSession& session) {
      auto sequence = MakeSequence("", Exit::OnSingleIteration,
                                   {answer('a', false), answer('b', true), answer('c', false)});
      sequence->IterationMode = expected.Mode;
      session.AddSequence(sequence);
    });
    PlayLevel(session).Start();
    EXPECT_EQ(ran, expected.Ran);
  }
}

/// A turn that runs until its exit command, followed by a sequence that waits for an exit command of its own.
struct Turn {
  // Initialized before the constructor's body, so the setup function can already fill it.
  std::shared_ptr<LevelSequenceContainer> Game = std::make_shared<LevelSequenceContainer>();
  std::shared_ptr<TestSession> Session;
  std::shared_ptr<Diary> Log;

  explicit Turn(TestMechanic::Action input) {
    // The session keeps this function, which refers to the constructor's parameter and moves from
    // it. It may therefore run only once, and only before the constructor returns.
    Session = TestSession::Make([&](TestSession& session) {
      Game->SetId("Game");
      auto turn = std::make_shared<LevelSequenceContainer>();
      turn->SetId("Turn");
      turn->ExitCondition = Exit::OnManualExitCommand;
      session.AddSequence(Game);
      Game->AddSequence(turn);
      turn->AddSequence(MakeSequence("Input", Exit::OnSingleIteration, {std::move(input)}));
      turn->AddSequence(MakeSequence("After", Exit::OnSingleIteration, {Idle}));
      // Keeps the session from finishing after the turn, so the tests can still see which sequence
      // has become active.
      Game->AddSequence(MakeSequence("Wait", Exit::OnManualExitCommand, {Idle}));
    });
    Log = Session->AddResponder<Diary>();
  }
};

TEST(SequenceTree, AnExitCommandFromWithinLeavesTheCallerToCompleteOnItsOldPath) {
  Turn turn([](TestMechanic& mechanic) {
    // The command comes from inside "Input", a child of the sequence that it ends. "-Turn" and
    // "+Wait" are therefore recorded before "-Input".
    mechanic.AssociatedSequence->SequenceExiter()->CommandSequenceToExit("Turn");
    return true;
  });
  PlayLevel play(turn.Session);
  play.Start();
  // "After" is announced because its parent has advanced, but it never runs.
  EXPECT_THAT(turn.Log->Entries,
              ElementsAre("+Game", "+Turn", "+Input", "-Turn", "+Wait", "-Input", "+After"));
  // The last announcement was "+After", but the active path has already moved on to "Wait".
  EXPECT_THAT(play.Routine->GetAllActiveSequenceIDs(), ElementsAre("Game", "Wait"));
}

TEST(SequenceTree, OnlySequencesThatWaitForItObeyAnExitCommand) {
  Turn turn(Idle);
  PlayLevel play(turn.Session);
  play.Start();
  // Neither command has an effect: "Game" has no manual exit condition, and "Wait" has one but is
  // not running yet.
  play.ExitSequence("Game");
  play.ExitSequence("Wait");
  EXPECT_TRUE(turn.Session->IsSequenceActive("Turn"));
  EXPECT_EQ(play.Routine->GetAllActiveSequenceIdsAsAString(), "Game_Turn");
  play.ExitSequence("Turn");
  // "Wait" is still active here, so the command sent to it too early was not kept for later.
  EXPECT_EQ(play.Routine->GetAllActiveSequenceIdsAsAString(), "Game_Wait");
  play.ExitSequence("Wait");
  EXPECT_TRUE(turn.Session->IsDone());
}

// The path is Game, Turn, Input. Only its first and last sequence count as active now, so "Turn"
// can be left in this way only after "Input" has ended.
TEST(SequenceTree, OnlyTheEndsOfTheRunningPathAreActiveNow) {
  auto session = TestSession::Make([](TestSession& session) {
    auto game = std::make_shared<LevelSequenceContainer>(), turn = std::make_shared<LevelSequenceContainer>();
    game->SetId("Game");
    turn->SetId("Turn");
    turn->ExitCondition = Exit::OnManualExitCommand;
    session.AddSequence(game);
    game->AddSequence(turn);
    turn->AddSequence(MakeSequence("Input", Exit::OnManualExitCommand, {Idle}));
  });
  PlayLevel play(session);
  play.Start();
  const auto exitIfActive = [&play](const char* sequence) {
    play.Routine->ExitSequenceOnlyIfActiveNow(sequence);
    // Settle comes between the command and the reading, so the returned string shows the state
    // after the command.
    play.Settle();
    return play.Routine->GetAllActiveSequenceIdsAsAString();
  };
  EXPECT_EQ(exitIfActive("Turn"), "Game_Input") << "it is between them";
  EXPECT_EQ(exitIfActive("Input"), "Game_Turn");
  exitIfActive("Turn");
  EXPECT_TRUE(session->IsDone());
}

// The package is held back until the iteration is over, but the mechanic ends all sequences within
// that iteration. The container is never handed out.
TEST(SequenceTree, PackagesOfAnAbortedPlayAreDropped) {
  auto session = TestSession::Make([](TestSession& session) {
    session.AddSequence(MakeSequence("", Exit::OnUnsuccessfulLoop, {[](TestMechanic& mechanic) {
                                       mechanic.SendPackage(Named("lost"));
                                       mechanic.Accessor->ForceAllSequencesToExit();
                                       return true;
                                     }},
                                     Export::AfterSingleIteration));
  });
  PlayLevel play(session);
  play.Start();
  EXPECT_TRUE(session->IsDone());
  EXPECT_TRUE(play.TakePackages().empty());
}

// The number in an id counts all packages of the session and not those of one prefix: clear_0,
// hit_1, other_2.
TEST(SequenceTree, GroupedPackagesNestByTheirIdsUntilTheFlush) {
  std::vector<std::string> ids;
  auto session = TestSession::Make([&](TestSession& session) {
    session.AddSequence(MakeSequence("Group", Exit::OnSingleIteration, {[&](TestMechanic& mechanic) {
                                       ids.push_back(mechanic.SendPackage(Named("clear")));
                                       ids.push_back(mechanic.SendPackage(Named("hit"), ids[0]));
                                       // A parent id that matches no package is no error. The
                                       // package is placed directly in the container, next to
                                       // "clear".
                                       ids.push_back(mechanic.SendPackage(Named("other"), "unknown"));
                                       return true;
                                     }},
                                     Export::AfterSingleIteration));
  });
  PlayLevel play(session);
  play.Start();
  EXPECT_THAT(ids, ElementsAre("clear_0", "hit_1", "other_2"));
  const auto trees = play.TakePackages();
  // One container holds all three packages. The check must stop the test on failure, because the
  // next lines read the first tree.
  ASSERT_EQ(trees.size(), 1u);
  EXPECT_EQ(trees[0]->ToString(), R"({"" : [{"clear" : [{"hit" : []}]},{"other" : []}]})");
  EXPECT_TRUE(trees[0]->IsTopLevelContainer);
}

}  // namespace
