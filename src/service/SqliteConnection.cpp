#include "service/SqliteConnection.h"

#include <sqlite3.h>

#include "service/SqliteValues.h"

SqliteConnection::SqliteConnection(const std::string& file) {
  constexpr int lockTimeout = 10'000;
  if (sqlite3_open(file.c_str(), &_connection) != SQLITE_OK) {
    const std::string problem = sqlite3_errmsg(_connection);
    sqlite3_close(_connection);
    throw OnlineFailure(file + ": " + problem);
  }
  sqlite3_busy_timeout(_connection, lockTimeout);
  RunScript("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA secure_delete = ON;");
}

SqliteConnection::~SqliteConnection() {
  for (const auto& [text, statement] : _statements) sqlite3_finalize(statement);
  sqlite3_close(_connection);
}

void SqliteConnection::RunScript(const std::string& script) {
  if (sqlite3_exec(_connection, script.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
}

void SqliteConnection::Rollback() noexcept {
  sqlite3_exec(_connection, "ROLLBACK", nullptr, nullptr, nullptr);
}

int SqliteConnection::ChangedRows() const {
  return sqlite3_changes(_connection);
}

std::vector<OnlineRow> SqliteConnection::RunWith(const std::string& text,
                                                 const std::vector<OnlineValue>& values) {
  sqlite3_stmt*& statement = _statements[text];
  if (!statement && sqlite3_prepare_v2(_connection, text.c_str(), -1, &statement, nullptr) != SQLITE_OK) {
    Fail();
  }
  const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> reset(statement, &sqlite3_reset);
  if (SqliteValues::Bind(statement, values) != SQLITE_OK) Fail();
  const auto names = SqliteValues::GetNames(statement);
  std::vector<OnlineRow> rows;
  int result;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
    rows.emplace_back(names, SqliteValues::ReadRow(statement));
  }
  if (result != SQLITE_DONE) Fail();
  return rows;
}

/// Errors of a statement refuse its request only; all others mean that the database can't be used.
void SqliteConnection::Fail() const {
  const int kind = sqlite3_errcode(_connection) & 0xff;
  const std::string problem = sqlite3_errmsg(_connection);
  if (kind == SQLITE_ERROR || kind == SQLITE_CONSTRAINT || kind == SQLITE_RANGE || kind == SQLITE_TOOBIG) {
    throw std::runtime_error(problem);
  }
  throw OnlineFailure(problem);
}
