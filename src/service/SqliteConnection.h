#pragma once

#include <map>

#include "service/ServiceDatabase.h"

struct sqlite3;
struct sqlite3_stmt;

/// A database in a file that only one service uses, with one connection. Transactions need no repetition.
class SqliteConnection : public ServiceDatabase {
 public:
  explicit SqliteConnection(const std::string& file);
  ~SqliteConnection() override;
  SqliteConnection(const SqliteConnection&) = delete;
  SqliteConnection& operator=(const SqliteConnection&) = delete;

  /// Throws OnlineDamage if the file is damaged.
  void CheckIntegrity();
  void RunScript(const std::string& script) override;
  void Begin() override { RunScript("BEGIN IMMEDIATE"); }
  void Commit() override { RunScript("COMMIT"); }
  void Rollback() noexcept override;
  int ChangedRows() const override;

 protected:
  std::vector<OnlineRow> RunWith(const std::string& text, const std::vector<OnlineValue>& values) override;

 private:
  [[noreturn]] void Fail() const;

  struct Close {
    void operator()(sqlite3* connection) const;
  };

  std::unique_ptr<sqlite3, Close> _connection;
  /// Prepared statements by their text.
  std::map<std::string, sqlite3_stmt*> _statements;
};
