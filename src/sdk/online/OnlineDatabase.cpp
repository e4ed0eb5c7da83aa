/*
 * Runs a request's SQL on one SQLite connection and turns the results into rows of plain values.
 * `Run` goes through `RunWith`, which repeats `TryWith` while a lock is in the way; `Check` then
 * turns the remaining error code into an exception whose type tells a bad statement from an
 * unusable or damaged file. Statements that take too long are stopped by a progress handler, which
 * SQLite calls while they run and which compares the clock with `_latest`. A connection has one
 * such handler, so it can serve only one `OnlineDatabase` at a time.
 */
#include "sdk/online/OnlineDatabase.h"

#include <sqlite3.h>

#include <algorithm>
#include <thread>

#include "framework/values/TimeUtils.h"

namespace {

using namespace std::chrono_literals;

// Counted in instructions of SQLite's virtual machine. A larger number makes interruptions less
// punctual, a smaller one slows down the statements.
constexpr int InstructionsBetweenChecks = 100'000;
/// Limit for a single result, to protect the memory.
constexpr size_t MaxBytes = 256 << 20;

struct Finish {
  void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};

struct Bind {
  sqlite3_stmt* Statement;
  int Place;
  int operator()(std::monostate) const { return sqlite3_bind_null(Statement, Place); }
  int operator()(int64_t value) const { return sqlite3_bind_int64(Statement, Place, value); }
  int operator()(double value) const { return sqlite3_bind_double(Statement, Place, value); }
  int operator()(const std::string& value) const {
    // SQLITE_STATIC: the values outlive the statement.
    return sqlite3_bind_text64(Statement, Place, value.data(), value.size(), SQLITE_STATIC, SQLITE_UTF8);
  }
};

OnlineValue ReadColumn(sqlite3_stmt* statement, int column) {
  switch (sqlite3_column_type(statement, column)) {
    case SQLITE_NULL:
      return {};
    case SQLITE_INTEGER:
      return sqlite3_column_int64(statement, column);
    case SQLITE_FLOAT:
      return sqlite3_column_double(statement, column);
    default: {
      // Blobs end up here, too, and an empty one gives a null pointer. The text is fetched before
      // its length, since fetching can convert the value and change its length.
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
      return std::string(text ? text : "", static_cast<size_t>(sqlite3_column_bytes(statement, column)));
    }
  }
}

}  // namespace

const OnlineValue& OnlineRow::At(const std::string& column) const {
  const auto name = std::find(_names->begin(), _names->end(), column);
  if (name == _names->end()) throw std::out_of_range("there is no column " + column);
  return _values[static_cast<size_t>(name - _names->begin())];
}

bool OnlineRow::IsNone(const std::string& column) const {
  return std::holds_alternative<std::monostate>(At(column).Value);
}

std::string OnlineRow::Text(const std::string& column) const {
  const auto& value = At(column).Value;
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  if (const auto* number = std::get_if<int64_t>(&value)) return std::to_string(*number);
  return "";
}

int64_t OnlineRow::Number(const std::string& column) const {
  // Other users can write any number to the database. This range avoids overflows when adding or subtracting
  // times.
  constexpr int64_t largest = 1LL << 62;
  const auto& value = At(column).Value;
  if (const auto* number = std::get_if<int64_t>(&value)) return std::clamp(*number, -largest, largest);
  // Clamped before the conversion, because converting a double outside the range of int64_t is
  // undefined. 1e30 becomes 2^62; null and text become 0 through `Fraction`.
  return static_cast<int64_t>(
      std::clamp(Fraction(column), static_cast<double>(-largest), static_cast<double>(largest)));
}

double OnlineRow::Fraction(const std::string& column) const {
  const auto& value = At(column).Value;
  if (const auto* number = std::get_if<double>(&value)) return *number;
  if (const auto* number = std::get_if<int64_t>(&value)) return static_cast<double>(*number);
  return 0;
}

OnlineDatabase::OnlineDatabase(sqlite3& connection, std::string sender)
    : _connection(connection), _sender(std::move(sender)) {
  // A result other than 0 makes SQLite stop the running statement with SQLITE_INTERRUPT, which
  // `Check` reports as an OnlineFailure.
  const auto isTooLate = [](void* self) {
    return static_cast<int>(static_cast<const OnlineDatabase*>(self)->IsTooLate());
  };
  sqlite3_progress_handler(&_connection, InstructionsBetweenChecks, isTooLate, this);
}

OnlineDatabase::~OnlineDatabase() {
  // The handler points to this object, while the connection lives on.
  sqlite3_progress_handler(&_connection, 0, nullptr, nullptr);
}

