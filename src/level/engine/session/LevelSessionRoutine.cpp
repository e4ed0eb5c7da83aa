/*
 * Runs level sessions on worker threads and passes pings to them from other threads.
 * `BeginSessionRoutine` wraps a session in a runner, which a fresh thread or the tag's persistant
 * thread executes: it prepares the session, cycles until the session is done, then reports through
 * the handlers. Pings wait in a queue, and a cycle takes at most one; without work the thread
 * sleeps until a ping, a wake or its timeout. Where locks are nested, the order is the lock of
 * `Threads`, then that of a tracker, then a routine's `_pingLock`.
 */
#include "level/engine/session/LevelSessionRoutine.h"

#include <pthread.h>
#include <spdlog/fmt/ranges.h>
#include <unistd.h>

#include <thread>

#include "framework/core/Log.h"
#include "framework/threading/TaskQueue.h"
#include "level/engine/session/LevelSession.h"
#include "level/engine/session/Ping.h"

const Logger logger("LevelSessionRoutine");

namespace {

template <class... Args>
void Trace(fmt::format_string<Args...> text, Args&&... args) {
  if (LevelSessionRoutine::DebugLogActiveRoutine) logger.Info(text, std::forward<Args>(args)...);
}

/// Sleep durations in milliseconds, by tag.
class SleepTable {
 public:
  void Set(const std::string& tag, int sleep) {
    std::lock_guard lock(_lock);
    _sleeps.insert_or_assign(tag, sleep);
  }
  int Get(const std::string& tag, int otherwise) {
    std::lock_guard lock(_lock);
    const auto found = _sleeps.find(tag);
    return found == _sleeps.end() ? otherwise : found->second;
  }

 private:
  std::mutex _lock;
  std::unordered_map<std::string, int> _sleeps;
};

SleepTable persistantSleeps, sessionSleeps;

}  // namespace

/// The caller's completion handlers. Each is released after its call, since it may keep the session alive.
struct LevelSessionRoutine::Reports {
  Completion End, Failure;

  void Call(const std::exception_ptr& failure) {
    // The handler is emptied before its call, so a second `Call` after an exception skips it and
    // goes on to `Failure`.
    if (auto end = std::exchange(End, nullptr)) end(failure);
    auto onFailure = std::exchange(Failure, nullptr);
    if (failure && onFailure) onFailure(failure);
  }
};

/// A thread that runs one session, or several in sequence.
struct LevelSessionRoutine::ThreadTracker {
  std::string Name, Tag;
  std::thread Thread;

  std::mutex Lock;
  std::condition_variable Changed;
  bool IsPersistant = false;
  /// No session is running.
  bool IsQuiet = true;
  /// Sleeping, within a session or between sessions.
  bool IsResting = false;
  bool HasEnded = false;
  bool MarkedForAbortThread = false;
  /// Affects the running session.
  bool MarkedForAbortSession = false;
  Runner QueuedRunner;
  // Kept apart from the running session's mark, and becomes that mark when the queued runner
  // starts.
  bool MarkedForAbortQueuedSession = false;
  // Set only while the runner executes. The runner holds the routine, so the pointer stays valid
  // until it is reset.
  LevelSessionRoutine* Running = nullptr;

  /// Requires the lock.
  void Wake() {
    // A session that rests sleeps on the routine's own condition, so notifying `Changed` alone
    // wouldn't wake it.
    if (Running) Running->Wake();
    Changed.notify_all();
  }
  /// Requires the lock.
  void SetResting(bool isResting) {
    IsResting = isResting;
    Changed.notify_all();
  }

  void WaitUntilIdle(std::chrono::steady_clock::time_point end) {
    std::unique_lock lock(Lock);
    Changed.wait_until(lock, end, [this] {
      // A resting thread with a queued runner, an abort mark or a ping is about to work and
      // doesn't count as idle.
      const bool isCalled = QueuedRunner || MarkedForAbortSession || (Running && Running->HasPing());
      return HasEnded || (IsResting && !isCalled);
    });
  }

