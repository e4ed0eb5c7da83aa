/*
 * Moves values between the service's types and a prepared statement, which the caller steps,
 * resets and finalizes. Values are bound before the first step, and a row is read after each step
 * that yields one. The names depend only on the statement's columns, so that all its rows can
 * share one list.
 */
#include "service/SqliteValues.h"

#include <sqlite3.h>

namespace {

struct BindValue {
  sqlite3_stmt* Statement;
  int Place;
  int operator()(std::monostate) const { return sqlite3_bind_null(Statement, Place); }
  int operator()(int64_t value) const { return sqlite3_bind_int64(Statement, Place, value); }
  int operator()(double value) const { return sqlite3_bind_double(Statement, Place, value); }
  int operator()(const std::string& value) const {
    // SQLITE_STATIC: SQLite makes no copy.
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
      // Must come before sqlite3_column_bytes, which counts the bytes of the text after any
      // conversion.
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
      return std::string(text ? text : "", static_cast<size_t>(sqlite3_column_bytes(statement, column)));
    }
  }
}

}  // namespace

int SqliteValues::Bind(sqlite3_stmt* statement, const std::vector<OnlineValue>& values) {
  int result = SQLITE_OK;
  // Stops at the first value that SQLite refuses and returns that code; an empty list gives
  // SQLITE_OK. SQLite counts places from 1, so values[0] goes to place 1.
  for (size_t i = 0; i < values.size() && result == SQLITE_OK; ++i) {
    result = std::visit(BindValue{statement, static_cast<int>(i) + 1}, values[i].Value);
  }
  return result;
}

std::shared_ptr<const std::vector<std::string>> SqliteValues::GetNames(sqlite3_stmt* statement) {
  std::vector<std::string> names;
  for (int i = 0; i < sqlite3_column_count(statement); ++i) {
    names.emplace_back(sqlite3_column_name(statement, i));
  }
  return std::make_shared<const std::vector<std::string>>(std::move(names));
}

std::vector<OnlineValue> SqliteValues::ReadRow(sqlite3_stmt* statement) {
  std::vector<OnlineValue> row;
  for (int i = 0; i < sqlite3_column_count(statement); ++i) row.push_back(ReadColumn(statement, i));
  return row;
}
