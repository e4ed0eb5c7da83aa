/*
 * Drives main-thread queues, timers, background runners and series of steps, and checks what runs,
 * where and in which order. The tests play the game loop themselves: they queue work, often from
 * another thread, call Update once for each frame and compare the recorded notes. Queue, frame
 * actions and application state are reached through static functions, so what a test leaves there
 * can reach the next one; the fixtures and the calls to Quit tidy up.
 */
#include <gmock/gmock.h>

#include <future>

#include "framework/threading/Actions.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/AsyncSeries.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "framework/threading/FailedSteps.h"
#include "framework/threading/ThreadUtil.h"

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

class TaskQueueTest : public testing::Test {
 protected:
  // Notes left in the static queue hold a pointer to this fixture, so they are dropped before Seen
  // is destroyed.
  ~TaskQueueTest() override { TaskQueue::Clear(); }
  std::function<void()> Note(std::string text) {
    return [this, text] { Seen.push_back(text); };
  }
  // Joining before the return means that the action has ended when the next line runs, so Seen
  // needs no lock.
  static void OnAnotherThread(const std::function<void()>& action) { std::thread(action).join(); }
  std::vector<std::string> Seen;
};

TEST_F(TaskQueueTest, OrdersAFrameAndGoesOnAfterAFailure) {
  BaseTaskQueueRunner runner;
  OnAnotherThread([&] {
    TaskQueue::AddTask(Note("first"));
    TaskQueue::AddTask([] { throw std::runtime_error("a task of the test fails"); });
    TaskQueue::AddTask([&] { TaskQueue::AddTask(Note("nested")); });
    TaskQueue::AddTask(Note("second"));
  });
  Subscription everyFrame = TaskQueue::AddEveryFrameTask(Note("every frame"));
  // On the main thread a task runs inside AddTask, ahead of those that other threads have queued.
  TaskQueue::AddTask(Note("at once"));
  EXPECT_THAT(Seen, ElementsAre("at once"));
  Seen.clear();
  runner.Update(0);
  // The nested task is added while the main thread runs the queue, so it runs on the spot, between
  // "first" and "second". The task that throws costs only itself.
  EXPECT_THAT(Seen, ElementsAre("every frame", "first", "nested", "second"));
  runner.Update(0);
  EXPECT_EQ(Seen.back(), "every frame");
  Seen.clear();
  everyFrame.Reset();
  runner.Update(0);
  EXPECT_TRUE(Seen.empty());
}

TEST_F(TaskQueueTest, AnAnswerIsInTimeOrTooLate) {
  BaseTaskQueueRunner runner;
  const auto early = Actions::TimeoutWrapper(Note("early"), 1000, Note("never"));
  const auto late = Actions::TimeoutWrapper(Note("never"), 1000, Note("timeout"));
  early();
  // Four frames of 0.5 seconds exceed the timeout of 1000 milliseconds even if the first frame
  // only starts the delay. The early answer has already disarmed its own timeout, and a second
  // call of it does nothing.
  for (int i = 0; i < 4; ++i) runner.Update(0.5f);
  late();
  early();
  EXPECT_THAT(Seen, ElementsAre("early", "timeout"));
}

TEST_F(TaskQueueTest, WithoutARunnerTasksRunWhereTheyAreAddedAndDelayedOnesAreDropped) {
  // Without a runner there are no frames to count the delay, so the action is dropped and doesn't
  // come back when a runner appears later.
  const Subscription delayed = TaskQueue::AddDelayedAction(Note("delayed"), 0);
  OnAnotherThread([&] { TaskQueue::AddTask(Note("at once")); });
  EXPECT_THAT(Seen, ElementsAre("at once"));

  BaseTaskQueueRunner first;
  {
    BaseTaskQueueRunner second;
    // Only one runner can be registered at a time. The end of the second must leave the
    // registration of the first in place.
    EXPECT_FALSE(second.IsRegistered());
  }
  EXPECT_TRUE(BaseTaskQueueRunner::IsMainThread());
  first.Update(1);
  EXPECT_THAT(Seen, ElementsAre("at once"));
}

