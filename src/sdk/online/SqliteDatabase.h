#pragma once

#include <chrono>

#include "service/OnlineDatabase.h"

struct sqlite3;

/// Access to the shared tables within the transaction of a request. Store thread only.
class SqliteDatabase : public OnlineDatabase {
 public:
  /// Maximum time for waiting for another game's lock, and for the transaction itself.
  static constexpr std::chrono::seconds LockTimeout{10};

  SqliteDatabase(sqlite3& connection, std::string sender);
  ~SqliteDatabase();
  SqliteDatabase(const SqliteDatabase&) = delete;
  SqliteDatabase& operator=(const SqliteDatabase&) = delete;

  /// Number of rows changed by the last INSERT, UPDATE or DELETE.
  int ChangedRows() const override;
  /// Notifies the player's other running games after the request has succeeded. See `OnlineStore::Listen`.
  void Notify(const std::string& player, const std::string& message, const std::string& text = "") override;

 private:
  friend class SharedFolder;
  std::vector<OnlineRow> RunWith(const std::string& statement,
                                 const std::vector<OnlineValue>& values) override;
  /// Returns SQLite's result code.
  int TryWith(const std::string& statement, const std::vector<OnlineValue>& values,
              std::vector<OnlineRow>& rows);
  /// Runs several statements without values.
  void RunScript(const std::string& script);
  void Check(int result) const;
  void StartTimer();
  bool IsTooLate() const;

  sqlite3& _connection;
  std::string _sender;
  /// Time at which statements are interrupted. Other users could change the tables so that a statement never
  /// ends.
  std::chrono::steady_clock::time_point _latest;
  /// Replaces the time limit during work on the whole database, whose duration depends on the database's
  /// size.
  std::function<bool()> _isCancelled;
};
