/*
 * Queues requests by network address, runs them in transactions on worker threads, and tells
 * waiting games about changes. A call passes through `Handle`, the queue and `Work`, and is
 * answered by `Finish` once its transaction has ended. Its messages then reach `Deliver`, directly
 * or, with a shared database, through `Watch`, and answer the calls that `Listen` keeps waiting.
 * `_lock` guards the queue and the end of the service, `_messagesLock` the messages and the
 * waiting calls. Answers are called without holding either.
 */
#include "service/Service.h"

#include <algorithm>
#include <set>

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "service/Secrets.h"
#include "service/ServiceProtocol.h"
#include "service/ThreadTime.h"
#include "service/requests/AccountRequests.h"

namespace {

using namespace std::chrono_literals;
using SteadyClock = std::chrono::steady_clock;

const Logger logger("Service");

constexpr int Done = 200, Refused = 400, TooMany = 429, Failed = 503;
/// Requests that arrive meanwhile join the transaction. Short, so that others arrive while it is written.
constexpr auto TransactionTime = 4ms;
/// Number of attempts for a transaction that collides with others.
constexpr int Tries = 20;
// A game whose wait has ended must listen again before the messages that follow are dropped;
// otherwise it is told to request everything.
constexpr auto LongestWait = 25s, MessageLifetime = 60s;
/// Limits the time for searching them, while all connections wait.
constexpr size_t MaxKeptMessages = 10'000;
// Also the delay with which messages from a shared database may arrive and old waits may end.
constexpr auto PollInterval = 100ms;

std::string ErrorBody(const std::string& error) {
  return WriteJson(AnyValue(AnyValue::Map{{"error", error}}));
}

}  // namespace

Service::Service(OnlineRequests requests, ServiceDatabase::Factory open, int connections, double limitFactor)
    : _requests(std::move(requests)),
      _open(std::move(open)),
      _limits(limitFactor),
      _epoch(MakeGuid()),
      _calls(limitFactor) {
  std::vector<std::shared_ptr<ServiceDatabase>> databases = {_open()};
  // Comes before the threads start, because it also sets `_key`, which they read without a lock.
  MakeTables(*databases[0]);
  // A database that isn't shared gets a single worker, which combines requests into transactions
  // instead.
  const bool isShared = databases[0]->IsShared();
  while (isShared && std::ssize(databases) < connections) databases.push_back(_open());
  for (const auto& data : databases) {
    _threads.emplace_back([this, data] { Work(*data); });
  }
  _threads.emplace_back([this, isShared] { Watch(isShared); });
}

Service::~Service() {
  {
    // Without the lock, a thread that has just checked the flag but doesn't wait yet would miss
    // the notification.
    std::lock_guard lock(_lock);
    _isEnding = true;
  }
  _added.notify_all();
  _ended.notify_all();
  // Workers check the flag only between transactions, so a running one is still completed and
  // answered.
  for (std::thread& thread : _threads) thread.join();
}

void Service::MakeTables(ServiceDatabase& data) {
  data.Begin();
  data.PrepareTables();
  data.RunScript("CREATE TABLE IF NOT EXISTS TableScripts (Name TEXT PRIMARY KEY, Count INTEGER NOT NULL)");
  for (const auto& [group, scripts] : _requests.Tables()) {
    const auto done = data.Run("SELECT Count FROM TableScripts WHERE Name = ?", group);
    // If 2 of 3 scripts have run, only the third runs now, and 3 is stored. The count is committed
    // together with the changes of the scripts.
    const size_t count = done.empty() ? 0 : static_cast<size_t>(done[0].Number("Count"));
    for (size_t i = count; i < scripts.size(); ++i) data.RunScript(scripts[i]);
    // The maximum keeps the count if the database has already seen more scripts than this program
    // has. A lower count would run them again later.
    data.Run("INSERT INTO TableScripts VALUES (?, ?) ON CONFLICT (Name) DO UPDATE SET Count = excluded.Count",
             group, std::max(count, scripts.size()));
  }
  _key = AccountRequests::GetKey(data);
  data.Commit();
}

