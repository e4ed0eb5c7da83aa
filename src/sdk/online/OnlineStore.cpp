#include "sdk/online/OnlineStore.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>

#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/network/AddressText.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "sdk/online/SharedFolder.h"
#include "service/ServiceProtocol.h"
#include "service/requests/AllRequests.h"

namespace {

using namespace std::chrono_literals;
using SteadyClock = std::chrono::steady_clock;

const Logger logger("OnlineStore");

constexpr auto PollInterval = 250ms;
constexpr auto TimeBetweenTries = 1s;
/// Longer than the service waits for a message.
constexpr auto MessagesTimeOut = 60s;
constexpr auto HelloTimeOut = 5s;

/// Games that share a folder also share the documents in it, which newer versions may have changed.
void CheckDataVersion(OnlineDatabase& data) {
  const int64_t version = data.Run("PRAGMA user_version")[0].Number("user_version");
  if (version > ServiceProtocol::DataVersion) throw OnlineRefusal(ServiceProtocol::UpdateRequiredError);
  if (version < ServiceProtocol::DataVersion) {
    data.Run(fmt::format("PRAGMA user_version = {}", ServiceProtocol::DataVersion));
  }
}

}  // namespace

/// State of the store's threads.
struct OnlineStore::Work {
  struct Request {
    /// Empty for requests without simulated faults.
    std::string Name;
    /// Runs on the store's thread. Throws OnlineRefusal or OnlineFailure.
    std::function<void()> Run;
    OnlineStore::Answer Answer;
  };
  struct LateAnswer {
    SteadyClock::time_point Due;
    std::function<void()> Give;
  };

  Work(const std::string& folder, const ServiceLink::Factory& connect)
      : Folder(folder, Id), FolderRequests(AllRequests(folder)) {
    if (!connect) return;
    Server = connect(Id);
    Messages = connect(Id);
  }

  // Shared by all threads.
  mutable std::mutex Lock;
  mutable std::condition_variable Changed;
  std::deque<Request> Requests;
  OnlineSession Session;
  bool IsRunning = false;
  /// Unknown until the first attempt has finished.
  std::optional<bool> IsReachable;
  std::vector<OnlineFault> Faults;
  std::atomic<bool> IsEnding = false;
  std::atomic<bool> IsAvailable = false;
  std::atomic<bool> HasTried = false;
  std::function<void(bool)> NotifyAvailability;
  std::function<void(std::string message, std::string text)> DeliverMessage;

  const std::string Id = MakeGuid();
  /// Null without a service. `Messages` belongs to the listening thread.
  std::unique_ptr<ServiceLink> Server, Messages;

  // Only used by the store's thread.
  SharedFolder Folder;
  const OnlineRequests FolderRequests;
  std::vector<LateAnswer> LateAnswers;

  void Send(Request request);
  void Run();
  void Do(const Request& request);
  AnyValue::Map Ask(const std::string& name, const AnyValue::Map& said, const OnlineSession& session);
  std::optional<OnlineFault> TakeFault(const std::string& request);
  void Give(const Request& request, Reply reply, double seconds);
  void GiveLateAnswers();
  void PollFolder();
  void ListenToServer();
  bool IsServerThere();
  bool ReceiveMessages(std::string& place, const std::string& credentials);
  void SetReachable(bool isReachable);
  void UpdateAvailability();
};

OnlineStore::OnlineStore(std::string folder, const ServiceLink::Factory& connect)
    : _folder(std::move(folder)),
      _work(std::make_unique<Work>(_folder, connect)),
      _messages(std::make_shared<Signal<std::string, std::string>>()) {
  const auto isWanted = std::weak_ptr(_messages);
  _work->NotifyAvailability = [this, isWanted](bool isAvailable) {
    TaskQueue::AddTask([this, isWanted, isAvailable] {
      if (!isWanted.expired()) AvailabilityChanged(isAvailable);
    });
  };
  _work->DeliverMessage = [isWanted](std::string message, std::string text) {
    TaskQueue::AddTask([=] {
      if (const auto messages = isWanted.lock()) (*messages)(message, text);
    });
  };
  _thread = std::thread([work = _work.get()] { work->Run(); });
  if (_work->Messages) _listener = std::thread([work = _work.get()] { work->ListenToServer(); });
}

OnlineStore::~OnlineStore() {
  {
    std::lock_guard lock(_work->Lock);
    _work->IsEnding = true;
    // A lost response is handled at the next start.
    for (ServiceLink* link : {_work->Server.get(), _work->Messages.get()}) {
      if (link) link->Cancel();
    }
  }
  _work->Folder.IsEnding = true;
  _work->Changed.notify_all();
  _thread.join();
  if (_listener.joinable()) _listener.join();
}