TEST_F(TaskQueueTest, DelaysCountGameTimeFromTheFrameThatStartsThem) {
  BaseTaskQueueRunner runner;
  const Subscription now = TaskQueue::AddDelayedAction(Note("now"), 0);
  const Subscription later = TaskQueue::AddDelayedAction(Note("later"), 1.0f);
  // Cancelled immediately, as when the action's owner is destroyed.
  TaskQueue::AddDelayedAction(Note("never"), 0).Reset();
  // The first frame only starts the delays, and its 5 seconds don't count, so even a delay of 0
  // waits for the next frame. After that 0.5 + 0 + 0.5 reaches the 1.0 of "later".
  runner.Update(5);
  EXPECT_TRUE(Seen.empty());
  runner.Update(0.5f);
  EXPECT_THAT(Seen, ElementsAre("now"));
  runner.Update(0);  // the game is paused
  runner.Update(0.5f);
  EXPECT_THAT(Seen, ElementsAre("now", "later"));
}

/// Many threads add tasks, and each task must run exactly once.
TEST_F(TaskQueueTest, LosesNothingBetweenThreads) {
  constexpr int perThread = 2000;
  BaseTaskQueueRunner runner;
  // Must come before the threads start, since actions given to ThreadUtil before Init are dropped.
  ThreadUtil::Init();
  int tasks = 0, actions = 0;  // accessed by the main thread only
  std::atomic<int> finished = 0;
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([&] {
      for (int n = 0; n < perThread; ++n) {
        TaskQueue::AddTask([&] { ++tasks; });
        ThreadUtil::ExecuteOnMainThread([&] { ++actions; });
      }
      ++finished;
    });
  }
  // Updating while the threads still add makes adding and running overlap, which is the case under
  // test.
  while (finished < 4) {
    runner.Update(0);
    ThreadUtil::Update();
  }
  for (std::thread& thread : threads) thread.join();
  // A thread may add its last tasks after the loop's last Update and before it counts itself as
  // finished. One more pass after the joins collects them.
  runner.Update(0);
  ThreadUtil::Update();
  ThreadUtil::Quit();
  EXPECT_EQ(tasks, 4 * perThread);
  EXPECT_EQ(actions, 4 * perThread);
}

TEST_F(TaskQueueTest, ThreadUtilRunsNestedActionsInTheSameFrameAndCountsFrames) {
  ThreadUtil::ExecuteOnMainThread(Note("dropped"));
  ThreadUtil::Init();
  ThreadUtil::WaitForCount(3, Note("third frame"));
  ThreadUtil::WaitForCount(0, Note("first frame"));
  ThreadUtil::ExecuteOnMainThread([&] { ThreadUtil::ExecuteOnMainThread(Note("nested")); });
  ThreadUtil::Update();
  // The nested action joins the running frame and comes before the counted ones, although those
  // were registered earlier. A count of 0 means the next Update, and 3 means the third.
  EXPECT_THAT(Seen, ElementsAre("nested", "first frame"));
  ThreadUtil::Update();
  EXPECT_EQ(Seen.size(), 2u);
  ThreadUtil::Update();
  EXPECT_EQ(Seen.back(), "third frame");
  ThreadUtil::Quit();
}

TEST(ThreadUtil, TimersFireByTheirTimeNotTheirOrder) {
  std::promise<void> late;
  std::atomic<bool> early = false;
  ThreadUtil::OneShotTimer([&] { late.set_value(); }, 500);
  ThreadUtil::OneShotTimer([&] { early = true; }, 5);
  // The timer of 500 milliseconds is started first, so by the time it fires the one of 5 must have
  // fired too. The flag is atomic because timers may fire on other threads.
  late.get_future().wait();
  EXPECT_TRUE(early);
}

