#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <thread>
#include <unordered_map>

#include "service/FairQueue.h"
#include "service/OnlineRequests.h"
#include "service/RateLimits.h"
#include "service/ServiceDatabase.h"

struct ServiceSession;

/// Answers requests by name, independent of the transport. Keeps nothing in memory that another server needs,
/// so that a game can change between servers with the same database.
class Service {
 public:
  /// Called once, on any thread, with a JSON object. Status: 200 for an answer, 400 for a refusal, whose
  /// reason is `{"error": text}`, 429 after too many requests, and 503 if the outcome is unknown.
  using Answer = std::function<void(int status, std::string body)>;
  struct Call {
    std::string Name = {};
    /// From the log-in (`Secrets::SignSession`), or empty.
    std::string Session = {};
    /// Id of the game's run, which doesn't receive its own messages.
    std::string Run = {};
    /// Network address of the caller. Empty within the game's own process.
    std::string Address = {};
    std::string Body = {};
    Answer Done = nullptr;
  };
  struct Reply {
    int Status = 0;
    std::string Body = {};
  };

  /// Creates missing tables. Throws OnlineFailure if the database can't be used.
  /// connections: for a shared database. Others have one, which commits several requests at once.
  /// limitFactor: multiplies all limits for callers, see `RateLimits`.
  Service(OnlineRequests requests, ServiceDatabase::Factory open, int connections = 1,
          double limitFactor = 1);
  /// Completes running requests. Waiting ones get no answer.
  ~Service();
  Service(const Service&) = delete;
  Service& operator=(const Service&) = delete;

  /// Returns the longest body that a request may have.
  uint64_t MaxLengthOf(const std::string& request) const;
  /// Counts a request, and returns an answer if it exceeds the caller's limits. Servers call this once the
  /// header of a request is known. Any thread.
  /// header: may lack `Body` and `Done`.
  std::optional<Reply> CheckLimits(const Call& header, uint64_t bodyLength);
  /// Adds to the processor time that a network address takes, and returns false if it has used up its share.
  /// Any thread.
  bool CountWork(const std::string& address, std::chrono::nanoseconds time);
  /// Any thread. The request "Messages" is answered when there are messages for the user, or after a while.
  /// Its answer contains "place", which the next such request passes as "after".
  void Handle(Call call);

 private:
  struct Kept {
    int64_t Number;
    std::chrono::steady_clock::time_point Time;
    ServiceMessage Message;
  };
  struct Waiter {
    std::string Run;
    std::chrono::steady_clock::time_point End;
    Answer Done;
  };

  using Duration = std::chrono::steady_clock::duration;
  struct RunningCall {
    Service::Call Call;
    Service::Reply Reply = {};
    /// Elapsed time, with which addresses take turns.
    Duration Time = {};
    /// Processor time. Excludes that of PostgreSQL, where an address uses a single connection at a time.
    std::chrono::nanoseconds Work = {};
  };

  void MakeTables(ServiceDatabase& data);
  void Work(ServiceDatabase& data);
  void Finish(RunningCall& done);
  void RunTogether(ServiceDatabase& data, Call first);
  void RunAlone(ServiceDatabase& data, Call call);
  Reply Run(ServiceDatabase& data, const Call& call);
  ServiceSession SessionOf(const Call& call) const;

  void Listen(const Call& call);
  std::optional<std::string> MessagesFor(const std::string& player, const Waiter& waiter,
                                         int64_t after) const;
  std::string Place() const;
  void Deliver(std::vector<ServiceMessage> messages);
  void Watch(bool isShared);
  void EndOldWaits();

  const OnlineRequests _requests;
  const ServiceDatabase::Factory _open;
  RateLimits _limits;
  std::string _key;
  /// Tells games whether they talk to the same server as before.
  const std::string _epoch;
  std::mutex _lock;
  std::condition_variable _added, _ended;
  /// By network address. The requests of an address run one after the other, so that it can use neither all
  /// connections to the database nor much memory.
  FairQueue<Call> _calls;
  bool _isEnding = false;
  std::mutex _messagesLock;
  /// Messages of the last minute, for games that are just sending their next request.
  std::deque<Kept> _kept;
  /// Numbers of the last message, and of the last one that isn't kept any more.
  int64_t _number = 0, _lastDropped = 0;
  /// By player.
  std::unordered_multimap<std::string, Waiter> _waiters;
  std::vector<std::thread> _threads;
};