void Service::Handle(Call call) {
  // Waiting for messages needs no database, so it occupies neither a worker nor a place in the
  // queue.
  if (call.Name == "Messages") return Listen(call);
  {
    std::lock_guard lock(_lock);
    // A copy, because the queue takes the address by reference while the call that contains it is
    // moved.
    const std::string address = call.Address;
    _calls.Add(address, std::move(call));
  }
  _added.notify_one();
}

bool Service::CountWork(const std::string& address, std::chrono::nanoseconds time) {
  // 15 seconds of work per minute, multiplied by the limit factor. A call with no time adds
  // nothing and only asks whether the limit is already exceeded.
  constexpr int mostMicroseconds = 15'000'000;
  const auto work = std::chrono::duration_cast<std::chrono::microseconds>(time).count();
  return address.empty() || _limits.Count("requests of " + address, mostMicroseconds, 1min, work);
}

uint64_t Service::MaxLengthOf(const std::string& request) const {
  // Read by the thread that serves all connections.
  constexpr uint64_t longestForMessages = 1000;
  return request == "Messages" ? longestForMessages : _requests.MaxLengthOf(request);
}

std::optional<Service::Reply> Service::CheckLimits(const Call& header, uint64_t bodyLength) {
  constexpr int64_t bytesPerMillisecond = 128 << 10;
  constexpr uint64_t longestBeforeLogIn = 1 << 20;
  const uint64_t maxLength = MaxLengthOf(header.Name);
  // A longer body is refused below, so it counts only up to the permitted length.
  const auto length = static_cast<int64_t>(std::min(bodyLength, maxLength));
  // Reading the request takes time, too.
  if (!CountWork(header.Address, (1 + length / bytesPerMillisecond) * 1ms) ||
      !_limits.Count("bytes of " + header.Address, OnlineRequests::MaxBytesADay, 24h, length)) {
    return Reply{TooMany, ErrorBody("too many requests")};
  }
  if (bodyLength > maxLength) return Reply{Refused, ErrorBody("the request is too long")};
  // `SessionOf` needs only the token, so this works before the body has been read. Shorter
  // requests get their session checked when they run.
  if (bodyLength > longestBeforeLogIn && SessionOf(header).Account.empty()) {
    return Reply{Refused, ErrorBody(ServiceProtocol::SessionEndedError)};
  }
  return std::nullopt;
}

void Service::Work(ServiceDatabase& data) {
  std::unique_lock lock(_lock);
  while (true) {
    std::optional<Call> call;
    // The condition itself takes the call, under the lock, so two workers never get the same one.
    // It is also tested before waiting, which finds requests that became ready through `Finish`,
    // without a notification.
    _added.wait(lock, [&] { return _isEnding || (call = _calls.Take()); });
    if (_isEnding) return;
    lock.unlock();
    data.IsShared() ? RunAlone(data, std::move(*call)) : RunTogether(data, std::move(*call));
    lock.lock();
  }
}

/// Answers the request, after which the next one of its address can run.
void Service::Finish(RunningCall& done) {
  // `Work` counts towards the limit of the address, `Time` towards its share of the queue.
  CountWork(done.Call.Address, done.Work);
  {
    std::lock_guard lock(_lock);
    _calls.Finish(done.Call.Address, done.Time);
  }
  // Comes after the lock is released, since the receiver may add its next request right away.
  done.Call.Done(done.Reply.Status, std::move(done.Reply.Body));
}

