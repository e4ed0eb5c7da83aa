/*
 * Sends the game's requests to the online service and receives its messages, on two threads with a
 * link each. `Run` takes requests from a queue one at a time, while `ListenToServer` waits for
 * messages and finds out whether the service can be reached. Answers, messages and changes of
 * availability return to the main thread through `TaskQueue`. Both threads share the state in
 * `Work`, guarded by `Lock`, and `Changed` wakes whoever waits for a part of it. Faults can be
 * added to simulate an unreachable service, refusals, lost answers and delays.
 */
#include "sdk/online/OnlineStore.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <set>

#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/Clock.h"
#include "framework/values/Guid.h"
#include "service/EmbeddedService.h"
#include "service/OnlineDatabase.h"
#include "service/ServiceProtocol.h"

namespace {

using namespace std::chrono_literals;
using SteadyClock = std::chrono::steady_clock;

const Logger logger("OnlineStore");

// Also the pause between the first successful contact and listening, if a user is logged in.
constexpr auto TimeBetweenTries = 1s;
/// Without a session, for example after a day in the background.
constexpr auto TimeBetweenHellos = 10s;
/// Longer than the service waits for a message.
constexpr auto MessagesTimeOut = 60s;
constexpr auto HelloTimeOut = 5s;

}  // namespace

/// State of the store's threads.
struct OnlineStore::Work {
  struct Request {
    std::string Name = {};
    AnyValue::Map Said = {};
    // The session at the time of `Ask`. A later login doesn't change for whom a queued request
    // runs.
    OnlineSession Session = {};
    OnlineStore::Answer Answer = nullptr;
    /// In place of a request to the service.
    std::function<void()> ChangeFaults = nullptr;
    // `AskServer` compares this with `LastFailure` to recognise requests that were queued while
    // another one failed.
    SteadyClock::time_point Time = SteadyClock::now();
  };
  using MessageSet = std::set<std::pair<std::string, std::string>>;
  // An answer held back by a fault's `Seconds`. `Run` wakes up when it is due.
  struct LateAnswer {
    SteadyClock::time_point Due;
    std::function<void()> Give;
  };

  // Two links, so that the long wait for messages doesn't hold up requests. `Id` has to be
  // declared before them, because members are initialised in the order of their declaration.
  explicit Work(const ServiceLink::Factory& connect) : Server(connect(Id)), Messages(connect(Id)) {}

  // Shared by all threads.
  mutable std::mutex Lock;
  // Waited for with different conditions by both threads and `WaitUntilIdle`, hence `notify_all`
  // throughout.
  mutable std::condition_variable Changed;
  std::deque<Request> Requests;
  OnlineSession Session;
  // Set in the same locked section that takes a request from the queue. Otherwise, `WaitUntilIdle`
  // could take an empty queue for idleness while the request is still being executed.
  bool IsRunning = false;
  /// Unknown until the first attempt has finished.
  std::optional<bool> IsReachable;
  std::vector<OnlineFault> Faults;
  /// Messages for the main thread, which rests while the window is in the background.
  MessageSet Undelivered;
  // Although atomic, it is set under `Lock`. Otherwise, a thread that has just checked it but
  // isn't waiting yet would miss the wake-up.
  std::atomic<bool> IsEnding = false;
  std::atomic<bool> IsAvailable = false;
  std::atomic<bool> HasTried = false;
  // Called with `Lock` held, so it must not take the lock itself; it only queues a task.
  std::function<void(bool)> NotifyAvailability;
  std::function<void()> DeliverMessages;

  /// Tells the service which messages come from this run of the game.
  const std::string Id = MakeGuid();
  /// For requests, and for the listening thread.
  const std::unique_ptr<ServiceLink> Server, Messages;
  // Only used by the store's thread.
  std::vector<LateAnswer> LateAnswers;
  SteadyClock::time_point LastFailure;

