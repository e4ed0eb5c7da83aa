#include "sdk/online/OnlineStore.h"

#include <sqlite3.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <mutex>
#include <set>

#include "framework/core/Log.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "sdk/online/OnlineFiles.h"

namespace {

using namespace std::chrono_literals;
using SteadyClock = std::chrono::steady_clock;

const Logger logger("OnlineStore");

constexpr const char* FileName = "online.sqlite";
constexpr const char* SharedMemoryMode = "wal";
constexpr auto PollInterval = 250ms;
constexpr auto TimeBetweenOpenings = 1s;
/// Time for which the database must look damaged before it is replaced. A file that is still being copied to
/// the folder also looks damaged.
constexpr auto DamageConfirmationTime = 3s;
constexpr auto TimeBetweenRepairs = 30s;
/// Number of messages that are kept, and maximum number read at once. Messages have no maximum age, since the
/// clocks of machines differ.
constexpr int MessagesKept = 1000;

constexpr const char* OwnTables = R"(
  CREATE TABLE IF NOT EXISTS Clients (Name TEXT PRIMARY KEY, Steps INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS Messages (
    Id INTEGER PRIMARY KEY AUTOINCREMENT, Player TEXT, Message TEXT, Text TEXT, Sender TEXT, Time INTEGER);
  CREATE TABLE IF NOT EXISTS Faults (
    Id INTEGER PRIMARY KEY AUTOINCREMENT, Kind INTEGER, Request TEXT, Text TEXT, Seconds REAL, Count INTEGER);
)";

/// Returns whether the script `step` was executed, by checking that its tables exist. For scripts that create
/// no table, returns `isRecorded`. The record alone isn't sufficient: if it were damaged, every request of
/// the client would fail. `CREATE TABLE IF NOT EXISTS` always counts as not executed; repeating it is
/// harmless.
bool IsDone(OnlineDatabase& data, const std::string& step, bool isRecorded) {
  constexpr std::string_view start = "CREATE TABLE ";
  bool isDone = isRecorded, isFirst = true;
  for (size_t at = step.find(start); at != step.npos; at = step.find(start, at)) {
    at += start.size();
    const std::string table = step.substr(at, step.find_first_of(" (", at) - at);
    const bool isThere =
        !data.Run("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?", table).empty();
    isDone = isThere && (isFirst || isDone);
    isFirst = false;
  }
  return isDone;
}

/// Rolled back unless it is committed.
class Transaction {
 public:
  explicit Transaction(OnlineDatabase& data) : _data(data) {
    // Takes the write lock immediately. Otherwise a transaction that reads first may have to restart.
    _data.Run("BEGIN IMMEDIATE");
  }
  ~Transaction() {
    if (_isCommitted) return;
    try {
      _data.Run("ROLLBACK");
    } catch (const std::exception&) {
      // SQLite may have already rolled back after an error.
    }
  }
  void Commit() {
    _data.Run("COMMIT");
    _isCommitted = true;
  }

 private:
  OnlineDatabase& _data;
  bool _isCommitted = false;
};

bool IsIntact(OnlineDatabase& data) {
  try {
    return data.Run("PRAGMA integrity_check(1)")[0].Text("integrity_check") == "ok";
  } catch (const OnlineDamage&) {
    return false;
  }
}

}  // namespace

/// State of the store's thread.
struct OnlineStore::Work {
  explicit Work(std::string folder) : Folder(std::move(folder)) {}

  struct LateAnswer {
    SteadyClock::time_point Due;
    std::function<void()> Give;
  };

  // Shared with the main thread.
  mutable std::mutex Lock;
  mutable std::condition_variable Changed;
  std::deque<Request> Requests;
  std::string Player;
  bool IsRunning = false;
  std::atomic<bool> IsEnding = false;
  std::atomic<bool> IsAvailable = false;
  std::atomic<bool> HasTried = false;

  // Only used by the store's thread.
  const std::filesystem::path Folder;
  const std::string Id = MakeGuid();
  OnlineFiles Files{Folder};
  ConnectionPtr Connection;
  std::optional<OnlineDatabase> Data;
  /// Prevents a new database from being created while the folder's drive is unmounted.
  bool HasBeenOpen = false;
  SteadyClock::time_point NextOpening;
  std::string LastProblem;
  /// Modification time and size of the file while the database is damaged.
  std::optional<std::pair<std::filesystem::file_time_type, uintmax_t>> Damaged;
  SteadyClock::time_point DamagedSince;
  std::vector<LateAnswer> LateAnswers;
  int64_t LastMessage = 0;
  int64_t LastVersion = -1;
  std::function<void(bool)> NotifyAvailability;
  std::function<void(std::string message, std::string text)> DeliverMessage;