/// Uses one transaction, and thus one write to the disk, for all waiting requests. They are answered
/// afterwards. Addresses with long requests wait for the next transaction.
void Service::RunTogether(ServiceDatabase& data, Call first) {
  std::vector<RunningCall> calls;
  std::vector<ServiceMessage> messages;
  const auto end = SteadyClock::now() + TransactionTime;
  std::optional<Call> next = std::move(first);
  try {
    data.Begin();
    while (next) {
      // Replies are kept until the commit, because a failure there changes all of them.
      calls.push_back({std::move(*next)});
      RunningCall& current = calls.back();
      // The call has been moved. If `next` still held it, the error handling below would add it a
      // second time.
      next.reset();
      const auto start = SteadyClock::now();
      const auto startOfWork = ThreadTime();
      // Lets a refused request be undone alone, while the changes of the earlier ones stay in the
      // transaction.
      data.RunScript("SAVEPOINT Request");
      data.Messages.clear();
      current.Reply = Run(data, current.Call);
      const bool isDone = current.Reply.Status == Done;
      // ROLLBACK TO leaves the savepoint open, so it must be released in both cases.
      data.RunScript(isDone ? "RELEASE Request" : "ROLLBACK TO Request; RELEASE Request");
      // Messages of refused requests are dropped, since their changes are undone.
      if (isDone) std::ranges::move(data.Messages, std::back_inserter(messages));
      const auto now = SteadyClock::now();
      current.Time = now - start;
      current.Work = ThreadTime() - startOfWork;
      std::lock_guard lock(_lock);
      // The time limit only stops further requests from joining; a longer one still completes. An
      // address's requests count as running until `Finish`, so with a limit factor of 1 it has at
      // most one in each transaction.
      if (now < end) next = _calls.Take(TransactionTime);
    }
    data.Commit();
  } catch (const std::exception& failure) {
    logger.Error("{}", failure.what());
    data.Rollback();
    // Set if the transaction couldn't even begin. This call has left the queue and needs an
    // answer, too.
    if (next) calls.push_back({std::move(*next)});
    // Nothing was committed, so requests that had succeeded also have to report the failure.
    for (RunningCall& call : calls) call.Reply = {Failed, ErrorBody("the database can't be used")};
    messages.clear();
  }
  for (RunningCall& call : calls) Finish(call);
  Deliver(std::move(messages));
}

/// The transaction also stores the messages, because other servers may serve the player's other games.
void Service::RunAlone(ServiceDatabase& data, Call call) {
  const auto start = SteadyClock::now();
  const auto startOfWork = ThreadTime();
  // This reply remains if all attempts collide.
  RunningCall running{std::move(call), {Failed, ErrorBody("too many changes at once")}};
  for (int i = 0; i < Tries; ++i) {
    try {
      // A failed attempt may have left messages, which would otherwise be sent twice.
      data.Messages.clear();
      data.Begin();
      Reply made = Run(data, running.Call);
      if (made.Status == Done) {
        data.Commit();
      } else {
        data.Rollback();
      }
      // Stored only after the commit, which may itself collide and make the attempt void.
      running.Reply = std::move(made);
      break;
    } catch (const TransactionCollision&) {
      data.Rollback();
    } catch (const std::exception& failure) {
      logger.Error("{}", failure.what());
      data.Rollback();
      running.Reply = {Failed, ErrorBody("the database can't be used")};
      break;
    }
  }
  // Includes all attempts, so collisions also use up the address's share.
  running.Time = SteadyClock::now() - start;
  running.Work = ThreadTime() - startOfWork;
  Finish(running);
}