  void Send(Request request);
  void Run();
  void Do(const Request& request);
  AnyValue::Map AskServer(const Request& request);
  std::optional<OnlineFault> TakeFault(const std::string& request);
  void Give(const Request& request, OnlineAnswer<AnyValue::Map> reply, double seconds);
  void GiveLateAnswers();
  void ListenToServer();
  bool IsServerThere();
  bool ReceiveMessages(std::string& place, const std::string& credentials);
  MessageSet TakeMessages();
  /// Without a session, the game logs in again within seconds. Does nothing if it has already done so.
  void EndSession(const std::string& credentials);
  void SetReachable(bool isReachable);
  void UpdateAvailability();
};

OnlineStore::OnlineStore(std::string folder, const ServiceLink::Factory& connect)
    : _folder(std::move(folder)),
      _work(std::make_unique<Work>(connect ? connect : EmbeddedService::In(_folder))),
      _messages(std::make_shared<Signal<std::string, std::string>>()) {
  // Tells the queued tasks whether the store still exists, as they may run after its destruction.
  // They must check it before using `this`.
  const auto isWanted = std::weak_ptr(_messages);
  _work->NotifyAvailability = [this, isWanted](bool isAvailable) {
    TaskQueue::AddTask([this, isWanted, isAvailable] {
      if (!isWanted.expired()) AvailabilityChanged(isAvailable);
    });
  };
  _work->DeliverMessages = [this, isWanted] {
    TaskQueue::AddTask([this, isWanted] {
      if (isWanted.expired()) return;
      for (const auto& [message, text] : _work->TakeMessages()) {
        // Checked for each message, because a handler may destroy the store. The locked pointer
        // keeps the signal alive during the call.
        if (const auto messages = isWanted.lock()) (*messages)(message, text);
      }
    });
  };
  // The threads start last, since they use the two callbacks set above.
  _thread = std::thread([work = _work.get()] { work->Run(); });
  _listener = std::thread([work = _work.get()] { work->ListenToServer(); });
}

// Requests that are still queued and late answers are dropped without calling their `Answer`. The
// threads hold a plain pointer to `_work` and must therefore be joined before it is destroyed.
OnlineStore::~OnlineStore() {
  {
    std::lock_guard lock(_work->Lock);
    _work->IsEnding = true;
    // A lost response is handled at the next start.
    _work->Server->Cancel();
    _work->Messages->Cancel();
  }
  _work->Changed.notify_all();
  _thread.join();
  _listener.join();
}

std::string OnlineStore::FilesAddress() const {
  return _work->Server->FilesAddress();
}

bool OnlineStore::IsAvailable() const {
  return _work->IsAvailable;
}

bool OnlineStore::HasTried() const {
  return _work->HasTried;
}

OnlineSession OnlineStore::GetSession() const {
  std::lock_guard lock(_work->Lock);
  return _work->Session;
}

void OnlineStore::SetSession(OnlineSession session) {
  {
    std::lock_guard lock(_work->Lock);
    const bool hasChanged = _work->Session.Credentials != session.Credentials;
    _work->Session = std::move(session);
    // Ends the wait for the previous user's messages, which could otherwise last up to
    // `MessagesTimeOut`. It is cancelled under `Lock` to fit the sequence in `ListenToServer`.
    if (hasChanged) _work->Messages->Cancel();
  }
  _work->Changed.notify_all();
}

Subscription OnlineStore::Listen(const std::string& message, std::function<void(std::string)> handler) {
  return _messages->Listen(
      [message, handler = std::move(handler)](const std::string& name, const std::string& text) {
        if (name == message) handler(text);
      });
}

void OnlineStore::Ask(const std::string& name, AnyValue::Map said, Answer answer) {
  _work->Send({name, std::move(said), GetSession(), std::move(answer)});
}

// Faults are changed in sequence with the requests.
void OnlineStore::AddFault(const OnlineFault& fault) {
  _work->Send({.ChangeFaults = [work = _work.get(), fault] { work->Faults.push_back(fault); }});
}