std::string OnlineStore::FilesAddress() const {
  return _work->Server ? _work->Server->FilesAddress() : FileAddress(_folder);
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
    if (_work->Messages && hasChanged) _work->Messages->Cancel();
  }
  _work->Changed.notify_all();
}

Subscription OnlineStore::Listen(const std::string& message, std::function<void(std::string)> handler) {
  return _messages->Listen(
      [message, handler = std::move(handler)](const std::string& name, const std::string& text) {
        if (name == message) handler(text);
      });
}

void OnlineStore::Ask(const std::string& name, AnyValue::Map said, std::shared_ptr<AnyValue::Map> value,
                      Answer answer) {
  _work->Send({name,
               [work = _work.get(), name, said = std::move(said), session = GetSession(),
                value = std::move(value)] { *value = work->Ask(name, said, session); },
               std::move(answer)});
}

void OnlineStore::Run(const std::string& name, std::shared_ptr<const OnlineRequests::TableScripts> tables,
                      std::function<void(OnlineDatabase&)> run, Answer answer) {
  _work->Send({name,
               [work = _work.get(), tables = std::move(tables), run = std::move(run)] {
                 work->Folder.Run(*tables, run);
               },
               std::move(answer)});
}

// Faults are changed in sequence with the requests.
void OnlineStore::AddFault(const OnlineFault& fault) {
  _work->Send({"",
               [work = _work.get(), fault] {
                 std::lock_guard lock(work->Lock);
                 work->Faults.push_back(fault);
               },
               nullptr});
}

void OnlineStore::ClearFaults() {
  _work->Send({"",
               [work = _work.get()] {
                 std::lock_guard lock(work->Lock);
                 work->Faults.clear();
               },
               nullptr});
}

void OnlineStore::WaitUntilIdle(std::chrono::milliseconds longest) const {
  std::unique_lock lock(_work->Lock);
  _work->Changed.wait_for(lock, longest, [this] { return _work->Requests.empty() && !_work->IsRunning; });
}

void OnlineStore::Work::Send(Request request) {
  {
    std::lock_guard lock(Lock);
    Requests.push_back(std::move(request));
  }
  Changed.notify_all();
}

void OnlineStore::Work::Run() {
  PollFolder();
  std::unique_lock lock(Lock);
  while (!IsEnding) {
    if (Requests.empty()) {
      auto next = SteadyClock::now() + PollInterval;
      for (const LateAnswer& answer : LateAnswers) next = std::min(next, answer.Due);
      Changed.wait_until(lock, next, [this] { return IsEnding || !Requests.empty(); });
    }
    if (IsEnding) break;
    std::optional<Request> request;
    if (!Requests.empty()) {
      request = std::move(Requests.front());
      Requests.pop_front();
      IsRunning = true;
    }
    lock.unlock();
    if (request) Do(*request);
    // Destroyed outside the lock.
    request.reset();
    GiveLateAnswers();
    PollFolder();
    UpdateAvailability();
    lock.lock();
    IsRunning = false;
    Changed.notify_all();
  }
}

void OnlineStore::Work::Do(const Request& request) {
  Reply reply;
  double seconds = 0;
  try {
    const std::optional<OnlineFault> fault = TakeFault(request.Name);
    if (fault) seconds = fault->Seconds;
    if (fault && fault->Kind == OnlineFault::Kinds::Away) throw OnlineFailure("the service can't be reached");
    if (fault && fault->Kind == OnlineFault::Kinds::Refused) throw OnlineRefusal(fault->Text);
    request.Run();
    if (fault && fault->Kind == OnlineFault::Kinds::AnswerLost) throw OnlineFailure("timeout");
    reply.Outcome = OnlineOutcome::Done;
  } catch (const OnlineRefusal& refusal) {
    reply.Outcome = OnlineOutcome::Refused;
    reply.Error = refusal.what();
  } catch (const OnlineFailure& failure) {
    reply.Error = failure.what();
  } catch (const std::exception& error) {
    logger.Error("{} has a fault: {}", request.Name, error.what());
    reply.Outcome = OnlineOutcome::Refused;
    reply.Error = error.what();
  }
  if (reply.Outcome != OnlineOutcome::NoAnswer) {
    reply.Time = Server ? Server->AnswerTime : TimeUtils::Source.load()();
  }
  Give(request, std::move(reply), seconds);
}