TEST(BackgroundThreadRunner, KeepsOrderSurvivesAFailureAndFollowsTheApplication) {
  PersistantBackgroundThreadRunner runner("Persistant");
  std::vector<int> seen;
  std::promise<void> reached, released, done;
  runner.Enqueue([] { throw std::runtime_error("an action of the test fails"); });
  runner.Enqueue(nullptr);
  // This action holds the runner's thread until the test releases it, so the pause is certain to
  // arrive while an action is running.
  runner.Enqueue([&] {
    reached.set_value();
    released.get_future().wait();
  });
  for (int i = 0; i < 3; ++i) runner.Enqueue([&, i] { seen.push_back(i); });
  runner.Enqueue([&] { done.set_value(); });
  reached.get_future().wait();

  ApplicationLifecycle::ApplicationPauseListeners(true);
  released.set_value();
  std::this_thread::sleep_for(20ms);
  // The running action may end during the pause, but no further one is taken: three numbers and
  // the final signal make 4. The sleep gives the runner time to take one if it would.
  EXPECT_EQ(runner.Count(), 4);
  ApplicationLifecycle::ApplicationPauseListeners(false);
  done.get_future().wait();
  EXPECT_THAT(seen, ElementsAre(0, 1, 2));

  ApplicationLifecycle::ApplicationQuitListeners();
  runner.Enqueue([] { ADD_FAILURE() << "ran after the application had quit"; });
}

TEST(BackgroundThreadRunner, SeveralThreadsShareTheQueue) {
  ParallelBackgroundThreadRunner runner("Parallel", 3);
  // Each task waits for the others, so the test ends only if three threads run them.
  std::atomic<int> arrived = 0;
  // Only one task sees the counter at exactly 3, so the promise is set once; a second set_value
  // would throw.
  std::promise<void> all;
  for (int i = 0; i < 3; ++i) {
    runner.Enqueue([&] {
      if (++arrived == 3) all.set_value();
      while (arrived < 3) std::this_thread::yield();
    });
  }
  all.get_future().wait();
}

class AsyncSeriesTest : public TaskQueueTest {
 protected:
  // By default the steps run through ThreadUtil, which must be initialised before a series starts.
  AsyncSeriesTest() { ThreadUtil::Init(); }
  ~AsyncSeriesTest() override { ThreadUtil::Quit(); }
};

TEST_F(AsyncSeriesTest, RunsStepsOneAfterAnother) {
  AsyncSeries::Callback stepEnds;
  AsyncSeries("Start")
      .Add("Test.First", Note("first"))
      .Add("Test.Waits", [&](AsyncSeries::Callback done) { stepEnds = std::move(done); })
      .Add("Test.Last", Note("last"))
      .Run(Note("finished"));
  EXPECT_TRUE(Seen.empty());
  ThreadUtil::Update();
  EXPECT_THAT(Seen, ElementsAre("first"));
  // The answer comes from another thread, but the next step still waits for the main thread's
  // Update.
  OnAnotherThread(stepEnds);
  EXPECT_THAT(Seen, ElementsAre("first"));
  ThreadUtil::Update();
  EXPECT_THAT(Seen, ElementsAre("first", "last", "finished"));

  // A series without steps ends inside Run and needs no frame.
  AsyncSeries("Empty").Run(Note("empty"));
  EXPECT_EQ(Seen.back(), "empty");
}

TEST_F(AsyncSeriesTest, ContinuesAfterAFailedStep) {
  AsyncSeries("Fails")
      .SetExecuteOnMainThread(false)
      .Add("Test.Fails", [] { throw std::runtime_error("a step of the test fails"); })
      .Add("Test.FailsLate",
           [](const AsyncSeries::Callback& done) {
             done();
             throw std::runtime_error("a step of the test fails after its end");
           })
      .Add("Test.Next", Note("next"))
      .Run(Note("finished"));
  // The late failure comes after its step has ended. It is recorded, but must not start the next
  // step a second time.
  EXPECT_THAT(Seen, ElementsAre("next", "finished"));
  EXPECT_THAT(FailedSteps::Take(), ElementsAre("Test.Fails", "Test.FailsLate"));
}

