#include "service/SqliteConnection.h"

#include <sqlite3.h>

#include "service/SqliteValues.h"

void SqliteConnection::Close::operator()(sqlite3* connection) const {
  sqlite3_close(connection);
}

SqliteConnection::SqliteConnection(const std::string& file) {
  constexpr int lockTimeout = 10'000;
  sqlite3* connection = nullptr;
  const int result = sqlite3_open(file.c_str(), &connection);
  _connection.reset(connection);
  if (result != SQLITE_OK) throw OnlineFailure(file + ": " + sqlite3_errmsg(connection));
  sqlite3_busy_timeout(connection, lockTimeout);
  RunScript("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA secure_delete = ON;");
}

SqliteConnection::~SqliteConnection() {
  for (const auto& [text, statement] : _statements) sqlite3_finalize(statement);
}

void SqliteConnection::CheckIntegrity() {
  const std::string found = Run("PRAGMA quick_check(1)")[0].Text("quick_check");
  if (found != "ok") throw OnlineDamage(found);
}

void SqliteConnection::RunScript(const std::string& script) {
  if (sqlite3_exec(_connection.get(), script.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
}

void SqliteConnection::Rollback() noexcept {
  sqlite3_exec(_connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

int SqliteConnection::ChangedRows() const {
  return sqlite3_changes(_connection.get());
}

std::vector<OnlineRow> SqliteConnection::RunWith(const std::string& text,
                                                 const std::vector<OnlineValue>& values) {
  sqlite3_stmt*& statement = _statements[text];
  if (!statement &&
      sqlite3_prepare_v2(_connection.get(), text.c_str(), -1, &statement, nullptr) != SQLITE_OK) {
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
  const int kind = sqlite3_errcode(_connection.get()) & 0xff;
  const std::string problem = sqlite3_errmsg(_connection.get());
  if (kind == SQLITE_ERROR || kind == SQLITE_CONSTRAINT || kind == SQLITE_RANGE || kind == SQLITE_TOOBIG) {
    throw std::runtime_error(problem);
  }
  if (kind == SQLITE_CORRUPT || kind == SQLITE_NOTADB) throw OnlineDamage(problem);
  throw OnlineFailure(problem);
}
