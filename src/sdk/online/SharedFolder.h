#pragma once

#include <atomic>
#include <chrono>
#include <filesystem>
#include <optional>
#include <set>

#include "sdk/online/OnlineFiles.h"
#include "sdk/online/SqliteDatabase.h"
#include "service/OnlineRequests.h"

/// The database of an online folder, which several games open. Stands in for the service until all clients
/// send their requests by name (`OnlineClient::Ask`), and will then be removed with `OnlineFiles`,
/// `SqliteDatabase` and `OnlineClient::Send`. If the folder can't be used, each call tries to open it again,
/// at most once a second. One thread.
class SharedFolder {
 public:
  using Message = std::pair<std::string, std::string>;

  /// game: id of this run of the game, which doesn't receive its own messages.
  SharedFolder(std::filesystem::path folder, std::string game)
      : _folder(std::move(folder)), _id(std::move(game)) {}

  /// Returns whether the database can be used.
  bool Open();
  /// Creates missing tables, then runs this in a transaction. Throws OnlineFailure if the folder can't be
  /// used.
  void Run(const OnlineRequests::TableScripts& tables, const std::function<void(OnlineDatabase&)>& run);
  /// Returns the messages to the player since the last call, each with its text.
  std::set<Message> ReadMessages(const std::string& player);

  /// Any thread: ends a repair of the database.
  std::atomic<bool> IsEnding = false;

 private:
  bool IsDatabaseInPlace() const;
  void DisableSharedMemory();
  void QuarantineDatabase();
  void Close(const std::exception& error);
  void Release();
  std::string JournalMode();
  void MakeTables(const std::string& step);
  void Prepare(const std::string& group, const std::vector<std::string>& scripts);

  const std::filesystem::path _folder;
  const std::string _id;
  OnlineFiles _files{_folder};
  ConnectionPtr _connection;
  std::optional<SqliteDatabase> _data;
  /// Prevents a new database from being created while the folder's drive is unmounted.
  bool _hasBeenOpen = false;
  std::chrono::steady_clock::time_point _nextOpening;
  std::string _lastProblem;
  /// Modification time and size of the file while the database is damaged.
  std::optional<std::pair<std::filesystem::file_time_type, uintmax_t>> _damaged;
  std::chrono::steady_clock::time_point _damagedSince;
  int64_t _lastMessage = 0;
  int64_t _lastVersion = -1;
};