TEST_F(AsyncSeriesTest, ContinuesAfterATimeout) {
  AsyncSeries::Callback lateAnswer;
  AsyncSeries series("Waits");
  // The timeout applies to the steps added after it, so this step may wait longer than 20
  // milliseconds.
  series.Add("Test.MayTakeLong", [&](AsyncSeries::Callback done) { lateAnswer = std::move(done); })
      .SetTimeout(std::chrono::milliseconds(20))
      .Add("Test.NeverAnswers", [&](AsyncSeries::Callback done) { lateAnswer = std::move(done); })
      .Add("Test.Next", Note("next"))
      .Run(Note("finished"));
  // Plays at least 10 frames, which take 50 milliseconds or more, and goes on for up to 4000 while
  // fewer than the wanted notes have arrived.
  const auto play = [&](size_t seen) {
    for (int frame = 0; frame < 10 || (Seen.size() < seen && frame < 4000); ++frame) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      ThreadUtil::Update();
    }
  };
  play(0);
  EXPECT_TRUE(Seen.empty());
  // The variable is emptied before the call, because the next step stores its own callback there.
  std::exchange(lateAnswer, nullptr)();
  play(2);
  EXPECT_THAT(Seen, ElementsAre("next", "finished"));
  // An answer to a step that has timed out is ignored.
  lateAnswer();
  play(0);
  EXPECT_EQ(Seen.size(), 2u);
}

TEST_F(AsyncSeriesTest, TimeInTheBackgroundIsNoTimeout) {
  // Static, because a lambda that becomes a plain function pointer can't capture a local.
  static int64_t now;
  now = 0;
  const auto clock = ApplicationLifecycle::Elapsed.exchange(+[] { return now; });
  AsyncSeries series("Waits");
  series.SetTimeout(10s).Add("Test.NeverAnswers", [](const AsyncSeries::Callback&) {}).Run(Note("finished"));
  ThreadUtil::Update();
  // One hour passes between two frames, far more than the 10 seconds allowed, and must not end the
  // step.
  now += 3600 * 1000;
  ThreadUtil::Update();
  EXPECT_TRUE(Seen.empty());
  for (int frame = 0; frame < 20; ++frame, now += 500) ThreadUtil::Update();
  EXPECT_THAT(Seen, ElementsAre("finished"));
  ApplicationLifecycle::Elapsed = clock;
}

TEST_F(AsyncSeriesTest, EndsEarly) {
  AsyncSeries::Callback stepEnds;
  AsyncSeries series("Stopped");
  series.SetExecuteOnMainThread(false)
      .Add("Test.Waits", [&](AsyncSeries::Callback done) { stepEnds = std::move(done); })
      .Add("Test.Never", Note("never"))
      .Run(Note("finished"));
  series.Stop(true);
  // The step answers after the stop: no further step starts, and the end is reported once.
  stepEnds();
  EXPECT_THAT(Seen, ElementsAre("finished"));
}

}  // namespace

TEST(Actions, RunOnce) {
  int calls = 0;
  const auto once = Actions::RunOnce<int>([&](int value) { calls += value; });
  for (int i = 0; i < 3; ++i) once(1);
  const Subscription kept = Actions::RunOnUnPause([&] { calls += 10; });
  {
    const Subscription dropped = Actions::RunOnUnPause([&] { calls += 100; });
  }
  for (const bool isPaused : {true, false, true, false}) {
    ApplicationLifecycle::ApplicationPauseListeners(isPaused);
  }
  // The first call adds 1 and the first unpause adds 10. Repeated calls add nothing, and the 100
  // is gone with its subscription.
  EXPECT_EQ(calls, 11);
}
