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

/// How a request ended.
enum class OnlineOutcome {
  Done,
  /// It was understood and not done.
  Refused,
  /// Nobody knows: it may have been done and its answer lost. Ask again before giving or taking anything
  /// twice.
  NoAnswer
};

template <class T>
struct OnlineAnswer {
  OnlineOutcome Outcome = OnlineOutcome::NoAnswer;
  /// Why it isn't done.
  std::string Error;
  /// The service's clock, in Unix milliseconds; 0 when there was no answer.
  int64_t Time = 0;
  /// Only when it is done.
  T Value{};

  explicit operator bool() const { return Outcome == OnlineOutcome::Done; }
};

/// What the service is to do wrong, for tests and for developers. Kept in the folder, so it holds for all
/// games that share it.
struct OnlineFault {
  enum class Kinds {
    /// Not reached: nothing is done.
    Away,
    /// Done, and the answer comes `Seconds` later.
    Slow,
    /// Not done; answered with `Text`.
    Refused,
    /// Done, but no answer comes.
    AnswerLost
  };
  Kinds Kind = Kinds::Away;
  /// Empty: every request. `Away` for every request is a service that is away: `OnlineStore::IsAvailable`.
  std::string Request = {};
  std::string Text = {};
  double Seconds = 0;
  /// To how many requests it happens; 0: until the faults are cleared.
  int Count = 0;
};

/// The game's way into its online folder: one database, shared by all games that were given the same folder.
/// It holds whatever players share and whatever outlives a game. Clients of their own make tables and
/// requests in it; see `OnlineClient`. Requests run one after another on a thread of the store's, each in a
/// transaction, and are answered later on the main thread. Without the folder, or when it can't be written,
/// no request is answered, and the store goes on trying to open it. Owned by the application context.
class OnlineStore {
 public:
  /// An answer that takes longer is none.
  static constexpr std::chrono::seconds TimeOut{30};

  explicit OnlineStore(std::string folder);
  /// Waits for the request that is running; those that wait are never sent.
  ~OnlineStore();
  OnlineStore(const OnlineStore&) = delete;
  OnlineStore& operator=(const OnlineStore&) = delete;

  const std::string& Folder() const { return _folder; }
  /// False until the folder has been opened, and while the service is away.
  bool IsAvailable() const;
  /// It is known by now whether the folder can be used.
  bool HasTried() const;
  /// Also told once the first try has ended, however it went. Main thread.
  Signal<bool> AvailabilityChanged;

  /// The player whose messages arrive here from now on; empty: nobody's. Main thread.
  void SetPlayer(const std::string& player);
  /// Calls the handler with the text of each such message that another game sent to the player (see
  /// `OnlineDatabase::Notify`). Main thread. Messages sent while no game listened are gone: they only tell
  /// that something is worth asking for.
  [[nodiscard]] Subscription Listen(const std::string& message, std::function<void(std::string)> handler);

  void AddFault(const OnlineFault& fault);
  void ClearFaults();

  /// Returns when all requests so far are done, or after that time: for programs whose frames don't take
  /// their real time. Answers may still be on their way to the main thread.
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
    /// Which client's tables it needs, and the steps in which they came to be.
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
