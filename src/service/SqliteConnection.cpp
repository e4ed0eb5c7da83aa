/*
 * Runs SQL on one SQLite file. Each text is prepared once and kept for later calls; a run binds
 * its values, copies all rows out and resets the statement, so that the rows don't depend on it.
 * Failed runs and scripts end in a common function, which decides from SQLite's code whether only
 * the statement failed or the database can't be used.
 */
#include "service/SqliteConnection.h"

#include <sqlite3.h>

namespace {

int BindValue(sqlite3_stmt* statement, int place, const OnlineValue& value) {
  if (const auto* number = std::get_if<int64_t>(&value.Value)) {
    return sqlite3_bind_int64(statement, place, *number);
  }
  if (const auto* text = std::get_if<std::string>(&value.Value)) {
    // SQLITE_STATIC: SQLite makes no copy.
    return sqlite3_bind_text64(statement, place, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
  }
  return sqlite3_bind_null(statement, place);
}

OnlineValue ReadColumn(sqlite3_stmt* statement, int column) {
  switch (sqlite3_column_type(statement, column)) {
    case SQLITE_NULL:
      return {};
    case SQLITE_INTEGER:
      return sqlite3_column_int64(statement, column);
    default: {
      // The order matters: sqlite3_column_text may convert the value, and sqlite3_column_bytes
      // then counts the converted text.
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
      return std::string(text ? text : "", static_cast<size_t>(sqlite3_column_bytes(statement, column)));
    }
  }
}

}  // namespace

void SqliteConnection::Close::operator()(sqlite3* connection) const {
  sqlite3_close(connection);
}

SqliteConnection::SqliteConnection(const std::string& file) {
  constexpr int lockTimeout = 10'000;
  sqlite3* connection = nullptr;
  const int result = sqlite3_open(file.c_str(), &connection);
  // Owned before the check, since SQLite usually returns a connection even if opening fails. The
  // exception then closes it, after its message was read.
  _connection.reset(connection);
  if (result != SQLITE_OK) throw OnlineFailure(file + ": " + sqlite3_errmsg(connection));
  sqlite3_busy_timeout(connection, lockTimeout);
  RunScript("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA secure_delete = ON;");
}

SqliteConnection::~SqliteConnection() {
  // Runs before the connection is destroyed, because sqlite3_close refuses to close one that still
  // has prepared statements.
  for (const auto& [text, statement] : _statements) sqlite3_finalize(statement);
}

void SqliteConnection::CheckIntegrity() {
  // The argument 1 stops at the first problem, so the first row holds either "ok" or its
  // description.
  const std::string found = Run("PRAGMA quick_check(1)")[0].Text("quick_check");
  if (found != "ok") throw OnlineDamage(found);
}

void SqliteConnection::RunScript(const std::string& script) {
  if (sqlite3_exec(_connection.get(), script.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
}

void SqliteConnection::Rollback() noexcept {
  // The result is ignored, because SQLite ends the transaction itself after some errors, and
  // ROLLBACK then fails.
  sqlite3_exec(_connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

int SqliteConnection::ChangedRows() const {
  return sqlite3_changes(_connection.get());
}

std::vector<OnlineRow> SqliteConnection::RunWith(const std::string& text,
                                                 const std::vector<OnlineValue>& values) {
  // A new text gets a null entry, which the preparation fills through this reference. If that
  // fails, the entry stays null and the next call prepares again.
  sqlite3_stmt*& statement = _statements[text];
  if (!statement &&
      sqlite3_prepare_v2(_connection.get(), text.c_str(), -1, &statement, nullptr) != SQLITE_OK) {
    Fail();
  }
  // Resets on return and on every exception. A statement that was stepped but not reset refuses
  // new values.
  const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> reset(statement, &sqlite3_reset);
  int place = 0;
  for (const OnlineValue& value : values) {
    // SQLite's length() would ignore the rest of the text, and with it limits.
    if (const auto* one = std::get_if<std::string>(&value.Value); one && one->find('\0') != one->npos)
      throw OnlineRefusal("texts can't contain null characters");
    if (BindValue(statement, ++place, value) != SQLITE_OK) Fail();
  }
  const int columns = sqlite3_column_count(statement);
  std::vector<std::string> names;
  for (int i = 0; i < columns; ++i) names.emplace_back(sqlite3_column_name(statement, i));
  const auto sharedNames = std::make_shared<const std::vector<std::string>>(std::move(names));
  std::vector<OnlineRow> rows;
  int result;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
    std::vector<OnlineValue> row;
    for (int i = 0; i < columns; ++i) row.push_back(ReadColumn(statement, i));
    rows.emplace_back(sharedNames, std::move(row));
  }
  if (result != SQLITE_DONE) Fail();
  return rows;
}

/// Errors of a statement refuse its request only; all others mean that the database can't be used.
void SqliteConnection::Fail() const {
  // The low byte is the primary code: SQLITE_CONSTRAINT_UNIQUE, 2067, becomes 19,
  // SQLITE_CONSTRAINT.
  const int kind = sqlite3_errcode(_connection.get()) & 0xff;
  std::string problem = sqlite3_errmsg(_connection.get());
  if (kind == SQLITE_ERROR || kind == SQLITE_CONSTRAINT || kind == SQLITE_RANGE || kind == SQLITE_TOOBIG) {
    throw std::runtime_error(problem);
  }
  problem = std::string(sqlite3_db_filename(_connection.get(), "main")) + ": " + problem;
  if (kind == SQLITE_CORRUPT || kind == SQLITE_NOTADB) throw OnlineDamage(problem);
  throw OnlineFailure(problem);
}
