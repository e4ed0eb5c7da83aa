#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "level/engine/session/ILevelSessionAccessor.h"

class LevelSequence;
class LevelSession;

/// Runs one session on a thread, accepts messages for it from any thread, and reports its end. Create a new
/// one for each session. Running sessions keep their routine alive.
class LevelSessionRoutine : public ILevelSessionCallbacks,
                            public std::enable_shared_from_this<LevelSessionRoutine> {
 public:
  using SessionAction = std::function<void(LevelSession&)>;
  /// Null on success.
  using Completion = std::function<void(std::exception_ptr)>;
  /// Action of the thread after a cycle.
  enum class Response { Sleep = 0, Break = 1, Continue = 2 };

  static constexpr int DefaultPersistantSleep = 100;
  static constexpr int DefaultSessionSleep = 1;
  static inline std::atomic<bool> DebugLogActiveRoutine = false;

  /// beforeRunActions runs on the session's thread before the first cycle. endRoutineCompletion is called
  /// after the play, and then exceptionLogHandler if the play failed. Returns false and calls none of them if
  /// the persistent thread can't accept the session.
  bool BeginSessionRoutine(std::shared_ptr<LevelSession> session, SessionAction beforeRunActions,
                           Completion endRoutineCompletion, Completion exceptionLogHandler,
                           const std::string& tag);

  /// Connects the session to this routine. Only needed if the caller runs the session with `RunSessionCycle`.
  void Attach(LevelSession& session);
  /// Handles at most one ping. willAct: run the rules even without a ping.
  Response RunSessionCycle(LevelSession& session, bool willAct);

  bool HasPing() override;
  void Ping(std::shared_ptr<::Ping> ping) override;
  void ExitSequenceOnlyIfActiveNow(const std::string& sequence) override;
  void ExitSequence(const std::string& sequence) override;
  std::vector<std::string> GetAllActiveSequenceIDs() override;
  std::string GetAllActiveSequenceIdsAsAString() override;

  /// Milliseconds for which sessions with this tag sleep after an idle cycle. Pings wake them.
  static void SetSessionSleepForTag(const std::string& tag, int sleep);
  static int GetSessionSleepForTag(const std::string& tag);
  /// Polling interval of an idle persistent thread, in milliseconds. New sessions start at once.
  static void SetPersistantSleepForTag(const std::string& tag, int sleep);
  static int GetPersistantSleepForTag(const std::string& tag);

  // These functions select persistent threads by a part of their tag, and other threads by a part of their
  // name. Aborted sessions, running or queued, end with their next cycle and report normally.
  static void AbortSessionsByTag(const std::string& tag);
  static void AbortAllSessions() { AbortSessionsByTag(""); }
  /// Also ends the threads and waits for them. Sessions that are still waiting may be dropped without a
  /// report.
  static void AbortThreadsByTag(const std::string& tag);
  static void AbortAllThreads() { AbortThreadsByTag(""); }
  /// Waits until these threads are idle, or until the timeout. For headless programs, whose frames don't take
  /// real time.
  static void WaitUntilIdle(const std::string& tag, std::chrono::milliseconds longest);

  /// Calls the completion handlers on the main thread.
  bool QueueCompletionOnMainThread = false;
  /// Runs on the tag's persistent thread instead of a new one.
  bool UsePersistantThread = false;
  /// If the persistent thread is busy, the session waits for it. Only one session can wait.
  bool AllowQueuedNextRunnerOnPersistantThread = false;

 private:
  struct Reports;
  struct ThreadTracker;
  struct Threads;
  using Runner = std::function<void(ThreadTracker&)>;

  static Threads& AllThreads();
  void RunSession(LevelSession& session, const std::string& tag, ThreadTracker& tracker);
  void Deliver(const std::shared_ptr<Reports>& reports, std::exception_ptr failure) const;
  std::shared_ptr<::Ping> TakePing();
  void UpdateSequences(const LevelSession& session);
  /// Ends early when a ping arrives or `Wake` is called.
  void Sleep(int milliseconds);
  void Wake();

  std::mutex _pingLock;
  std::condition_variable _pinged;
  std::deque<std::shared_ptr<::Ping>> _pingQueue;
  /// Size of the queue. Lets cycles without pings skip the lock.
  std::atomic<size_t> _numberOfPings = 0;
  bool _isWoken = false;

  std::mutex _activeLock;
  std::vector<std::string> _activeSequenceIDs;
  std::pair<LevelSequence*, LevelSequence*> _activePath;
};