AnyValue::Map OnlineStore::Work::Ask(const std::string& name, const AnyValue::Map& said,
                                     const OnlineSession& session) {
  if (Server) return Server->Ask(name, said, session.Credentials, TimeOut);
  AnyValue::Map answer;
  Folder.Run(FolderRequests.Tables(), [&](OnlineDatabase& data) {
    CheckDataVersion(data);
    answer = FolderRequests.Run(data, name, session.User, said);
  });
  return answer;
}

std::optional<OnlineFault> OnlineStore::Work::TakeFault(const std::string& request) {
  if (request.empty()) return std::nullopt;
  std::lock_guard lock(Lock);
  const auto fault = std::ranges::find_if(
      Faults, [&](const OnlineFault& one) { return one.Request.empty() || one.Request == request; });
  if (fault == Faults.end()) return std::nullopt;
  const OnlineFault taken = *fault;
  if (fault->Count > 0 && --fault->Count == 0) Faults.erase(fault);
  return taken;
}

void OnlineStore::Work::Give(const Request& request, Reply reply, double seconds) {
  if (!request.Answer) return;
  if (seconds >= std::chrono::duration<double>(TimeOut).count()) {
    seconds = std::chrono::duration<double>(TimeOut).count();
    reply = {OnlineOutcome::NoAnswer, "timeout"};
  }
  auto give = [answer = request.Answer, reply = std::move(reply)] {
    TaskQueue::AddTask([answer, reply] { answer(reply); });
  };
  if (seconds <= 0) return give();
  const auto wait = std::chrono::duration_cast<SteadyClock::duration>(std::chrono::duration<double>(seconds));
  LateAnswers.push_back({SteadyClock::now() + wait, std::move(give)});
}

void OnlineStore::Work::GiveLateAnswers() {
  const auto now = SteadyClock::now();
  for (const LateAnswer& answer : LateAnswers) {
    if (answer.Due <= now) answer.Give();
  }
  std::erase_if(LateAnswers, [now](const LateAnswer& answer) { return answer.Due <= now; });
}

/// Without a service, the folder has the messages.
void OnlineStore::Work::PollFolder() {
  if (Server) return;
  std::string user;
  {
    std::lock_guard lock(Lock);
    user = Session.User;
  }
  for (const auto& [message, text] : Folder.ReadMessages(user)) DeliverMessage(message, text);
  SetReachable(Folder.Open());
}

/// Long polling: the service answers when there is a message for the user, or after a while.
void OnlineStore::Work::ListenToServer() {
  std::string place;
  std::unique_lock lock(Lock);
  while (!IsEnding) {
    Messages->Resume();
    const std::string credentials = Session.Credentials;
    const bool isListening = IsReachable.value_or(false) && !credentials.empty();
    lock.unlock();
    const bool isDone = isListening ? ReceiveMessages(place, credentials) : IsServerThere();
    lock.lock();
    // A change of the session cancels the request.
    if (IsEnding || Session.Credentials != credentials) continue;
    lock.unlock();
    SetReachable(isDone);
    lock.lock();
    const auto isChanged = [&] { return IsEnding || Session.Credentials != credentials; };
    if (!isListening || !isDone) Changed.wait_for(lock, TimeBetweenTries, isChanged);
  }
}

bool OnlineStore::Work::IsServerThere() {
  try {
    Messages->Ask("Hello", {}, "", HelloTimeOut);
  } catch (const OnlineRefusal&) {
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
    for (const AnyValue& one : *list) {
      const auto* message = one.As<AnyValue::Map>();
      if (message) DeliverMessage(TextIn(*message, "message"), TextIn(*message, "text"));
    }
  } catch (const OnlineRefusal& refusal) {
    logger.Info("no messages: {}", refusal.what());
    std::lock_guard lock(Lock);
    // The game logs in again when it finds out.
    if (Session.Credentials == credentials) Session = {};
  } catch (const OnlineFailure& failure) {
    logger.Info("the service doesn't answer: {}", failure.what());
    return false;
  }
  return true;
}

void OnlineStore::Work::SetReachable(bool isReachable) {
  {
    std::lock_guard lock(Lock);
    IsReachable = isReachable;
  }
  UpdateAvailability();
}

void OnlineStore::Work::UpdateAvailability() {
  std::lock_guard lock(Lock);
  if (!IsReachable) return;
  const bool isCutOff = std::ranges::any_of(Faults, [](const OnlineFault& fault) {
    return fault.Kind == OnlineFault::Kinds::Away && fault.Request.empty() && fault.Count == 0;
  });
  const bool isAvailable = *IsReachable && !isCutOff;
  const bool hasChanged = IsAvailable.exchange(isAvailable) != isAvailable;
  if (!HasTried.exchange(true) || hasChanged) NotifyAvailability(isAvailable);
}
