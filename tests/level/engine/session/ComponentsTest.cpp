/*
 * Tests the building blocks of a session: component lookup, timers, board events, score, goals and
 * limits, and touch input. Most tests assemble a small TestSession from communicators, modules and
 * mechanics. Where the session has to run, PlayLevel drives it, and the packages it sent or the
 * state it left behind are checked. The small worker, score and event classes at the top of their
 * tests exist to make the expected results easy to count.
 */
#include <gmock/gmock.h>

#include "framework/values/TimeUtils.h"
#include "level/PlayLevel.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/GoalCheckMechanic.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ReactToEventMechanic.h"
#include "level/engine/session/ScoreModule.h"
#include "level/engine/session/ScorePackage.h"
#include "level/engine/session/TestSession.h"

namespace {

using ::testing::ElementsAre;
using Exit = SequenceExitCondition;

// The base of two sibling workers, so a lookup by this class has two candidates.
class BaseWorker : public LevelWorker {
 public:
  KIND(BaseWorker, LevelWorker)
};
class FirstWorker : public BaseWorker {
 public:
  KIND(FirstWorker, BaseWorker)
};
class SecondWorker : public BaseWorker {
 public:
  KIND(SecondWorker, BaseWorker)
};
// Demands a worker of type T and does nothing else. The kind name does not include T, so the error
// message below says just "NeedsWorker".
template <class T>
class NeedsWorker : public LevelMechanic {
 public:
  KIND(NeedsWorker, LevelMechanic)
  NeedsWorker() { AddRequiredWorker<T>(); }
  bool Act() override { return false; }
};

template <class Mechanic>
std::shared_ptr<LevelMechanicSequence> SequenceOf() {
  auto sequence = MakeSequence("", Exit::OnUnsuccessfulLoop, {});
  sequence->AddMechanic<Mechanic>();
  return sequence;
}

TEST(SessionComponents, LookupsAnswerWithTheLastSubclassAndRequirementsAreChecked) {
  auto session = TestSession::Make([](TestSession& session) {
    session.AddWorker<FirstWorker>();
    session.AddWorker<SecondWorker>();
    session.AddSequence(SequenceOf<NeedsWorker<BaseWorker>>());
  });
  // Both workers match the base class, and the one added last is returned.
  EXPECT_EQ(session->GetWorker<BaseWorker>(), session->GetWorker<SecondWorker>());
  // A component that was not added gives null, while adding a second one of the same class throws.
  EXPECT_EQ(session->GetCommunicator<ScoreCommunicator>(), nullptr);
  EXPECT_THROW(session->AddWorker<FirstWorker>(), std::invalid_argument);

  // Wrapped in a function because the matcher has to make the call itself to catch the exception.
  // The session has a BaseWorker, but a base class does not satisfy a requirement for its
  // subclass.
  const auto makeIncomplete = [] {
    TestSession::Make([](TestSession& session) {
      session.AddWorker<BaseWorker>();
      session.AddSequence(SequenceOf<NeedsWorker<FirstWorker>>());
    });
  };
  EXPECT_THAT(makeIncomplete, ::testing::ThrowsMessage<std::runtime_error>(
                                  "A required type of (NeedsWorker) is missing: FirstWorker"));
}

TEST(SessionComponents, TimersRunByTheDevicesTime) {
  // Static because the time source is a plain function pointer, and a lambda converts to one only
  // if it captures nothing. The value outlives the test, so it is set again on the next line.
  static int64_t now;
  now = 0;
  // The former source is kept and put back at the end, since the source is shared with the rest of
  // the program.
  const auto source = TimeUtils::Source.exchange(+[] { return now; });
  TimeSpanController timers;
  EXPECT_TRUE(timers.HasTimerStopped("never started"));
  // The duration is in seconds and the clock in milliseconds: 90 has not run out at 89,000 but has
  // at exactly 90,000.
  timers.StartTimer("turn", 90);
  now = 89'000;
  EXPECT_FALSE(timers.HasTimerStopped("turn"));
  now = 90'000;
  EXPECT_TRUE(timers.HasTimerStopped("turn"));
  TimeUtils::Source = source;
}

// Adds a flat 50 per call, so the total tells how many events were scored.
class PlainScore : public ScoreModule {
 public:
  void AddScore(const std::shared_ptr<RuleObject>&, const std::string&, LevelMechanic*,
                LevelCommunicationAccessor&, LevelSequence*) override {
    CurrentScore += 50;
  }
};

/// Queues the next event, if any, when it is handled.
class ChainEvent : public BoardEvent {
 public:
  KIND(ChainEvent, BoardEvent)
  explicit ChainEvent(const std::string& name, std::shared_ptr<BoardEvent> next = nullptr)
      : _next(std::move(next)) {
    AppendId(name);
  }
  void HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) override {
    // The event was moved out the first time, so handling this event again would queue nothing.
    if (!_next) return;
    // The link to the cause and its package is set before the event is queued, so it is in place
    // when that event is handled. shared_from_this requires this event to be owned by a shared
    // pointer.
    _next->OriginEvent = shared_from_this();
    _next->CreationReferenceId = UniquePackageContainerId;
    // Moves the event out, because two events that refer to each other would never be freed.
    accessor.GetCommunicator<EventCommunicator>()->AddEvent(std::move(_next));
  }