  void Run() {
    // Linux limits thread names to 15 characters.
    pthread_setname_np(pthread_self(), Name.substr(0, 15).c_str());
    TraceThread("Starting");
    std::unique_lock lock(Lock);
    // A thread that isn't persistant passes through once. Its runner is queued before it starts,
    // so that pass runs the session.
    do {
      if (QueuedRunner) {
        Runner run = std::exchange(QueuedRunner, nullptr);
        // If sessions A and B were aborted while A ran and B was queued, A's mark is cleared at
        // its end and B takes over its own here.
        MarkedForAbortSession = std::exchange(MarkedForAbortQueuedSession, false);
        IsQuiet = false;
        lock.unlock();
        run(*this);
        // May destroy the session, so don't hold the lock here.
        run = nullptr;
        lock.lock();
      } else {
        Trace("Pinging Persistant: {}-{}({})", Tag, Name, gettid());
        SetResting(true);
        // Needs no condition: after any wake-up the loop looks at the queue again. The lock is
        // held from that check until the wait begins, so no notification is lost in between.
        Changed.wait_for(lock, std::chrono::milliseconds(GetPersistantSleepForTag(Tag)));
        SetResting(false);
      }
    } while (IsPersistant && !MarkedForAbortThread);
    // A runner that never started is dropped without calling its handlers. It's destroyed when the
    // function returns, after the unlock, as this may destroy its session.
    const Runner dropped = std::exchange(QueuedRunner, nullptr);
    HasEnded = true;
    Changed.notify_all();
    lock.unlock();
    if (IsPersistant) Trace("Stopping Persistant: {}-{}({})", Tag, Name, gettid());
    TraceThread("Stopping");
  }
  void TraceThread(const char* action) const {
    if (IsPersistant) {
      Trace("{} Persistant Thread", action);
    } else {
      Trace("{} Thread: {}", action, Name);
    }
  }
};

/// All session threads of the process. The destructor joins them.
struct LevelSessionRoutine::Threads {
  std::mutex Lock;
  // Persistant threads are stored by tag, others by name. Aborts and waits match any key that
  // contains the given text.
  OrderedMap<std::string, std::shared_ptr<ThreadTracker>> Trackers;
  /// Threads that have ended or were asked to end, and must still be joined.
  std::vector<std::shared_ptr<ThreadTracker>> Ending;

  // Creates the task queue first, so that it is destroyed last: sessions report through it until their end.
  Threads() { TaskQueue::IsAnyoneListening(); }
  ~Threads() { Abort(""); }

  /// Returns false if the tag's thread can't accept another session now.
  bool Begin(Runner runner, std::string name, const std::string& tag, bool isPersistant, bool mayWait) {
    // Runs before `Lock` is taken, because it takes that lock itself. It also frees the names of
    // ended threads.
    JoinEnded();
    std::lock_guard lock(Lock);
    if (isPersistant) {
      if (const auto* known = Trackers.Find(tag)) {
        ThreadTracker& tracker = **known;
        std::lock_guard trackerLock(tracker.Lock);
        // A new thread is still quiet until it picks up its first runner, so the queue is checked
        // too. With a session running and an empty queue, `mayWait` decides.
        if (tracker.QueuedRunner || (!tracker.IsQuiet && !mayWait)) return false;
        tracker.QueuedRunner = std::move(runner);
        tracker.Changed.notify_all();
        return true;
      }
    }
    std::string key = isPersistant ? tag : name;
    // If `N` and `N 2` are in use, the third thread becomes `N 3`.
    for (int copy = 2; Trackers.Contains(key); ++copy) key = name + " " + std::to_string(copy);
    auto tracker = std::make_shared<ThreadTracker>();
    tracker->Name = std::move(name);
    tracker->Tag = tag;
    tracker->IsPersistant = isPersistant;
    tracker->QueuedRunner = std::move(runner);
    // The thread uses a plain pointer, so a shared pointer to the tracker has to be kept until the
    // join.
    tracker->Thread = std::thread(&ThreadTracker::Run, tracker.get());
    Trackers.Set(key, std::move(tracker));
    return true;
  }

  void Abort(const std::string& tag) {
    {
      std::lock_guard lock(Lock);
      for (const std::string& key : Trackers.Keys()) {
        if (key.find(tag) == std::string::npos) continue;
        const auto tracker = Trackers.At(key);
        std::lock_guard trackerLock(tracker->Lock);
        tracker->MarkedForAbortThread = true;
        tracker->Wake();
        Ending.push_back(tracker);
        Trackers.Remove(key);
      }
    }
    Join([](ThreadTracker&) { return true; });
  }

