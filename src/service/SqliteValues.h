#pragma once

#include "service/OnlineDatabase.h"

struct sqlite3_stmt;

/// Converts values to SQLite's and back.
class SqliteValues {
 public:
  /// The values must outlive the statement's execution. Returns SQLite's result code.
  static int Bind(sqlite3_stmt* statement, const std::vector<OnlineValue>& values);
  static std::shared_ptr<const std::vector<std::string>> GetNames(sqlite3_stmt* statement);
  static std::vector<OnlineValue> ReadRow(sqlite3_stmt* statement);
};
