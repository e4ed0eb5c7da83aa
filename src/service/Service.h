#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <list>
#include <mutex>
#include <optional>
#include <thread>

#include "service/OnlineRequests.h"
#include "service/RateLimits.h"
#include "service/ServiceDatabase.h"

/// Answers requests by name, independent of the transport. Keeps nothing in memory that another server needs,
/// so that a game can change between servers with the same database.
class Service {
 public:
  /// Called once, on any thread, with a JSON object. Status: 200 for an answer, 400 for a refusal, whose
  /// reason is `{"error": text}`, 429 after too many requests, and 503 if the outcome is unknown.
  using Answer = std::function<void(int status, std::string body)>;
  struct Call {
    std::string Name;
    /// From the log-in (`Secrets::MakeSession`), or empty.
    std::string Session;
    /// Id of the game's run, which doesn't receive its own messages.
    std::string Run;
    /// Network address of the caller. Empty within the game's own process, which has no limits.
    std::string Address;
    std::string Body;
    Answer Done;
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
    std::string Player, Run;
    /// Number of the last message that the game knows.
    int64_t After;
    std::chrono::steady_clock::time_point End;
    Answer Done;
  };
  struct Reply {
    int Status;
    std::string Body;
  };

  bool IsOverLimit(const Call& call);
  void MakeTables(ServiceDatabase& data);
  void Work(ServiceDatabase& data);
  void RunTogether(ServiceDatabase& data, std::deque<Call>& calls);
  void RunAlone(ServiceDatabase& data, Call& call);
  Reply Run(ServiceDatabase& data, const Call& call);
  std::string UserOf(const Call& call) const;

  void Listen(const Call& call);
  std::optional<std::string> MessagesFor(const Waiter& waiter) const;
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
  std::deque<Call> _calls;
  bool _isEnding = false;
  std::mutex _messagesLock;
  /// Messages of the last minute, for games that are just sending their next request.
  std::deque<Kept> _kept;
  /// Numbers of the last message, and of the last one that isn't kept any more.
  int64_t _number = 0, _lastDropped = 0;
  std::list<Waiter> _waiters;
  std::vector<std::thread> _threads;
};