Service::Reply Service::Run(ServiceDatabase& data, const Call& call) {
  try {
    // Others of the caller's requests may have taken long while this one waited.
    if (!CountWork(call.Address, {})) return {TooMany, ErrorBody("too many requests")};
    // Must come before parsing, whose cost it limits.
    OnlineRequests::CheckValues(call.Body);
    const AnyValue said = ParseJson(call.Body);
    const auto* members = said.As<AnyValue::Map>();
    if (!members) return {Refused, ErrorBody("the request is no object")};
    // `MessagesFor` compares this with the waiting game, so that a game isn't told of its own
    // changes.
    data.Sender = call.Run;
    data.Address = call.Address;
    data.Limits = &_limits;
    return {Done, WriteJson(AnyValue(_requests.Run(data, call.Name, SessionOf(call), *members)))};
  } catch (const OnlineFailure&) {
    // This and a collision concern the whole transaction, so the caller must handle them. The last
    // handler below would turn them into an ordinary refusal.
    throw;
  } catch (const TransactionCollision&) {
    throw;
  } catch (const OnlineRefusal& refusal) {
    return {Refused, ErrorBody(refusal.what())};
  } catch (const JsonError& error) {
    return {Refused, ErrorBody(error.what())};
  } catch (const std::system_error& problem) {
    // For example a full disk, or another request of the player that uses the same file.
    logger.Error("{}: {}", call.Name, problem.what());
    return {Failed, ErrorBody("the files can't be used")};
  } catch (const std::exception& fault) {
    // The reason may contain data of others. Strangers who repeat such a request can't fill the log.
    if (_limits.Count("faulty requests of " + call.Address, 100, 1h))
      logger.Error("{} has a fault: {}", call.Name, fault.what());
    return {Refused, ErrorBody("the request has a fault")};
  }
}

ServiceSession Service::SessionOf(const Call& call) const {
  // Verifies only signature and age, without a query. `OnlineRequests::Run` has the session
  // checked with the database as well.
  return Secrets::ReadSession(_key, call.Session, TimeUtils::Source.load()());
}

// Messages

void Service::Listen(const Call& call) {
  try {
    const AnyValue said = ParseJson(call.Body);
    const auto* members = said.As<AnyValue::Map>();
    const std::string after = members ? TextIn(*members, "after") : "";
    const std::string user = SessionOf(call).Account;
    if (user.empty()) throw OnlineRefusal(ServiceProtocol::SessionEndedError);
    Waiter waiter{call.Run, SteadyClock::now() + LongestWait, call.Done};
    // Held from the search for messages until the game is among the waiting ones. Otherwise
    // `Deliver` could add a message in between, which the game would learn of only later.
    std::unique_lock lock(_messagesLock);
    if (after.empty()) {
      // The game has just started to listen, and learns the current place.
      const std::string place = WriteJson(AnyValue(AnyValue::Map{{"place", Place()}}));
      lock.unlock();
      return call.Done(Done, place);
    }
    const bool isKnown = after.starts_with(_epoch + "-");
    // With the epoch "ab", the place "ab-7" gives 7.
    const int64_t last = isKnown ? std::atoll(after.c_str() + _epoch.size() + 1) : 0;
    // If messages up to 5 were dropped, a game that knows 5 has missed nothing, but one that knows
    // 4 has.
    if (!isKnown || last < _lastDropped) {
      // The game was cut off for a while, or the server has restarted, so messages may be missing. They only
      // indicate that there is something to request.
      AnyValue::List all;
      for (const char* message :
           {ServiceProtocol::PlayerUpdatedMessage, ServiceProtocol::InboxUpdatedMessage})
        all.push_back(AnyValue::Map{{"message", message}});
      const std::string text =
          WriteJson(AnyValue(AnyValue::Map{{"place", Place()}, {"messages", std::move(all)}}));
      lock.unlock();
      return call.Done(Done, text);
    }
    if (const auto text = MessagesFor(user, waiter, last)) {
      lock.unlock();
      return call.Done(Done, *text);
    }
    // A player may have several waiting games, each with its own entry.
    _waiters.emplace(user, std::move(waiter));
  } catch (const std::exception& error) {
    call.Done(Refused, ErrorBody(error.what()));
  }
}

// The caller must hold `_messagesLock`. The epoch is new for each start of the service, so places
// from an earlier run are recognized as unknown.
std::string Service::Place() const {
  return fmt::format("{}-{}", _epoch, _number);
}