  void JoinEnded() {
    {
      std::lock_guard lock(Lock);
      for (const std::string& key : Trackers.Keys()) {
        const auto tracker = Trackers.At(key);
        std::lock_guard trackerLock(tracker->Lock);
        if (!tracker->HasEnded) continue;
        Ending.push_back(tracker);
        Trackers.Remove(key);
      }
    }
    // Threads that were asked to end but still run are left in `Ending`, so this doesn't wait for
    // a session.
    Join([](ThreadTracker& tracker) {
      std::lock_guard lock(tracker.Lock);
      return tracker.HasEnded;
    });
  }

  std::vector<std::shared_ptr<ThreadTracker>> Find(const std::string& tag) {
    std::lock_guard lock(Lock);
    std::vector<std::shared_ptr<ThreadTracker>> found;
    for (const auto& [key, tracker] : Trackers) {
      if (key.find(tag) != std::string::npos) found.push_back(tracker);
    }
    return found;
  }

  template <class Condition>
  void Join(Condition isWanted) {
    std::vector<std::shared_ptr<ThreadTracker>> joined;
    {
      std::lock_guard lock(Lock);
      std::erase_if(Ending, [&](const auto& tracker) {
        // A thread can't join itself. A later call joins it.
        if (tracker->Thread.get_id() == std::this_thread::get_id() || !isWanted(*tracker)) return false;
        joined.push_back(tracker);
        return true;
      });
    }
    // Joins without `Lock`, since a handler on a joined thread may begin another session, which
    // needs it. As each tracker was taken out of `Ending` under the lock, no other call joins it
    // too.
    for (const auto& tracker : joined) tracker->Thread.join();
  }
};

LevelSessionRoutine::Threads& LevelSessionRoutine::AllThreads() {
  static Threads threads;
  return threads;
}

bool LevelSessionRoutine::BeginSessionRoutine(std::shared_ptr<LevelSession> session,
                                              SessionAction beforeRunActions, Completion endRoutineCompletion,
                                              Completion exceptionLogHandler, const std::string& tag) {
  // Attaches before the thread starts, so pings sent from now on are queued for the session.
  Attach(*session);
  const std::string name = UsePersistantThread ? "Persistant Level Routine"
                                               : "Level Routine: " + session->GetUniqueLevelId() + "(" +
                                                     std::to_string(session->GetSeed()) + ")";
  auto reports =
      std::make_shared<Reports>(Reports{std::move(endRoutineCompletion), std::move(exceptionLogHandler)});
  Runner runner = [self = shared_from_this(), session = std::move(session),
                   before = std::move(beforeRunActions), reports = std::move(reports),
                   tag](ThreadTracker& tracker) mutable {
    {
      std::lock_guard lock(tracker.Lock);
      tracker.Running = self.get();
    }
    std::exception_ptr failure;
    try {
      const LevelSessionRandomManager::Scope random(session->GetRandom());
      if (auto prepare = std::exchange(before, nullptr)) prepare(*session);
      self->RunSession(*session, tag, tracker);
    } catch (...) {
      // Ends the session and goes to both handlers; it must not leave the thread's function.
      failure = std::current_exception();
    }
    {
      // Reset before the report, because its receiver may start the next session at once. An abort that came
      // too late for this session must not affect the next one.
      std::lock_guard lock(tracker.Lock);
      tracker.Running = nullptr;
      tracker.MarkedForAbortSession = false;
      tracker.IsQuiet = true;
    }
    // Called without the tracker's lock, because a handler on this thread may call `Begin`, which
    // takes it.
    self->Deliver(reports, failure);
  };
  // If this returns false, neither handler is called.
  return AllThreads().Begin(std::move(runner), name, tag, UsePersistantThread,
                            AllowQueuedNextRunnerOnPersistantThread);
}