 private:
  std::shared_ptr<BoardEvent> _next;
};

TEST(BoardEvents, AreHandledInTurnAndReportedBelowTheirCause) {
  auto session = TestSession::Make([](TestSession& session) {
    session.AddCommunicator<EventCommunicator>();
    session.AddCommunicator<ScoreCommunicator>()->AddModule(std::make_shared<PlainScore>());
    auto sequence = SequenceOf<ReactToEventMechanic>();
    sequence->PackageExportMode = SequencePackageExportMode::AfterSingleIteration;
    session.AddSequence(sequence);
  });
  auto* events = session->GetCommunicator<EventCommunicator>();
  events->AddEvent(std::make_shared<ChainEvent>("cause", std::make_shared<ChainEvent>("effect")));
  events->AddEvent(std::make_shared<ChainEvent>("other"));
  // "effect" is not queued until "cause" is handled, so two events are waiting. The count goes by
  // exact class, which is why the base class gives 0.
  EXPECT_EQ(events->GetCountOfExactBoardEventTypeInQueue(ChainEvent::ClassKind), 2);
  EXPECT_EQ(events->GetCountOfExactBoardEventTypeInQueue(BoardEvent::ClassKind), 0);

  PlayLevel play(session);
  play.Start();
  std::vector<std::string> ids;
  for (const auto& package : play.Take<BoardEventUpdatePackage>()) ids.push_back(package->BoardEventId);
  // The events are handled as cause, other, effect. In the package tree, effect lies below its
  // cause, so walking the tree yields it before other.
  EXPECT_THAT(ids, ElementsAre("event_cause", "event_effect", "event_other"));
  // Three events at 50 points each.
  EXPECT_EQ(session->GetCommunicator<ScoreCommunicator>()->GetCurrentScore(), 150);
  ASSERT_EQ(events->AllEvents.size(), 3u);
  EXPECT_EQ(events->AllEvents[2]->Id, "event_effect") << "queued last";
  EXPECT_EQ(events->AllEvents[2]->GetOriginEvent(), events->AllEvents[0]);
}

TEST(Score, StarsFollowTheGoals) {
  PlainScore score;
  score.LoadStars({100, 200, 300, 400});
  struct Case {
    int Score, Stars;
    float Within, Overall;
  };
  // For 150 points, one star is reached, (150 - 100) / (200 - 100) = 0.5 of the next is done, and
  // 150 / 300 = 0.5 overall. The overall figure is measured against the third goal, so 99 gives
  // 0.33 and the fourth goal of 400 plays no part. At 300 the current star counts as complete and
  // not as the start of a next one.
  for (const Case& expected :
       {Case{99, 0, 0.99f, 0.33f}, Case{150, 1, 0.5f, 0.5f}, Case{300, 3, 1.0f, 1.0f}}) {
    score.CurrentScore = expected.Score;
    EXPECT_EQ(score.GetCurrentStars(), expected.Stars);
    EXPECT_FLOAT_EQ(score.GetPercentageCompleteWithinCurrentStar(), expected.Within);
    EXPECT_FLOAT_EQ(score.GetOverallStarPercentageComplete(), expected.Overall);
  }
}