/// Returns nothing if there are none. after: number of the last message that the game knows.
std::optional<std::string> Service::MessagesFor(const std::string& player, const Waiter& waiter,
                                                int64_t after) const {
  AnyValue::List list;
  std::set<std::pair<std::string_view, std::string_view>> listed;
  // Numbers ascend in `_kept`: with 5, 6 and 7 kept, a game that knows 5 starts at 6.
  for (auto kept = std::ranges::upper_bound(_kept, after, {}, &Kept::Number); kept != _kept.end(); ++kept) {
    const ServiceMessage& one = kept->Message;
    if (one.Player != player || one.Sender == waiter.Run) continue;
    // Repeated messages with the same text are sent once. The views point into `_kept`, which must
    // not change during the loop.
    if (!listed.emplace(one.Message, one.Text).second) continue;
    list.push_back(AnyValue::Map{{"message", one.Message}, {"text", one.Text}});
  }
  if (list.empty()) return std::nullopt;
  // The place also covers the messages that were skipped, so the game doesn't search them again.
  return WriteJson(AnyValue(AnyValue::Map{{"place", Place()}, {"messages", std::move(list)}}));
}

void Service::Deliver(std::vector<ServiceMessage> messages) {
  if (messages.empty()) return;
  std::vector<std::pair<Answer, std::string>> answers;
  {
    std::lock_guard lock(_messagesLock);
    // Waiting games know all earlier messages.
    const int64_t last = _number;
    // Each player is looked up once, even with several new messages. If `last` is 7, two of them
    // get the numbers 8 and 9, and a waiting game receives both in one answer.
    std::set<std::string> players;
    for (ServiceMessage& message : messages) {
      players.insert(message.Player);
      _kept.push_back({++_number, SteadyClock::now(), std::move(message)});
    }
    for (const std::string& player : players) {
      auto [waiter, end] = _waiters.equal_range(player);
      while (waiter != end) {
        const auto text = MessagesFor(player, waiter->second, last);
        if (text) answers.emplace_back(std::move(waiter->second.Done), *text);
        // Each call is answered once, so its entry goes. Games that sent all of the new messages
        // themselves keep waiting.
        waiter = text ? _waiters.erase(waiter) : std::next(waiter);
      }
    }
  }
  // The lock is free by now, because a game may listen again as soon as it has its answer.
  for (const auto& [answer, text] : answers) answer(Done, text);
}

/// Ends waits that took too long, and reads the messages that other servers have stored.
void Service::Watch(bool isShared) {
  std::unique_ptr<ServiceDatabase> data;
  std::string lastProblem;
  std::unique_lock lock(_lock);
  while (!_ended.wait_for(lock, PollInterval, [this] { return _isEnding; })) {
    // Requests can be added and taken while this thread reads the database.
    lock.unlock();
    try {
      // Opened within the loop, so that a failure is tried again in the next round.
      if (isShared && !data) data = _open();
      if (data) Deliver(data->ReadMessages());
      lastProblem.clear();
    } catch (const std::exception& failure) {
      // The database may be away for hours.
      if (failure.what() != lastProblem) logger.Error("{}", failure.what());
      lastProblem = failure.what();
      // The connection remembers which messages it has read.
      if (data) data->Rollback();
    }
    // Outside the error handling, so waits also end while the database can't be read.
    EndOldWaits();
    lock.lock();
  }
}

void Service::EndOldWaits() {
  std::vector<Answer> answers;
  std::string place;
  {
    std::lock_guard lock(_messagesLock);
    const auto now = SteadyClock::now();
    while (_kept.size() > MaxKeptMessages || (!_kept.empty() && _kept.front().Time < now - MessageLifetime)) {
      // `Listen` compares places with this number to notice that a game has missed messages.
      _lastDropped = _kept.front().Number;
      _kept.pop_front();
    }
    std::erase_if(_waiters, [&](auto& waiter) {
      const bool isOver = waiter.second.End < now;
      if (isOver) answers.push_back(std::move(waiter.second.Done));
      return isOver;
    });
    // A call that still waits has had no messages for its game up to here, so the game can
    // continue from this place.
    place = WriteJson(AnyValue(AnyValue::Map{{"place", Place()}}));
  }
  for (const Answer& answer : answers) answer(Done, place);
}
