/*
 * Runs SQL on a connection that it doesn't own, limits the time this takes and turns SQLite's
 * result codes into exceptions. `RunWith` repeats `TryWith` while the database is locked, whereas
 * `RunScript` makes a single attempt; both report failures through `Check`. SQLite calls back into
 * this object during long statements, so the connection must outlive it.
 */
#include "sdk/online/SqliteDatabase.h"

#include <sqlite3.h>

#include <algorithm>
#include <thread>

#include "framework/values/TimeUtils.h"
#include "service/SqliteValues.h"

namespace {

using namespace std::chrono_literals;

constexpr int InstructionsBetweenChecks = 100'000;
/// Limit for a single result, to protect the memory.
constexpr size_t MaxBytes = 256 << 20;

struct Finish {
  void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};

}  // namespace

SqliteDatabase::SqliteDatabase(sqlite3& connection, std::string sender)
    : _connection(connection), _sender(std::move(sender)) {
  // A result other than 0 interrupts the running statement, which `Check` then reports as an
  // OnlineFailure.
  const auto isTooLate = [](void* self) {
    return static_cast<int>(static_cast<const SqliteDatabase*>(self)->IsTooLate());
  };
  sqlite3_progress_handler(&_connection, InstructionsBetweenChecks, isTooLate, this);
}

SqliteDatabase::~SqliteDatabase() {
  sqlite3_progress_handler(&_connection, 0, nullptr, nullptr);
}

/// A transaction has one time limit for all its statements.
void SqliteDatabase::StartTimer() {
  // Autocommit is off inside a transaction, so BEGIN sets the limit and later statements share it:
  // one that starts two seconds after BEGIN has two seconds less.
  if (sqlite3_get_autocommit(&_connection)) _latest = std::chrono::steady_clock::now() + LockTimeout;
}

bool SqliteDatabase::IsTooLate() const {
  // While `_isCancelled` is set, it replaces the time limit, so a long repair can run until the
  // game ends.
  return _isCancelled ? _isCancelled() : std::chrono::steady_clock::now() > _latest;
}

std::vector<OnlineRow> SqliteDatabase::RunWith(const std::string& statement,
                                               const std::vector<OnlineValue>& values) {
  // Separate from `_latest`, which each attempt outside a transaction moves forward and which
  // therefore couldn't end the repetition.
  const auto latest = std::chrono::steady_clock::now() + LockTimeout;
  const int wasOutside = sqlite3_get_autocommit(&_connection);
  std::vector<OnlineRow> rows;
  int result;
  while ((result = TryWith(statement, values, rows)) != SQLITE_OK) {
    // The low byte is the primary code: the extended code 517 (2 * 256 + 5) counts as SQLITE_BUSY,
    // which is 5.
    const int kind = result & 0xff;
    const bool isBusy = kind == SQLITE_BUSY || kind == SQLITE_LOCKED;
    // If the transaction was rolled back meanwhile, the request can't continue.
    const bool isStillThere = sqlite3_get_autocommit(&_connection) == wasOutside;
    if (!isBusy || !isStillThere || std::chrono::steady_clock::now() > latest) Check(result);
    std::this_thread::sleep_for(5ms);
  }
  return rows;
}

int SqliteDatabase::TryWith(const std::string& statement, const std::vector<OnlineValue>& values,
                            std::vector<OnlineRow>& rows) {
  // An earlier attempt may have read some rows before it failed; they would appear twice.
  rows.clear();
  StartTimer();
  sqlite3_stmt* made = nullptr;
  // Compiles only the first statement of the text; several at once need `RunScript`.
  int result = sqlite3_prepare_v2(&_connection, statement.c_str(), -1, &made, nullptr);
  const std::unique_ptr<sqlite3_stmt, Finish> prepared(made);
  if (result == SQLITE_OK) result = SqliteValues::Bind(made, values);
  if (result != SQLITE_OK) return result;

  const auto names = SqliteValues::GetNames(made);
  size_t bytes = 0;
  while ((result = sqlite3_step(made)) == SQLITE_ROW) {
    for (int i = 0; i < std::ssize(*names); ++i) {
      // The fixed size counts too, so that a huge number of rows with empty columns also reaches
      // the limit.
      bytes += sizeof(OnlineValue) + static_cast<size_t>(sqlite3_column_bytes(made, i));
    }
    if (bytes > MaxBytes) throw std::runtime_error("too long an answer to " + statement);
    rows.emplace_back(names, SqliteValues::ReadRow(made));
  }
  return result == SQLITE_DONE ? SQLITE_OK : result;
}

void SqliteDatabase::RunScript(const std::string& script) {
  StartTimer();
  // Stops at the first error. Outside a transaction, the statements before it stay in effect.
  Check(sqlite3_exec(&_connection, script.c_str(), nullptr, nullptr, nullptr));
}

// The exception type decides what `SharedFolder::Run` does: an OnlineFailure closes the folder,
// while a plain runtime_error from a faulty statement leaves it open. OnlineDamage lets
// `SharedFolder::Close` mark the database for replacement.
void SqliteDatabase::Check(int result) const {
  switch (result & 0xff) {
    case SQLITE_OK:
      return;
    // Errors in the statement itself.
    case SQLITE_ERROR:
    case SQLITE_CONSTRAINT:
    case SQLITE_MISMATCH:
    case SQLITE_MISUSE:
    case SQLITE_RANGE:
    case SQLITE_TOOBIG:
      throw std::runtime_error(sqlite3_errmsg(&_connection));
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB:
      throw OnlineDamage(sqlite3_errmsg(&_connection));
    default:
      throw OnlineFailure(sqlite3_errmsg(&_connection));
  }
}

// Refers to the latest INSERT, UPDATE or DELETE; a SELECT in between doesn't reset it.
int SqliteDatabase::ChangedRows() const {
  return sqlite3_changes(&_connection);
}

// Within a transaction, other games see the message only after the commit, so a request that is
// rolled back announces nothing. `SharedFolder::ReadMessages` uses the sender to skip a game's own
// messages.
void SqliteDatabase::Notify(const std::string& player, const std::string& message, const std::string& text) {
  Run("INSERT INTO Messages (Player, Message, Text, Sender, Time) VALUES (?, ?, ?, ?, ?)", player, message,
      text, _sender, TimeUtils::Source.load()());
}
