#pragma once

#include <filesystem>
#include <memory>
#include <string>

struct sqlite3;
struct sqlite3_vfs;

struct CloseConnection {
  void operator()(sqlite3* connection) const;
};
using ConnectionPtr = std::unique_ptr<sqlite3, CloseConnection>;

/// The databases of an online folder. Other users can write to that folder, so SQLite opens regular files
/// only and deletes no file but its own journals there. Must outlive its connections.
class OnlineFiles {
 public:
  explicit OnlineFiles(std::filesystem::path folder);
  ~OnlineFiles();
  OnlineFiles(const OnlineFiles&) = delete;
  OnlineFiles& operator=(const OnlineFiles&) = delete;

  /// Throws OnlineFailure.
  ConnectionPtr Open(const std::string& name, bool mayCreate = true);
  /// Copies the database file byte by byte, through the connection: opening and closing the file separately
  /// would release this process's locks on it. Throws OnlineFailure, and then leaves no copy behind.
  void Copy(sqlite3& connection, const std::string& name) const;

 private:
  struct Vfs;

  const std::filesystem::path _folder;
  std::unique_ptr<Vfs> _vfs;
};
