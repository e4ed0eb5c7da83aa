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

/// Runs one session on a thread, takes messages for it from every thread and reports its end. Made anew for
/// each session; a session in play keeps its routine alive.
class LevelSessionRoutine : public ILevelSessionCallbacks,
                            public std::enable_shared_from_this<LevelSessionRoutine> {
 public:
  using SessionAction = std::function<void(LevelSession&)>;
  /// Null when all went well.
  using Completion = std::function<void(std::exception_ptr)>;
  /// What the thread does after one cycle.
  enum class Response { Sleep = 0, Break = 1, Continue = 2 };

  static constexpr int DefaultPersistantSleep = 100;
  static constexpr int DefaultSessionSleep = 1;
  static inline std::atomic<bool> DebugLogActiveRoutine = false;

  /// The first action runs on the session's thread before the first cycle. A play that fails reports its end
  /// and then the failure, each once. False: no thread took the session, and no report will come.
  bool BeginSessionRoutine(std::shared_ptr<LevelSession> session, SessionAction beforeRunActions,
                           Completion endRoutineCompletion, Completion exceptionLogHandler,
                           const std::string& tag);

  /// Makes this the routine of a session that the caller steps on its own thread with `RunSessionCycle`.
  void Attach(LevelSession& session);
  /// Handles at most one ping. `willAct`: the session wants to act without one.
  Response RunSessionCycle(LevelSession& session, bool willAct);

  bool HasPing() override;
  void Ping(std::shared_ptr<::Ping> ping) override;
  void ExitSequenceOnlyIfActiveNow(const std::string& sequence) override;
  void ExitSequence(const std::string& sequence) override;
  std::vector<std::string> GetAllActiveSequenceIDs() override;
  std::string GetAllActiveSequenceIdsAsAString() override;

  /// How long a session of that tag rests after a cycle in which nothing happened, in milliseconds. A ping
  /// ends it.
  static void SetSessionSleepForTag(const std::string& tag, int sleep);
  static int GetSessionSleepForTag(const std::string& tag);
  /// How often an idle persistent thread looks around, in milliseconds. A new session starts at once.
  static void SetPersistantSleepForTag(const std::string& tag, int sleep);
  static int GetPersistantSleepForTag(const std::string& tag);

  // Every thread whose tag or name contains the text. Sessions end with their next cycle, through the normal
  // report.
  static void AbortSessionsByTag(const std::string& tag);
  static void AbortAllSessions() { AbortSessionsByTag(""); }
  /// Ends the threads too, and waits for them. The application does so when it quits.
  static void AbortThreadsByTag(const std::string& tag);
  static void AbortAllThreads() { AbortThreadsByTag(""); }
  /// Returns when every such thread rests, having done and reported all that it was told, or after that time:
  /// for programs whose frames don't take their real time.
  static void WaitUntilIdle(const std::string& tag, std::chrono::milliseconds longest);

  /// Deliver both reports on the main thread.
  bool QueueCompletionOnMainThread = false;
  /// Run on the tag's long-lived thread instead of one of its own.
  bool UsePersistantThread = false;
  /// May wait behind the session that runs on that thread now.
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
  /// Until the time is over, a ping comes or `Wake` is called.
  void Sleep(int milliseconds);
  void Wake();

  std::mutex _pingLock;
  std::condition_variable _pinged;
  std::deque<std::shared_ptr<::Ping>> _pingQueue;
  /// The queue's size. Most cycles find none, and needn't lock for that.
  std::atomic<size_t> _numberOfPings = 0;
  bool _isWoken = false;

  std::mutex _activeLock;
  std::vector<std::string> _activeSequenceIDs;
  std::pair<LevelSequence*, LevelSequence*> _activePath;
};
