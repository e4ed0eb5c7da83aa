/*
 * Runs sessions on real threads and checks how they report, sleep, wake, queue and stop. The
 * fixture's Begin starts a session on the persistent thread and sends its reports to the main
 * thread's queue, which is worked off only while a test updates MainThread. Mechanics run on the
 * other thread, so tests exchange data with them through atomics, promises or the order that a
 * report guarantees. The last two tests do without the fixture and use routines with default
 * options.
 */
#include <gmock/gmock.h>

#include <future>
#include <thread>

#include "framework/threading/BaseTaskQueueRunner.h"
#include "level/engine/session/LevelSessionRoutine.h"
#include "level/engine/session/Ping.h"
#include "level/engine/session/TestSession.h"

namespace {

using ::testing::ElementsAre;
using namespace std::chrono_literals;

// The content of an exception_ptr can be read only by throwing it again. Something that is not a
// std::exception passes through to the caller.
std::string MessageOf(const std::exception_ptr& failure) {
  if (!failure) return "none";
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception& error) {
    return error.what();
  }
}

/// A play on the thread that the level scene uses. Its reports arrive on the test's thread, which is the main
/// thread.
class PlaythroughTest : public ::testing::Test {
 protected:
  // The body runs before the members are destroyed, which matters because the report handlers
  // point to this fixture.
  ~PlaythroughTest() override { LevelSessionRoutine::AbortAllThreads(); }

  // The manual exit condition keeps the session alive when the action returns false. It ends
  // through a forced exit, an abort or an exception.
  static std::shared_ptr<TestSession> MakeSessionWith(TestMechanic::Action action) {
    return TestSession::Make([action = std::move(action)](TestSession& session) {
      session.AddSequence(MakeSequence("Wait", SequenceExitCondition::OnManualExitCommand, {action}));
    });
  }

  // Returns the routine even if the session was refused. Whether it was accepted is found in
  // WasBegun. With mayQueue, a session may line up behind the one that occupies the thread.
  std::shared_ptr<LevelSessionRoutine> Begin(std::shared_ptr<LevelSession> session, bool mayQueue = false) {
    auto routine = std::make_shared<LevelSessionRoutine>();
    routine->AllowQueuedNextRunnerOnPersistantThread = mayQueue;
    routine->QueueCompletionOnMainThread = true;
    routine->UsePersistantThread = true;
    // The sleep belongs to the tag, so it applies to the fixture's sessions and not to those
    // tagged "free".
    LevelSessionRoutine::SetSessionSleepForTag("playthrough", 60000);
    const auto report = [this](const char* name) {
      // Keeping the bare pointer is enough, since the names are string literals and outlive the
      // call of Begin.
      return [this, name](std::exception_ptr failure) {
        // Reports needs no lock because it is only touched on the main thread.
        EXPECT_TRUE(BaseTaskQueueRunner::IsMainThread());
        Reports.push_back(name + MessageOf(failure));
      };
    };
    WasBegun = routine->BeginSessionRoutine(std::move(session), nullptr, report("end: "), report("failure: "),
                                            "playthrough");
    return routine;
  }

  // The count is the total since the start of the test and has to match exactly. Sleeping alone
  // would never deliver a report, so the loop updates the queue on each turn and gives up after 20
  // seconds.
  void WaitForReports(size_t count) {
    const auto end = std::chrono::steady_clock::now() + 20s;
    while (Reports.size() < count && std::chrono::steady_clock::now() < end) {
      MainThread.Update(0.01f);
      std::this_thread::sleep_for(1ms);
    }
    ASSERT_EQ(Reports.size(), count);
  }

  BaseTaskQueueRunner MainThread;
  std::vector<std::string> Reports;
  bool WasBegun = false;
};

TEST_F(PlaythroughTest, TheThreadSurvivesAFailingMechanic) {
  std::thread::id failed, next;
  Begin(MakeSessionWith([&](TestMechanic&) -> bool {
    failed = std::this_thread::get_id();
    throw std::runtime_error("broken rule");
  }));
  // One exception causes two reports, the end first and then the failure. Once they are here the
  // mechanic has run, so "failed" can be read.
  WaitForReports(2);
  EXPECT_THAT(Reports, ElementsAre("end: broken rule", "failure: broken rule"));

  Begin(MakeSessionWith([&](TestMechanic& mechanic) {
    next = std::this_thread::get_id();
    mechanic.Accessor->ForceAllSequencesToExit();
    return true;
  }));
  ASSERT_TRUE(WasBegun);
  WaitForReports(3);
  EXPECT_EQ(Reports.back(), "end: none");
  // The same thread id shows that the second session ran on the thread on which the first one
  // threw.
  EXPECT_EQ(next, failed);
  EXPECT_NE(next, std::this_thread::get_id());
}