void LevelSessionRoutine::Deliver(const std::shared_ptr<Reports>& reports, std::exception_ptr failure) const {
  // An exception in a handler would terminate the process. If the end handler throws on this thread, the
  // failure handler is still called.
  for (int attempt = 0; attempt < 2; ++attempt) {
    try {
      if (QueueCompletionOnMainThread) {
        TaskQueue::AddTask([reports, failure] { reports->Call(failure); });
      } else {
        reports->Call(failure);
      }
      return;
    } catch (const std::exception& error) {
      logger.Error("The report of a session's end failed: {}", error.what());
      failure = std::current_exception();
    } catch (...) {
      logger.Error("The report of a session's end failed with an unknown error");
      failure = std::current_exception();
    }
  }
}

void LevelSessionRoutine::RunSession(LevelSession& session, const std::string& tag, ThreadTracker& tracker) {
  const auto trace = [&](std::string_view what) {
    if (!DebugLogActiveRoutine) return;
    Trace("{} Session: -{}({}-{}-{})", what, session.GetSeed(), tag, tracker.Name, gettid());
  };
  session.PrepareForStart();
  session.Start();
  trace("Started");
  // Never reset: after its first action a session also acts without pings, so that rules can wait for timers.
  bool willAct = false;
  while (true) {
    bool isAborted = false;
    {
      std::lock_guard lock(tracker.Lock);
      // The session's mark works once. The thread's mark stays set, so sequences are told to exit
      // in each further cycle until the session is done.
      isAborted = std::exchange(tracker.MarkedForAbortSession, false) || tracker.MarkedForAbortThread;
    }
    // Doesn't leave the loop itself: the session ends when `IsDone` holds at the end of a cycle.
    if (isAborted) session.ForceAllSequencesToExit();
    trace("Pinging");
    const Response response = RunSessionCycle(session, willAct);
    if (response == Response::Break) break;
    if (response == Response::Continue) {
      willAct = true;
    } else {
      // The lock is released before `Sleep`, as an abort needs it to wake the routine.
      const auto setResting = [&tracker](bool isResting) {
        std::lock_guard lock(tracker.Lock);
        tracker.SetResting(isResting);
      };
      setResting(true);
      Sleep(GetSessionSleepForTag(tag));
      setResting(false);
    }
  }
  trace("Ended");
}

void LevelSessionRoutine::Attach(LevelSession& session) {
  session.Callback = shared_from_this();
}

LevelSessionRoutine::Response LevelSessionRoutine::RunSessionCycle(LevelSession& session, bool willAct) {
  session.AllowRespondersToAct();
  if (const std::shared_ptr<::Ping> ping = TakePing()) {
    if (const auto* inputPing = As<InputPing>(ping.get())) {
      LevelInputReceiver* receiver = session.GetInputReceiverByInputType(inputPing->GetEventType());
      session.AllowRespondersToRespondToPing(ping,
                                             receiver && receiver->ProcessInput(inputPing->InputObject));
      willAct = session.Act();
    } else if (ping->OptionalCommand && !ping->OptionalCommand->empty()) {
      // A command only ends its sequence. The session doesn't act in this cycle, and `willAct`
      // keeps its value.
      session.CommandSequenceToExit(*ping->OptionalCommand);
      session.AllowRespondersToRespondToPing(ping, true);
    } else {
      session.AllowRespondersToRespondToPing(ping, true);
      willAct = session.Act();
    }
    UpdateSequences(session);
  } else if (willAct) {
    willAct = session.Act();
    UpdateSequences(session);
  }
  // Checked without a ping or action too, so that forced exits can end a resting session.
  if (session.IsDone()) return Response::Break;
  return willAct || HasPing() ? Response::Continue : Response::Sleep;
}

bool LevelSessionRoutine::HasPing() {
  return _numberOfPings > 0;
}

void LevelSessionRoutine::Ping(std::shared_ptr<::Ping> ping) {
  // Null is replaced, since a null from `TakePing` means that nothing was queued.
  if (!ping) ping = std::make_shared<::Ping>();
  // Records what was active when sent, as sequences may change before the ping is handled. Takes
  // `_activeLock`, so it comes before `_pingLock` to avoid nesting.
  ping->SentDuringAllSequencesString = GetAllActiveSequenceIdsAsAString();
  std::lock_guard lock(_pingLock);
  _pingQueue.push_back(std::move(ping));
  _numberOfPings = _pingQueue.size();
  _pinged.notify_all();
}