  void Run();
  bool Open();
  bool IsDatabaseInPlace() const;
  void DisableSharedMemory();
  void QuarantineDatabase();
  void Close(const std::exception& error);
  void Release();
  std::string JournalMode();
  void Do(const Request& request);
  std::optional<OnlineFault> Prepare(const Request& request);
  void MakeTables(const std::string& step);
  void Answer(const Request& request, Reply reply, double seconds);
  void GiveLateAnswers();
  void PollMessages();
  void SetAvailable(bool isAvailable);
};

OnlineStore::OnlineStore(std::string folder)
    : _folder(std::move(folder)),
      _work(std::make_unique<Work>(_folder)),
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
}

OnlineStore::~OnlineStore() {
  {
    std::lock_guard lock(_work->Lock);
    _work->IsEnding = true;
  }
  _work->Changed.notify_all();
  _thread.join();
}

bool OnlineStore::IsAvailable() const {
  return _work->IsAvailable;
}

bool OnlineStore::HasTried() const {
  return _work->HasTried;
}

void OnlineStore::SetPlayer(const std::string& player) {
  std::lock_guard lock(_work->Lock);
  _work->Player = player;
}

Subscription OnlineStore::Listen(const std::string& message, std::function<void(std::string)> handler) {
  return _messages->Listen(
      [message, handler = std::move(handler)](const std::string& name, const std::string& text) {
        if (name == message) handler(text);
      });
}

void OnlineStore::Send(Request request) {
  {
    std::lock_guard lock(_work->Lock);
    _work->Requests.push_back(std::move(request));
  }
  _work->Changed.notify_all();
}

// Sent without a client, since earlier faults would otherwise affect this request.
void OnlineStore::AddFault(const OnlineFault& fault) {
  Send({"", "", nullptr,
        [fault](OnlineDatabase& data) {
          data.Run("INSERT INTO Faults (Kind, Request, Text, Seconds, Count) VALUES (?, ?, ?, ?, ?)",
                   static_cast<int>(fault.Kind), fault.Request, fault.Text, fault.Seconds, fault.Count);
        },
        nullptr});
}

void OnlineStore::ClearFaults() {
  Send({"", "", nullptr, [](OnlineDatabase& data) { data.Run("DELETE FROM Faults"); }, nullptr});
}

void OnlineStore::WaitUntilIdle(std::chrono::milliseconds longest) const {
  std::unique_lock lock(_work->Lock);
  _work->Changed.wait_for(lock, longest, [this] { return _work->Requests.empty() && !_work->IsRunning; });
}

void OnlineStore::Work::Run() {
  PollMessages();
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
    PollMessages();
    lock.lock();
    IsRunning = false;
    Changed.notify_all();
  }
}

bool OnlineStore::Work::Open() {
  if (Data && !IsDatabaseInPlace()) Release();
  if (Data) return true;
  if (SteadyClock::now() < NextOpening) return false;
  try {
    if (!HasBeenOpen) std::filesystem::create_directories(Folder);
    Connection = Files.Open(FileName, !HasBeenOpen);
    Data.emplace(*Connection, Id);
    if (Damaged) QuarantineDatabase();
    DisableSharedMemory();
    Data->RunScript("PRAGMA synchronous = FULL;");
    Transaction transaction(*Data);
    Data->RunScript(OwnTables);
    Data->Run("DELETE FROM Messages WHERE Id <= (SELECT max(Id) FROM Messages) - ?", MessagesKept);
    if (LastMessage == 0) {
      const auto last = Data->Run("SELECT seq FROM sqlite_sequence WHERE name = 'Messages'");
      if (!last.empty()) LastMessage = last[0].Number("seq");
    }
    transaction.Commit();
  } catch (const std::exception& error) {
    Close(error);
    return false;
  }
  HasBeenOpen = true;
  LastProblem.clear();
  LastVersion = -1;
  return true;
}

/// Returns false if the drive was unmounted or mounted again, or if the file was replaced by a backup.
bool OnlineStore::Work::IsDatabaseInPlace() const {
  int hasMoved = 0;
  sqlite3_file_control(Connection.get(), nullptr, SQLITE_FCNTL_HAS_MOVED, &hasMoved);
  return hasMoved == 0;
}

