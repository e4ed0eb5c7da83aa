#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <thread>

#include "framework/core/AnyValue.h"
#include "framework/core/Signal.h"
#include "service/ServiceLink.h"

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

/// A simulated fault of the service, for tests and debugging. Affects this game only.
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
  /// Request that fails; empty: all.
  std::string Request = {};
  std::string Text = {};
  double Seconds = 0;
  /// Number of affected requests. 0: until the faults are cleared.
  int Count = 0;
};

/// The user who is logged in to the service. Empty before the log-in.
struct OnlineSession {
  std::string User;
  /// Proves to the service who the user is.
  std::string Credentials;
};

/// The game's access to the online service. Requests run in sequence on the store's thread; responses arrive
/// later on the main thread. See `OnlineClient`. Owned by the application context.
class OnlineStore {
 public:
  /// Simulated delays of at least this length count as a lost response.
  static constexpr std::chrono::seconds TimeOut{30};

  /// folder: the data of the service in the game's own process (`EmbeddedService`).
  /// connect: makes connections to a server, which is used instead.
  explicit OnlineStore(std::string folder, const ServiceLink::Factory& connect = nullptr);
  /// Waits for the running request. Queued requests are dropped.
  ~OnlineStore();
  OnlineStore(const OnlineStore&) = delete;
  OnlineStore& operator=(const OnlineStore&) = delete;

  const std::string& Folder() const { return _folder; }
  /// Returns whether the service runs on a server, and not in the game's own process.
  bool IsOnServer() const { return FilesAddress().starts_with("http"); }
  /// Base address of files that the service publishes, such as people's pictures.
  std::string FilesAddress() const;
  /// False until the service was reached, and while it is unavailable. An `OnlineFault` of the kind `Away`
  /// makes it unavailable if it has neither `Request` nor `Count`.
  bool IsAvailable() const;
  /// Returns whether the first attempt to reach the service has finished.
  bool HasTried() const;
  /// Also sent after the first attempt to reach the service, whatever its result. Main thread.
  Signal<bool> AvailabilityChanged;

  /// Any thread. The store receives the messages to this user.
  OnlineSession GetSession() const;
  void SetSession(OnlineSession session);
  /// Calls the handler with the text of each message of this kind that another game has sent to the user
  /// (see `OnlineDatabase::Notify`). Identical messages may be combined. Main thread. Messages sent while no
  /// game is listening are lost; they only indicate that there is something to request.
  [[nodiscard]] Subscription Listen(const std::string& message, std::function<void(std::string)> handler);

  void AddFault(const OnlineFault& fault);
  void ClearFaults();

  /// Waits until `HasTried` is true and all current requests are complete, or until the timeout. For headless
  /// programs, whose frames don't take real time. Responses may still be queued for the main thread.
  void WaitUntilIdle(std::chrono::milliseconds longest) const;

 private:
  friend class OnlineClient;
  using Answer = std::function<void(OnlineAnswer<AnyValue::Map>)>;
  struct Work;

  void Ask(const std::string& name, AnyValue::Map said, Answer answer);

  std::string _folder;
  std::unique_ptr<Work> _work;
  std::shared_ptr<Signal<std::string, std::string>> _messages;
  std::thread _thread, _listener;
};