void OnlineStore::ClearFaults() {
  _work->Send({.ChangeFaults = [work = _work.get()] { work->Faults.clear(); }});
}

// Also waits for the first contact with the service, successful or not. Late answers and tasks in
// the `TaskQueue` may still be outstanding afterwards, and the caller isn't told whether the time
// ran out.
void OnlineStore::WaitUntilIdle(std::chrono::milliseconds longest) const {
  std::unique_lock lock(_work->Lock);
  _work->Changed.wait_for(lock, longest,
                          [this] { return _work->HasTried && _work->Requests.empty() && !_work->IsRunning; });
}

void OnlineStore::Work::Send(Request request) {
  {
    std::lock_guard lock(Lock);
    Requests.push_back(std::move(request));
  }
  Changed.notify_all();
}

void OnlineStore::Work::Run() {
  std::unique_lock lock(Lock);
  while (!IsEnding) {
    const auto isWoken = [this] { return IsEnding || !Requests.empty(); };
    if (LateAnswers.empty()) {
      Changed.wait(lock, isWoken);
    } else {
      // With answers due in 2 and 5 seconds, the thread sleeps for 2 seconds at most. If no
      // request arrives until then, `request` stays empty below and only the late answers are
      // given.
      const auto next = std::ranges::min_element(LateAnswers, {}, &LateAnswer::Due)->Due;
      Changed.wait_until(lock, next, isWoken);
    }
    if (IsEnding) break;
    std::optional<Request> request;
    if (!Requests.empty()) {
      request = std::move(Requests.front());
      Requests.pop_front();
      IsRunning = true;
    }
    // Requests can take until their timeout. With the lock held, `Ask` would block the main thread
    // for that long.
    lock.unlock();
    if (request) Do(*request);
    // Destroyed outside the lock.
    request.reset();
    GiveLateAnswers();
    lock.lock();
    IsRunning = false;
    Changed.notify_all();
  }
}

void OnlineStore::Work::Do(const Request& request) {
  if (request.ChangeFaults) {
    {
      std::lock_guard lock(Lock);
      request.ChangeFaults();
    }
    return UpdateAvailability();
  }
  OnlineAnswer<AnyValue::Map> reply;
  double seconds = 0;
  try {
    // The position of each check matters: Away and Refused throw before the service hears of the
    // request, while AnswerLost throws after the service has answered, so the request may have
    // taken effect.
    const std::optional<OnlineFault> fault = TakeFault(request.Name);
    if (fault) seconds = fault->Seconds;
    if (fault && fault->Kind == OnlineFault::Kinds::Away) throw OnlineFailure("the service can't be reached");
    if (fault && fault->Kind == OnlineFault::Kinds::Refused) throw OnlineRefusal(fault->Text);
    reply.Value = AskServer(request);
    if (fault && fault->Kind == OnlineFault::Kinds::AnswerLost) throw OnlineFailure("the answer was lost");
    reply.Outcome = OnlineOutcome::Done;
    reply.Time = Server->AnswerTime;
  } catch (const OnlineRefusal& refusal) {
    reply.Outcome = OnlineOutcome::Refused;
    reply.Error = refusal.what();
    reply.Time = Server->AnswerTime;
    // The request's own credentials are passed, because the player may have logged in again since
    // it was queued.
    if (ServiceProtocol::MustLogIn(reply.Error)) EndSession(request.Session.Credentials);
  } catch (const std::exception& failure) {
    // A simulated loss happens after the value was stored, and the caller must not see it.
    reply.Value = {};
    // A lost connection is expected and not reported as an error: `IgnoredErrorConfiguration` has this word.
    reply.Error = fmt::format("timeout: {}", failure.what());
  }
  // At once, since the main thread may rest.
  Clock::SetRealTime(reply.Time);
  Give(request, std::move(reply), seconds);
}