TEST_F(PlaythroughTest, APingAndAnAbortWakeASleepingSession) {
  // Atomic because the session's thread counts while the test's thread reads.
  std::atomic<int> steps = 0;
  const auto routine = Begin(MakeSessionWith([&](TestMechanic&) { return ++steps, false; }));
  const auto waitFor = [&](int count) {
    for (int i = 0; i < 20000 && steps < count; ++i) std::this_thread::sleep_for(1ms);
    EXPECT_GE(steps, count);
  };
  // The first step must be over before the ping, or the second step would not prove that the ping
  // caused it.
  waitFor(1);
  routine->Ping(nullptr);
  waitFor(2);

  // Queueing is not allowed here, so the session is refused. It sends no report either, which is
  // why exactly one is expected below.
  Begin(MakeSessionWith([](TestMechanic&) { return false; }));
  EXPECT_FALSE(WasBegun) << "the thread is busy";
  // A part of the tag is sufficient: "play" reaches the session tagged "playthrough".
  LevelSessionRoutine::AbortSessionsByTag("play");
  WaitForReports(1);
  EXPECT_EQ(Reports.back(), "end: none");
}

/// The player leaves a level that still waits for the previous one to end.
TEST_F(PlaythroughTest, AnAbortAlsoEndsTheQueuedSession) {
  std::promise<void> begin, end;
  // The future is shared because a std::function must be copyable. The promise "begin" can be set
  // only once, so the mechanic forces the exit in its first run.
  Begin(MakeSessionWith([&, mayEnd = end.get_future().share()](TestMechanic& mechanic) {
    begin.set_value();
    mayEnd.wait();
    mechanic.Accessor->ForceAllSequencesToExit();
    return true;
  }));
  // Makes sure that the first session occupies the thread, so the second one has to queue.
  begin.get_future().wait();
  Begin(MakeSessionWith([](TestMechanic&) { return false; }), true);
  ASSERT_TRUE(WasBegun);
  // The abort must come before the release of the first mechanic. Otherwise that session could end
  // by itself and the queued one could start before the abort.
  LevelSessionRoutine::AbortSessionsByTag("playthrough");
  end.set_value();
  WaitForReports(2);
  EXPECT_THAT(Reports, ElementsAre("end: none", "end: none"));
}

TEST_F(PlaythroughTest, IsIdleOnceAllInputIsProcessedAndReported) {
  std::atomic<int> steps = 0;
  const auto routine = Begin(MakeSessionWith([&](TestMechanic&) {
    // Makes a step slow enough that a wait which returned too early would still find the old
    // count.
    std::this_thread::sleep_for(20ms);
    return ++steps, false;
  }));
  LevelSessionRoutine::WaitUntilIdle("playthrough", 20s);
  const int first = steps;
  EXPECT_GT(first, 0);
  routine->Ping(nullptr);
  LevelSessionRoutine::WaitUntilIdle("playthrough", 20s);
  EXPECT_GT(steps, first);
  LevelSessionRoutine::AbortSessionsByTag("playthrough");
  LevelSessionRoutine::WaitUntilIdle("playthrough", 20s);
  // A single update is enough, as the report is already in the queue when WaitUntilIdle returns
  // after the abort.
  MainThread.Update(0.01f);
  EXPECT_THAT(Reports, ElementsAre("end: none"));
}

// The end handler throws an int, which a handler for std::exception would not catch. It has to
// arrive unchanged at the failure handler.
TEST(SessionThreads, SurviveAnyExceptionOfACompletionHandler) {
  std::promise<std::exception_ptr> failure;
  const auto session = TestSession::Make([](TestSession&) {});
  std::make_shared<LevelSessionRoutine>()->BeginSessionRoutine(
      session, nullptr, [](std::exception_ptr) { throw 5; },
      [&](std::exception_ptr reported) { failure.set_value(reported); }, "free");
  auto reported = failure.get_future();
  // Stops the test on a timeout, since get() would otherwise block forever.
  ASSERT_EQ(reported.wait_for(20s), std::future_status::ready);
  EXPECT_THROW(std::rethrow_exception(reported.get()), int);
  LevelSessionRoutine::AbortAllThreads();
}

// Two plays with seed 7 must draw the same 500 numbers while they overlap. With a generator shared
// between the threads, each would take numbers away from the other.
TEST(SessionThreads, ConcurrentPlaysDrawTheirOwnRandomNumbers) {
  const auto play = [](int32_t seed) {
    // Shared because the functions that hold it must be copyable, which a promise is not.
    auto numbers = std::make_shared<std::promise<std::vector<int>>>();
    auto session = TestSession::Make(
        [numbers, drawn = std::vector<int>()](TestSession& session) mutable {
          session.AddSequence(MakeSequence("", SequenceExitCondition::OnUnsuccessfulLoop,
                                           {[numbers, drawn](TestMechanic&) mutable {
                                             // Delivers the numbers and returns false, which ends
                                             // the loop, so the promise is set only once.
                                             if (drawn.size() == 500) return numbers->set_value(drawn), false;
                                             drawn.push_back(LevelSessionRandomManager::RandNumber(0, 1000));
                                             return true;
                                           }}));
        },
        seed);
    EXPECT_TRUE(std::make_shared<LevelSessionRoutine>()->BeginSessionRoutine(session, nullptr, nullptr,
                                                                             nullptr, "free"));
    return numbers->get_future();
  };
  std::vector<std::future<std::vector<int>>> plays;
  // All plays are started before the first result is awaited, so that they can overlap.
  for (int32_t seed : {7, 7, 8}) plays.push_back(play(seed));
  // Kept in a variable because a future gives its result only once and two comparisons need it.
  const auto first = plays[0].get();
  EXPECT_EQ(first, plays[1].get());
  EXPECT_NE(first, plays[2].get());
  LevelSessionRoutine::AbortAllThreads();
}

}  // namespace
