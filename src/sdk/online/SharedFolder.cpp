#include "sdk/online/SharedFolder.h"

#include <sqlite3.h>

#include <set>

#include "framework/core/Log.h"
#include "framework/values/TimeUtils.h"

namespace {

using namespace std::chrono_literals;
using SteadyClock = std::chrono::steady_clock;

const Logger logger("SharedFolder");

constexpr const char* FileName = "online.sqlite";
constexpr const char* SharedMemoryMode = "wal";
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

bool SharedFolder::Open() {
  if (_data && !IsDatabaseInPlace()) Release();
  if (_data) return true;
  if (SteadyClock::now() < _nextOpening) return false;
  try {
    if (!_hasBeenOpen) std::filesystem::create_directories(_folder);
    _connection = _files.Open(FileName, !_hasBeenOpen);
    _data.emplace(*_connection, _id);
    if (_damaged) QuarantineDatabase();
    DisableSharedMemory();
    _data->RunScript("PRAGMA synchronous = FULL;");
    Transaction transaction(*_data);
    _data->RunScript(OwnTables);
    _data->Run("DELETE FROM Messages WHERE Id <= (SELECT max(Id) FROM Messages) - ?", MessagesKept);
    if (_lastMessage == 0) {
      const auto last = _data->Run("SELECT seq FROM sqlite_sequence WHERE name = 'Messages'");
      if (!last.empty()) _lastMessage = last[0].Number("seq");
    }
    transaction.Commit();
  } catch (const std::exception& error) {
    Close(error);
    return false;
  }
  _hasBeenOpen = true;
  _lastProblem.clear();
  _lastVersion = -1;
  return true;
}

/// Returns false if the drive was unmounted or mounted again, or if the file was replaced by a backup.
bool SharedFolder::IsDatabaseInPlace() const {
  int hasMoved = 0;
  sqlite3_file_control(_connection.get(), nullptr, SQLITE_FCNTL_HAS_MOVED, &hasMoved);
  return hasMoved == 0;
}

/// Earlier versions of the game used a write-ahead log with shared memory, which doesn't work between
/// machines. The journal mode can only be changed when no other game has the database open; until then, the
/// old mode stays.
void SharedFolder::DisableSharedMemory() {
  const auto latest = SteadyClock::now() + SqliteDatabase::LockTimeout;
  while (true) {
    // An exclusive connection can read the log without shared memory.
    _data->RunScript("PRAGMA locking_mode = EXCLUSIVE");
    try {
      // Truncated instead of deleted, because other machines may notice a deletion late.
      _data->RunScript("PRAGMA journal_mode = TRUNCATE");
    } catch (const OnlineFailure&) {
      if ((sqlite3_errcode(_connection.get()) & 0xff) != SQLITE_BUSY || SteadyClock::now() > latest) throw;
    }
    _data->RunScript("PRAGMA locking_mode = NORMAL");
    if (const std::string mode = JournalMode(); mode == "truncate" || mode == SharedMemoryMode) return;
    std::this_thread::sleep_for(5ms);
  }
}

/// Copies the damaged database and starts an empty one. Devices then upload their players again.
void SharedFolder::QuarantineDatabase() {
  const std::filesystem::path file = _folder / FileName;
  const auto now = SteadyClock::now();
  const std::pair look(std::filesystem::last_write_time(file), std::filesystem::file_size(file));
  if (look != *_damaged) {
    _damaged = look;
    _damagedSince = now;
  }
  if (now < _damagedSince + DamageConfirmationTime) throw OnlineDamage(_lastProblem);

  // Only one game repairs; the others then find an intact database.
  const ConnectionPtr connection = _files.Open("repair.sqlite");
  SqliteDatabase repair(*connection, _id);
  Transaction turn(repair);
  _data->RunScript("PRAGMA locking_mode = EXCLUSIVE");
  _data->_isCancelled = [this] { return IsEnding.load(); };
  if (!IsIntact(*_data)) {
    const std::string copy = fmt::format("damaged-{}.sqlite", TimeUtils::Source.load()());
    // Delays the next attempt. On a full disk each attempt fails, and takes long if the database is large.
    _damagedSince = now + TimeBetweenRepairs;
    _files.Copy(*_connection, copy);
    try {
      sqlite3_db_config(_connection.get(), SQLITE_DBCONFIG_RESET_DATABASE, 1, nullptr);
      _data->Run("PRAGMA journal_mode = TRUNCATE");
      _data->Run("VACUUM");
    } catch (const std::exception&) {
      std::error_code error;
      std::filesystem::remove(_folder / copy, error);
      throw;
    }
    sqlite3_db_config(_connection.get(), SQLITE_DBCONFIG_RESET_DATABASE, 0, nullptr);
    // Other games that have the database open notice the change by this number. It must differ from the old
    // one, which was low.
    _data->RunScript(fmt::format("PRAGMA schema_version = {}", TimeUtils::Source.load()() & 0x3fffffff));
    logger.Error("the online folder's database was damaged and is replaced by an empty one; a copy is in {}",
                 copy);
  }
  _data->_isCancelled = nullptr;
  _damaged.reset();
}

void SharedFolder::Close(const std::exception& error) {
  const std::string problem = error.what();
  if (problem != _lastProblem) logger.Warn("the online folder can't be used: {}", problem);
  _lastProblem = problem;
  if (dynamic_cast<const OnlineDamage*>(&error) && !_damaged) _damaged.emplace();
  Release();
  _nextOpening = SteadyClock::now() + TimeBetweenOpenings;
}

void SharedFolder::Release() {
  _data.reset();
  _connection.reset();
}

std::string SharedFolder::JournalMode() {
  return _data->Run("PRAGMA journal_mode")[0].Text("journal_mode");
}

/// Runs one of the scripts that create a client's tables. If the client's row in Clients is damaged, the
/// script may have run before, so existing tables and columns aren't errors.
void SharedFolder::MakeTables(const std::string& step) {
  try {
    _data->RunScript(step);
  } catch (const OnlineFailure&) {
    throw;
  } catch (const std::runtime_error& error) {
    const std::string_view text = error.what();
    if (text.find("already exists") == text.npos && text.find("duplicate column") == text.npos) throw;
  }
}

/// Creates the missing tables of a group.
void SharedFolder::Prepare(const std::string& group, const std::vector<std::string>& scripts) {
  const auto recorded = _data->Run("SELECT Steps FROM Clients WHERE Name = ?", group);
  const int64_t known = recorded.empty() ? 0 : recorded[0].Number("Steps");
  const auto steps = std::ssize(scripts);
  for (int64_t i = 0; i < steps; ++i) {
    const std::string& step = scripts[static_cast<size_t>(i)];
    if (!IsDone(*_data, step, i < known)) MakeTables(step);
  }
  if (steps > known) _data->Run("INSERT OR REPLACE INTO Clients VALUES (?, ?)", group, steps);
}

void SharedFolder::Run(const OnlineRequests::TableScripts& tables,
                       const std::function<void(OnlineDatabase&)>& run) {
  if (!Open()) throw OnlineFailure("the folder can't be used");
  try {
    {
      Transaction transaction(*_data);
      _data->RunScript(OwnTables);
      for (const auto& [group, scripts] : tables) Prepare(group, scripts);
      transaction.Commit();
    }
    Transaction transaction(*_data);
    run(*_data);
    transaction.Commit();
  } catch (const OnlineFailure& failure) {
    // The folder may have been moved or its disk may be full. Opening it again shows the reason.
    Close(failure);
    throw;
  }
}

std::set<SharedFolder::Message> SharedFolder::ReadMessages(const std::string& player) {
  std::set<Message> found;
  if (!Open()) return found;
  try {
    // Changes when another game has written to the database.
    const int64_t version = _data->Run("PRAGMA data_version")[0].Number("data_version");
    if (version != _lastVersion) {
      // The last message has a lower number if the database was recreated or replaced by an older one.
      const auto last = _data->Run("SELECT seq FROM sqlite_sequence WHERE name = 'Messages'");
      _lastMessage = std::min(_lastMessage, last.empty() ? 0 : last[0].Number("seq"));
      const auto messages =
          _data->Run("SELECT * FROM Messages WHERE Id > ? ORDER BY Id LIMIT ?", _lastMessage, MessagesKept);
      for (const OnlineRow& row : messages) {
        _lastMessage = row.Number("Id");
        if (player.empty() || row.Text("Player") != player || row.Text("Sender") == _id) continue;
        found.insert({row.Text("Message"), row.Text("Text")});
      }
      // If more messages may remain, the old version is kept, so that the next call reads them.
      if (std::ssize(messages) < MessagesKept) _lastVersion = version;
    }
    // Closes the database, since games that keep it open would prevent each other from leaving the
    // shared-memory mode.
    if (JournalMode() == SharedMemoryMode) Release();
  } catch (const std::exception& error) {
    Close(error);
  }
  return found;
}