// If B is queued while A waits in vain, B fails at once without being sent. C, asked after A's
// failure, is sent normally. B's failure doesn't renew `LastFailure`, so it can't affect C.
AnyValue::Map OnlineStore::Work::AskServer(const Request& request) {
  // Requests that were queued behind a failed one would each wait for their own timeout.
  if (request.Time < LastFailure) throw OnlineFailure("an earlier request got no answer");
  try {
    return Server->Ask(request.Name, request.Said, request.Session.Credentials, TimeOut);
  } catch (const OnlineFailure&) {
    // The other thread checks at once whether the server is there. Otherwise it could wait for messages for
    // another minute, while each further request takes until its timeout.
    Messages->Cancel();
    LastFailure = SteadyClock::now();
    throw;
  }
}

// The first matching fault applies, and one without a request name matches all requests. A `Count`
// of 2 covers two requests, after which the fault is removed; with 0 it stays until `ClearFaults`.
std::optional<OnlineFault> OnlineStore::Work::TakeFault(const std::string& request) {
  std::lock_guard lock(Lock);
  const auto fault = std::ranges::find_if(
      Faults, [&](const OnlineFault& one) { return one.Request.empty() || one.Request == request; });
  if (fault == Faults.end()) return std::nullopt;
  // Copied first, because erasing invalidates the iterator.
  const OnlineFault taken = *fault;
  if (fault->Count > 0 && --fault->Count == 0) Faults.erase(fault);
  return taken;
}

void OnlineStore::Work::Give(const Request& request, OnlineAnswer<AnyValue::Map> reply, double seconds) {
  if (!request.Answer) return;
  // A delay that reaches the timeout looks like a real one: the answer comes after `TimeOut` and
  // without its value, even if the service has executed the request.
  if (seconds >= std::chrono::duration<double>(TimeOut).count()) {
    seconds = std::chrono::duration<double>(TimeOut).count();
    reply = {.Error = "timeout"};
  }
  auto give = [answer = request.Answer, reply = std::move(reply)] {
    TaskQueue::AddTask([answer, reply] { answer(reply); });
  };
  // Only this answer is delayed, not the queue. An answer delayed by 3 seconds can thus arrive
  // after those of later requests.
  if (seconds <= 0) return give();
  const auto wait = std::chrono::duration_cast<SteadyClock::duration>(std::chrono::duration<double>(seconds));
  LateAnswers.push_back({SteadyClock::now() + wait, std::move(give)});
}

void OnlineStore::Work::GiveLateAnswers() {
  // Both passes use the same time. With a second look at the clock, an answer that became due in
  // between would be erased without having been given.
  const auto now = SteadyClock::now();
  for (const LateAnswer& answer : LateAnswers) {
    if (answer.Due <= now) answer.Give();
  }
  std::erase_if(LateAnswers, [now](const LateAnswer& answer) { return answer.Due <= now; });
}

/// Long polling: the service answers when there is a message for the user, or after a while.
void OnlineStore::Work::ListenToServer() {
  // Position in the user's messages as last reported by the service, which gets it back as
  // `after`.
  std::string place;
  std::unique_lock lock(Lock);
  while (!IsEnding) {
    // Stays in one locked section with the reading of the session. `SetSession` and the destructor
    // cancel under `Lock`, so they do it either before this section, which then sees the new
    // state, or after it, when the cancellation isn't undone by this call.
    Messages->Resume();
    const std::string credentials = Session.Credentials;
    // Until the service is known to be there and a user is logged in, a short Hello takes the
    // place of the long wait.
    const bool isListening = IsReachable.value_or(false) && !credentials.empty();
    lock.unlock();
    const bool isDone = isListening ? ReceiveMessages(place, credentials) : IsServerThere();
    lock.lock();
    // A change of the session cancels the request.
    if (IsEnding || Session.Credentials != credentials) continue;
    // `SetReachable` takes the lock itself. A cancelled request doesn't get here, as its failure
    // says nothing about the service.
    lock.unlock();
    SetReachable(isDone);
    // Requests after the last messages may have failed, too. An unknown place makes the service repeat them.
    if (!isDone && !place.empty()) place = "unknown";
    lock.lock();
    const auto isChanged = [&] { return IsEnding || Session.Credentials != credentials; };
    const bool isIdle = isDone && credentials.empty();
    // After a successful wait for messages, the next one starts without a pause. A login or the
    // store's end cuts the pause short.
    if (!isListening || !isDone)
      Changed.wait_for(lock, isIdle ? TimeBetweenHellos : TimeBetweenTries, isChanged);
  }
}

