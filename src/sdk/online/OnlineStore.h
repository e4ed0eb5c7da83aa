#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "framework/core/Signal.h"
#include "sdk/online/OnlineDatabase.h"

/// Outcome of a request.
enum class OnlineOutcome {
  Done,
  /// The request was rejected and changed nothing.
  Refused,
  /// Unknown: the request may have been executed and its response lost. Check this before granting or
  /// charging anything again.
  NoAnswer
};

template <class T>
struct OnlineAnswer {
  OnlineOutcome Outcome = OnlineOutcome::NoAnswer;
  /// Reason for a failure.
  std::string Error;
  /// The service's time in Unix milliseconds; 0 without a response.
  int64_t Time = 0;
  /// Only valid if the outcome is Done.
  T Value{};

  explicit operator bool() const { return Outcome == OnlineOutcome::Done; }
};

/// A simulated fault of the service, for tests and debugging. Stored in the folder, so it affects all games
/// that share it.
struct OnlineFault {
  enum class Kinds {
    /// Not executed; the service can't be reached.
    Away,
    /// Executed; the response is delayed by `Seconds`.
    Slow,
    /// Not executed; the response is the error `Text`.
    Refused,
    /// Executed, but without a response.
    AnswerLost
  };
  Kinds Kind = Kinds::Away;
  /// Empty: all requests. If the kind is also `Away` and `Count` is 0, `OnlineStore::IsAvailable` returns
  /// false.
  std::string Request = {};
  std::string Text = {};
  double Seconds = 0;
  /// Number of affected requests. 0: until the faults are cleared.
  int Count = 0;
};

/// Access to the online folder: a database shared by all games that use the same folder. Clients define its
/// tables and requests; see `OnlineClient`. Requests run in sequence on the store's thread, each in a
/// transaction; responses arrive later on the main thread. If the folder can't be used, requests end with
/// `NoAnswer`, and the store keeps trying to open it. Owned by the application context.
class OnlineStore {
 public:
  /// Simulated delays of at least this length count as a lost response.
  static constexpr std::chrono::seconds TimeOut{30};

  explicit OnlineStore(std::string folder);
  /// Waits for the running request. Queued requests are dropped.
  ~OnlineStore();
  OnlineStore(const OnlineStore&) = delete;
  OnlineStore& operator=(const OnlineStore&) = delete;

  const std::string& Folder() const { return _folder; }
  /// False until the folder was opened, and while the service is unavailable.
  bool IsAvailable() const;
  /// Returns whether the first attempt to open the folder has finished.
  bool HasTried() const;
  /// Also sent after the first attempt to open the folder, whatever its result. Main thread.
  Signal<bool> AvailabilityChanged;

  /// Sets the player whose messages are received; empty for none. Main thread.
  void SetPlayer(const std::string& player);
  /// Calls the handler with the text of each message of this kind that another game has sent to the player
  /// (see `OnlineDatabase::Notify`). Identical messages may be combined. Main thread. Messages sent while no
  /// game is listening are lost; they only indicate that there is something to request.
  [[nodiscard]] Subscription Listen(const std::string& message, std::function<void(std::string)> handler);

  void AddFault(const OnlineFault& fault);
  void ClearFaults();

  /// Waits until all current requests are complete, or until the timeout. For headless programs, whose frames
  /// don't take real time. Responses may still be queued for the main thread.
  void WaitUntilIdle(std::chrono::milliseconds longest) const;

 private:
  friend class OnlineClient;
  struct Reply {
    OnlineOutcome Outcome = OnlineOutcome::NoAnswer;
    std::string Error;
    int64_t Time = 0;
  };
  struct Request {
    std::string Name;
    /// Client whose tables the request needs, and the scripts that create them.
    std::string Client;
    std::shared_ptr<const std::vector<std::string>> Tables;
    std::function<void(OnlineDatabase&)> Run;
    std::function<void(Reply)> Answer;
  };
  struct Work;

  void Send(Request request);

  std::string _folder;
  std::unique_ptr<Work> _work;
  std::shared_ptr<Signal<std::string, std::string>> _messages;
  std::thread _thread;
};