std::shared_ptr<Ping> LevelSessionRoutine::TakePing() {
  if (!HasPing()) return nullptr;
  std::lock_guard lock(_pingLock);
  if (_pingQueue.empty()) return nullptr;
  std::shared_ptr<::Ping> ping = std::move(_pingQueue.front());
  _pingQueue.pop_front();
  _numberOfPings = _pingQueue.size();
  return ping;
}

void LevelSessionRoutine::ExitSequence(const std::string& sequence) {
  Ping(std::make_shared<::Ping>(sequence));
}

void LevelSessionRoutine::ExitSequenceOnlyIfActiveNow(const std::string& sequence) {
  const std::vector<std::string> active = GetAllActiveSequenceIDs();
  // Compares with the last published list, so the sequence may have ended by the time the ping is
  // handled.
  if (std::ranges::find(active, sequence) != active.end()) ExitSequence(sequence);
}

std::vector<std::string> LevelSessionRoutine::GetAllActiveSequenceIDs() {
  std::lock_guard lock(_activeLock);
  return _activeSequenceIDs;
}

std::string LevelSessionRoutine::GetAllActiveSequenceIdsAsAString() {
  std::lock_guard lock(_activeLock);
  return fmt::format("{}", fmt::join(_activeSequenceIDs, "_"));
}

void LevelSessionRoutine::UpdateSequences(const LevelSession& session) {
  const auto path = session.GetSequencer().GetActivePath();
  // Skips building and publishing the list when the active path is the same as last time.
  if (path == _activePath) return;
  _activePath = path;
  std::vector<std::string> ids = session.GetSequencer().GetAllActiveSequenceIDs();
  std::lock_guard lock(_activeLock);
  _activeSequenceIDs = std::move(ids);
}

void LevelSessionRoutine::Sleep(int milliseconds) {
  std::unique_lock lock(_pingLock);
  // A ping or wake that came before the wait ends it at once, so an abort between the cycle's
  // check and this sleep isn't missed.
  _pinged.wait_for(lock, std::chrono::milliseconds(milliseconds),
                   [&] { return _isWoken || !_pingQueue.empty(); });
  _isWoken = false;
}

void LevelSessionRoutine::Wake() {
  std::lock_guard lock(_pingLock);
  _isWoken = true;
  _pinged.notify_all();
}

void LevelSessionRoutine::SetSessionSleepForTag(const std::string& tag, int sleep) {
  sessionSleeps.Set(tag, sleep);
}

int LevelSessionRoutine::GetSessionSleepForTag(const std::string& tag) {
  // Looks up the whole tag, while aborts match a part of a key.
  return sessionSleeps.Get(tag, DefaultSessionSleep);
}

void LevelSessionRoutine::SetPersistantSleepForTag(const std::string& tag, int sleep) {
  persistantSleeps.Set(tag, sleep);
}

int LevelSessionRoutine::GetPersistantSleepForTag(const std::string& tag) {
  return persistantSleeps.Get(tag, DefaultPersistantSleep);
}

void LevelSessionRoutine::AbortSessionsByTag(const std::string& tag) {
  Threads& threads = AllThreads();
  std::lock_guard lock(threads.Lock);
  for (const auto& [key, tracker] : threads.Trackers) {
    if (key.find(tag) == std::string::npos) continue;
    std::lock_guard trackerLock(tracker->Lock);
    // Idle threads aren't marked, because `WaitUntilIdle` would then treat them as busy.
    if (!tracker->IsQuiet) tracker->MarkedForAbortSession = true;
    if (tracker->QueuedRunner) tracker->MarkedForAbortQueuedSession = true;
    // Only wakes the threads; the call returns without waiting for their sessions to end.
    tracker->Wake();
  }
}

void LevelSessionRoutine::WaitUntilIdle(const std::string& tag, std::chrono::milliseconds longest) {
  // All threads share one deadline: with 500 ms, if the first takes 300, 200 remain for the
  // second. A thread resting within a session counts as idle.
  const auto end = std::chrono::steady_clock::now() + longest;
  for (const auto& tracker : AllThreads().Find(tag)) tracker->WaitUntilIdle(end);
}

void LevelSessionRoutine::AbortThreadsByTag(const std::string& tag) {
  // Blocks until the matching threads have ended, unless one of them makes the call.
  AllThreads().Abort(tag);
}