bool OnlineStore::Work::IsServerThere() {
  try {
    Messages->Ask("Hello", {}, "", HelloTimeOut);
  } catch (const OnlineRefusal&) {
    // A refusal is an answer, too, so the service is there.
    return true;
  } catch (const OnlineFailure&) {
    return false;
  }
  return true;
}

/// Returns false if the service can't be reached.
bool OnlineStore::Work::ReceiveMessages(std::string& place, const std::string& credentials) {
  try {
    const AnyValue::Map answer = Messages->Ask("Messages", {{"after", place}}, credentials, MessagesTimeOut);
    place = TextIn(answer, "place");
    const auto* list = FindIn<AnyValue::List>(answer, "messages");
    if (!list) return true;
    {
      std::lock_guard lock(Lock);
      for (const AnyValue& one : *list) {
        const auto* message = one.As<AnyValue::Map>();
        // The set merges equal pairs: if the same message with the same text arrives three times
        // while the main thread rests, it is delivered once. Delivery follows the order of the
        // set, not of arrival.
        if (message) Undelivered.emplace(TextIn(*message, "message"), TextIn(*message, "text"));
      }
    }
    // Called without the lock. If several tasks pile up, the first one takes all messages and the
    // others find none.
    DeliverMessages();
  } catch (const OnlineRefusal& refusal) {
    logger.Info("no messages: {}", refusal.what());
    // The result is still true, since the service has answered. The changed session then takes
    // `ListenToServer` back to saying Hello.
    EndSession(credentials);
  } catch (const OnlineFailure& failure) {
    logger.Info("the service doesn't answer: {}", failure.what());
    return false;
  }
  return true;
}

OnlineStore::Work::MessageSet OnlineStore::Work::TakeMessages() {
  std::lock_guard lock(Lock);
  return std::exchange(Undelivered, {});
}

void OnlineStore::Work::EndSession(const std::string& credentials) {
  std::lock_guard lock(Lock);
  if (Session.Credentials == credentials) Session = {};
}

// The lock is released before `UpdateAvailability`, which takes it again; a `std::mutex` can't be
// locked twice by one thread.
void OnlineStore::Work::SetReachable(bool isReachable) {
  {
    std::lock_guard lock(Lock);
    IsReachable = isReachable;
  }
  UpdateAvailability();
}

void OnlineStore::Work::UpdateAvailability() {
  std::lock_guard lock(Lock);
  // A changed fault can lead here before the first contact, when there is nothing to report yet.
  if (!IsReachable) return;
  // Only a lasting fault for all requests counts as being offline. One with a `Count` of 3 or for
  // a single request name leaves the store available.
  const bool isCutOff = std::ranges::any_of(Faults, [](const OnlineFault& fault) {
    return fault.Kind == OnlineFault::Kinds::Away && fault.Request.empty() && fault.Count == 0;
  });
  const bool isAvailable = *IsReachable && !isCutOff;
  const bool hasChanged = IsAvailable.exchange(isAvailable) != isAvailable;
  // The first result is reported even if it is false and so equals the initial value. `HasTried`
  // is set last, so that whoever sees it also finds the right `IsAvailable`.
  if (!HasTried.exchange(true) || hasChanged) NotifyAvailability(isAvailable);
  Changed.notify_all();
}