TEST(GoalsAndLimits, AFinishedLevelGetsItsStarAndOneLimitIsReported) {
  auto session = TestSession::Make([](TestSession& session) {
    auto score = std::make_shared<PlainScore>();
    score->LoadStars({100, 200, 300});
    session.AddCommunicator<ScoreCommunicator>()->AddModule(score);
    auto moves = std::make_shared<MoveLimitationModule>();
    moves->LoadMoves(1);
    session.AddCommunicator<MoveLimitCommunicator>()->AddModule(moves);
    session.AddCommunicator<TimeLimitCommunicator>()->AddModule(std::make_shared<TimeLimitationModule>());
    auto sequence = MakeSequence("", Exit::OnSingleIteration, {});
    // The packages are expected in the order in which these mechanics are added, so changing the
    // order changes the list checked below.
    sequence->AddMechanic<MoveLimitUpdateMechanic>();
    sequence->AddMechanic<LimitCheckMechanic>();
    sequence->AddMechanic<GoalCheckMechanic>();
    sequence->AddMechanic<AutomaticOneStarAwardMechanic>();
    session.AddSequence(sequence);
  });
  PlayLevel play(session);
  play.Start();
  std::vector<std::string_view> kinds;
  for (const auto& package : play.Take<UpdatePackage>()) kinds.push_back(package->GetKind().Name());
  // Two limits are present, but one LimitReachedUpdate is expected.
  EXPECT_THAT(kinds, ElementsAre("MoveUpdate", "LimitReachedUpdate", "GoalSuccessUpdate", "ScorePackage",
                                 "StarPackage"));
  EXPECT_TRUE(session->GetCommunicator<ScoreCommunicator>()->HaveGoalsBeenCompleted());
  // No event scored any points, so the 100 comes from the star award, which lifts the score to the
  // first goal.
  EXPECT_EQ(session->GetCommunicator<ScoreCommunicator>()->GetCurrentScore(), 100);
  EXPECT_EQ(session->PostGameCleanupsEnded, 1);
}

TEST(TouchInput, WaitsForATouchToBeginWhileItsSequenceRuns) {
  auto session = TestSession::Make([](TestSession& session) {
    session.AddCommunicator<CellPositionInputCommunicator>();
    session.AddInputReceiver<CellPositionLevelInputReceiver>()->RequiredSequenceId = "Input";
    for (const char* id : {"Before", "Input"}) {
      // The mechanic leaves the queue alone, so accepted touches stay there to be counted.
      session.AddSequence(MakeSequence(id, Exit::OnManualExitCommand, {[](TestMechanic&) { return false; }}));
    }
  });
  PlayLevel play(session);
  play.Start();
  // A reference to the live queue, so each check sees its current content.
  const auto& queue = session->GetCommunicator<CellPositionInputCommunicator>()->InputEvents;
  // Dropped, because the receiver requires "Input" and "Before" is still running. After the
  // switch, a Mid is dropped as well, since no touch has begun in "Input".
  play.Touch(CellPosition{0, 0}, TouchState::Began);
  play.ExitSequence("Before");
  play.Touch(CellPosition{0, 0}, TouchState::Mid);
  EXPECT_TRUE(queue.empty());
  play.Touch(CellPosition{0, 0}, TouchState::Began);
  play.Touch(CellPosition{0, 1}, TouchState::Mid);
  play.Touch(std::nullopt, TouchState::None);
  // The Began and the Mid are queued; the event without a cell and with state None is not.
  EXPECT_EQ(queue.size(), 2u);
  // Clean empties the queue, and the End that follows is not queued although its touch had begun
  // before.
  session->Clean();
  play.Touch(CellPosition{0, 1}, TouchState::End);
  EXPECT_TRUE(queue.empty());
}

}  // namespace