/// A transaction has one time limit for all its statements.
void OnlineDatabase::StartTimer() {
  // Autocommit is off within a transaction, so the time set by the statement that opens it stays.
  // If that was 8 seconds ago, the next statement has 2 seconds left.
  if (sqlite3_get_autocommit(&_connection)) _latest = std::chrono::steady_clock::now() + LockTimeout;
}

bool OnlineDatabase::IsTooLate() const {
  return _isCancelled ? _isCancelled() : std::chrono::steady_clock::now() > _latest;
}

std::vector<OnlineRow> OnlineDatabase::RunWith(const std::string& statement,
                                               const std::vector<OnlineValue>& values) {
  // Limits the waiting for a lock. It is separate from `_latest`, which `TryWith` renews for each
  // attempt outside a transaction.
  const auto latest = std::chrono::steady_clock::now() + LockTimeout;
  const int wasOutside = sqlite3_get_autocommit(&_connection);
  std::vector<OnlineRow> rows;
  int result;
  while ((result = TryWith(statement, values, rows)) != SQLITE_OK) {
    // The low byte is the primary code: the extended code 517 (5 + 2 * 256) counts as SQLITE_BUSY,
    // which is 5.
    const int kind = result & 0xff;
    const bool isBusy = kind == SQLITE_BUSY || kind == SQLITE_LOCKED;
    // If the transaction was rolled back meanwhile, the request can't continue.
    const bool isStillThere = sqlite3_get_autocommit(&_connection) == wasOutside;
    // `Check` throws for each code but SQLITE_OK, so the loop goes on only if another attempt
    // makes sense.
    if (!isBusy || !isStillThere || std::chrono::steady_clock::now() > latest) Check(result);
    std::this_thread::sleep_for(5ms);
  }
  return rows;
}

int OnlineDatabase::TryWith(const std::string& statement, const std::vector<OnlineValue>& values,
                            std::vector<OnlineRow>& rows) {
  // An earlier attempt may have failed halfway through its rows.
  rows.clear();
  StartTimer();
  sqlite3_stmt* made = nullptr;
  int result = sqlite3_prepare_v2(&_connection, statement.c_str(), -1, &made, nullptr);
  const std::unique_ptr<sqlite3_stmt, Finish> prepared(made);
  // SQLite counts places from 1. One value too many ends in SQLITE_RANGE, while a ? without a
  // value stays null.
  for (size_t i = 0; i < values.size() && result == SQLITE_OK; ++i) {
    result = std::visit(Bind{made, static_cast<int>(i) + 1}, values[i].Value);
  }
  if (result != SQLITE_OK) return result;

  const int columns = sqlite3_column_count(made);
  std::vector<std::string> names;
  for (int i = 0; i < columns; ++i) names.emplace_back(sqlite3_column_name(made, i));
  const auto shared = std::make_shared<const std::vector<std::string>>(std::move(names));
  size_t bytes = 0;
  while ((result = sqlite3_step(made)) == SQLITE_ROW) {
    std::vector<OnlineValue> row;
    for (int i = 0; i < columns; ++i) {
      // Must come before `sqlite3_column_bytes`, which may convert a number to text; the column's
      // type is undefined after that.
      row.push_back(ReadColumn(made, i));
      bytes += sizeof(OnlineValue) + static_cast<size_t>(sqlite3_column_bytes(made, i));
    }
    if (bytes > MaxBytes) throw std::runtime_error("too long an answer to " + statement);
    rows.emplace_back(shared, std::move(row));
  }
  // SQLITE_DONE is the normal end. Other codes, such as SQLITE_BUSY in the middle of the rows, go
  // to `RunWith`, which may start again.
  return result == SQLITE_DONE ? SQLITE_OK : result;
}

// Unlike `RunWith`, this doesn't wait for locks: a busy database throws an OnlineFailure at once.
// SQLite stops at the first statement that fails.
void OnlineDatabase::RunScript(const std::string& script) {
  StartTimer();
  Check(sqlite3_exec(&_connection, script.c_str(), nullptr, nullptr, nullptr));
}

// Must be called before the connection is used for another statement, because SQLite keeps only
// the latest error message. Locks, interruptions, a full disk and read errors fall under
// `default`.
void OnlineDatabase::Check(int result) const {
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

int OnlineDatabase::ChangedRows() const {
  return sqlite3_changes(&_connection);
}

void OnlineDatabase::Notify(const std::string& player, const std::string& message, const std::string& text) {
  // Written through the request's own connection, so that undoing its transaction also removes the
  // message.
  Run("INSERT INTO Messages (Player, Message, Text, Sender, Time) VALUES (?, ?, ?, ?, ?)", player, message,
      text, _sender, TimeUtils::Source.load()());
}