/// Earlier versions of the game used a write-ahead log with shared memory, which doesn't work between
/// machines. The journal mode can only be changed when no other game has the database open; until then, the
/// old mode stays.
void OnlineStore::Work::DisableSharedMemory() {
  const auto latest = SteadyClock::now() + OnlineDatabase::LockTimeout;
  while (true) {
    // An exclusive connection can read the log without shared memory.
    Data->RunScript("PRAGMA locking_mode = EXCLUSIVE");
    try {
      // Truncated instead of deleted, because other machines may notice a deletion late.
      Data->RunScript("PRAGMA journal_mode = TRUNCATE");
    } catch (const OnlineFailure&) {
      if ((sqlite3_errcode(Connection.get()) & 0xff) != SQLITE_BUSY || SteadyClock::now() > latest) throw;
    }
    Data->RunScript("PRAGMA locking_mode = NORMAL");
    if (const std::string mode = JournalMode(); mode == "truncate" || mode == SharedMemoryMode) return;
    std::this_thread::sleep_for(5ms);
  }
}

/// Copies the damaged database and starts an empty one. Devices then upload their players again.
void OnlineStore::Work::QuarantineDatabase() {
  const std::filesystem::path file = Folder / FileName;
  const auto now = SteadyClock::now();
  const std::pair look(std::filesystem::last_write_time(file), std::filesystem::file_size(file));
  if (look != *Damaged) {
    Damaged = look;
    DamagedSince = now;
  }
  if (now < DamagedSince + DamageConfirmationTime) throw OnlineDamage(LastProblem);

  // Only one game repairs; the others then find an intact database.
  const ConnectionPtr connection = Files.Open("repair.sqlite");
  OnlineDatabase repair(*connection, Id);
  Transaction turn(repair);
  Data->RunScript("PRAGMA locking_mode = EXCLUSIVE");
  Data->_isCancelled = [this] { return IsEnding.load(); };
  if (!IsIntact(*Data)) {
    const std::string copy = fmt::format("damaged-{}.sqlite", TimeUtils::Source.load()());
    // Delays the next attempt. On a full disk each attempt fails, and takes long if the database is large.
    DamagedSince = now + TimeBetweenRepairs;
    Files.Copy(*Connection, copy);
    try {
      sqlite3_db_config(Connection.get(), SQLITE_DBCONFIG_RESET_DATABASE, 1, nullptr);
      Data->Run("PRAGMA journal_mode = TRUNCATE");
      Data->Run("VACUUM");
    } catch (const std::exception&) {
      std::error_code error;
      std::filesystem::remove(Folder / copy, error);
      throw;
    }
    sqlite3_db_config(Connection.get(), SQLITE_DBCONFIG_RESET_DATABASE, 0, nullptr);
    // Other games that have the database open notice the change by this number. It must differ from the old
    // one, which was low.
    Data->RunScript(fmt::format("PRAGMA schema_version = {}", TimeUtils::Source.load()() & 0x3fffffff));
    logger.Error("the online folder's database was damaged and is replaced by an empty one; a copy is in {}",
                 copy);
  }
  Data->_isCancelled = nullptr;
  Damaged.reset();
}

void OnlineStore::Work::Close(const std::exception& error) {
  const std::string problem = error.what();
  if (problem != LastProblem) logger.Warn("the online folder can't be used: {}", problem);
  LastProblem = problem;
  if (dynamic_cast<const OnlineDamage*>(&error) && !Damaged) Damaged.emplace();
  Release();
  NextOpening = SteadyClock::now() + TimeBetweenOpenings;
  SetAvailable(false);
}

void OnlineStore::Work::Release() {
  Data.reset();
  Connection.reset();
}

std::string OnlineStore::Work::JournalMode() {
  return Data->Run("PRAGMA journal_mode")[0].Text("journal_mode");
}

void OnlineStore::Work::Do(const Request& request) {
  if (!Open()) return Answer(request, {OnlineOutcome::NoAnswer, "the service can't be reached"}, 0);
  Reply reply{OnlineOutcome::Done, "", TimeUtils::Source.load()()};
  double seconds = 0;
  try {
    std::optional<OnlineFault> fault;
    if (!request.Client.empty()) fault = Prepare(request);
    if (fault) {
      seconds = fault->Seconds;
      if (fault->Kind == OnlineFault::Kinds::Away) {
        return Answer(request, {OnlineOutcome::NoAnswer, "the service can't be reached"}, seconds);
      }
      if (fault->Kind == OnlineFault::Kinds::Refused) throw OnlineRefusal(fault->Text);
    }
    Transaction transaction(*Data);
    request.Run(*Data);
    transaction.Commit();
    if (fault && fault->Kind == OnlineFault::Kinds::AnswerLost) reply = {OnlineOutcome::NoAnswer, "timeout"};
  } catch (const OnlineRefusal& refusal) {
    reply.Outcome = OnlineOutcome::Refused;
    reply.Error = refusal.what();
  } catch (const OnlineFailure& failure) {
    // The folder may have been moved or its disk may be full. Opening it again shows the reason.
    Close(failure);
    reply = {OnlineOutcome::NoAnswer, failure.what()};
  } catch (const std::exception& error) {
    logger.Error("{} has a fault: {}", request.Name, error.what());
    reply.Outcome = OnlineOutcome::Refused;
    reply.Error = error.what();
  }
  Answer(request, std::move(reply), seconds);
}

/// Runs one of the scripts that create a client's tables. If the client's row in Clients is damaged, the
/// script may have run before, so existing tables and columns aren't errors.
void OnlineStore::Work::MakeTables(const std::string& step) {
  try {
    Data->RunScript(step);
  } catch (const OnlineFailure&) {
    throw;
  } catch (const std::runtime_error& error) {
    const std::string_view text = error.what();
    if (text.find("already exists") == text.npos && text.find("duplicate column") == text.npos) throw;
  }
}

/// Creates the client's missing tables, and returns the simulated fault for this request, if any.
std::optional<OnlineFault> OnlineStore::Work::Prepare(const Request& request) {
  Transaction transaction(*Data);
  Data->RunScript(OwnTables);
  const auto client = Data->Run("SELECT Steps FROM Clients WHERE Name = ?", request.Client);
  const int64_t known = client.empty() ? 0 : client[0].Number("Steps");
  const auto steps = std::ssize(*request.Tables);
  for (int64_t i = 0; i < steps; ++i) {
    const std::string& step = (*request.Tables)[static_cast<size_t>(i)];
    if (!IsDone(*Data, step, i < known)) MakeTables(step);
  }
  if (steps > known) Data->Run("INSERT OR REPLACE INTO Clients VALUES (?, ?)", request.Client, steps);

  std::optional<OnlineFault> fault;
  for (const OnlineRow& row :
       Data->Run("SELECT * FROM Faults WHERE Request IN ('', ?) ORDER BY Id LIMIT 1", request.Name)) {
    const auto count = static_cast<int>(row.Number("Count"));
    if (count == 1) {
      Data->Run("DELETE FROM Faults WHERE Id = ?", row.Number("Id"));
    } else if (count > 1) {
      Data->Run("UPDATE Faults SET Count = Count - 1 WHERE Id = ?", row.Number("Id"));
    }
    fault = OnlineFault{static_cast<OnlineFault::Kinds>(row.Number("Kind")), row.Text("Request"),
                        row.Text("Text"), row.Fraction("Seconds"), count};
  }
  transaction.Commit();
  return fault;
}

void OnlineStore::Work::Answer(const Request& request, Reply reply, double seconds) {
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

void OnlineStore::Work::PollMessages() {
  if (!Open()) return;
  try {
    // Changes when another game has written to the database.
    const int64_t version = Data->Run("PRAGMA data_version")[0].Number("data_version");
    if (version != LastVersion) {
      std::string player;
      {
        std::lock_guard lock(Lock);
        player = Player;
      }
      // The last message has a lower number if the database was recreated or replaced by an older one.
      const auto last = Data->Run("SELECT seq FROM sqlite_sequence WHERE name = 'Messages'");
      LastMessage = std::min(LastMessage, last.empty() ? 0 : last[0].Number("seq"));
      const auto messages =
          Data->Run("SELECT * FROM Messages WHERE Id > ? ORDER BY Id LIMIT ?", LastMessage, MessagesKept);
      // Identical messages are combined: see `OnlineStore::Listen`.
      std::set<std::pair<std::string, std::string>> given;
      for (const OnlineRow& row : messages) {
        LastMessage = row.Number("Id");
        if (player.empty() || row.Text("Player") != player || row.Text("Sender") == Id) continue;
        const auto [message, isNew] = given.insert({row.Text("Message"), row.Text("Text")});
        if (isNew) DeliverMessage(message->first, message->second);
      }
      // If more messages may remain, the old version is kept, so that the next poll reads them.
      if (std::ssize(messages) < MessagesKept) LastVersion = version;
    }
    SetAvailable(Data->Run("SELECT 1 FROM Faults WHERE Kind = ? AND Request = '' AND Count = 0",
                           static_cast<int>(OnlineFault::Kinds::Away))
                     .empty());
    // Closes the database, since games that keep it open would prevent each other from leaving the
    // shared-memory mode.
    if (JournalMode() == SharedMemoryMode) Release();
  } catch (const std::exception& error) {
    Close(error);
  }
}

void OnlineStore::Work::SetAvailable(bool isAvailable) {
  const bool hasChanged = IsAvailable.exchange(isAvailable) != isAvailable;
  if (!HasTried.exchange(true) || hasChanged) NotifyAvailability(isAvailable);
}
