#include "sdk/online/OnlineFiles.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <system_error>
#include <vector>

#include "framework/storage/OutsideFile.h"
#include "framework/values/Guid.h"
#include "service/OnlineDatabase.h"

namespace {

/// Larger than any player's document.
constexpr int MaxValueLength = 64 << 20;

/// Replaces open(2) in SQLite. Besides its databases, SQLite opens their folder, to sync it, and the source
/// of its random numbers.
int OpenForSqlite(const char* path, int flags, int permissions) {
  if (std::string_view(path) == "/dev/urandom") return open(path, flags);
  const int file = OpenRegularFile(path, flags, static_cast<unsigned int>(permissions));
  return file < 0 && errno == EISDIR ? open(path, flags | O_DIRECTORY) : file;
}

/// SQLite's standard file system with `OpenForSqlite`, which checks a file while opening it and therefore
/// without a race.
sqlite3_vfs& CheckedVfs() {
  static sqlite3_vfs* const vfs = [] {
    sqlite3_vfs* const standard = sqlite3_vfs_find("unix");
    const auto open = reinterpret_cast<sqlite3_syscall_ptr>(&OpenForSqlite);
    if (!standard || standard->xSetSystemCall(standard, "open", open) != SQLITE_OK)
      throw OnlineFailure("SQLite can't be restricted to regular files");
    return standard;
  }();
  return *vfs;
}

}  // namespace

void CloseConnection::operator()(sqlite3* connection) const {
  sqlite3_close_v2(connection);
}

/// Lets SQLite find and delete only the store's databases and their journals. Otherwise, a manipulated
/// rollback journal could name another file, which SQLite would delete after the rollback.
struct OnlineFiles::Vfs : sqlite3_vfs {
  Vfs() : sqlite3_vfs(CheckedVfs()), Name(MakeGuid()) {
    zName = Name.c_str();
    xAccess = [](sqlite3_vfs* vfs, const char* path, int flags, int* result) {
      *result = 0;
      return static_cast<Vfs*>(vfs)->IsOwn(path) ? CheckedVfs().xAccess(&CheckedVfs(), path, flags, result)
                                                 : SQLITE_OK;
    };
    xDelete = [](sqlite3_vfs* vfs, const char* path, int mustSync) {
      return static_cast<Vfs*>(vfs)->IsOwn(path) ? CheckedVfs().xDelete(&CheckedVfs(), path, mustSync)
                                                 : SQLITE_IOERR_DELETE;
    };
    sqlite3_vfs_register(this, 0);
  }
  ~Vfs() { sqlite3_vfs_unregister(this); }
  Vfs(const Vfs&) = delete;
  Vfs& operator=(const Vfs&) = delete;

  bool IsOwn(std::string_view path) const {
    return std::ranges::any_of(Databases, [&](const std::string& database) {
      return path.starts_with(database) &&
             std::ranges::count(std::array{"", "-journal", "-wal"}, path.substr(database.size())) > 0;
    });
  }

  const std::string Name;
  /// Full paths.
  std::vector<std::string> Databases;
};

OnlineFiles::OnlineFiles(std::filesystem::path folder)
    : _folder(std::move(folder)), _vfs(std::make_unique<Vfs>()) {}

OnlineFiles::~OnlineFiles() = default;

ConnectionPtr OnlineFiles::Open(const std::string& name, bool mayCreate) {
  // The path to the folder may contain links, but the file itself must not be a link.
  std::error_code error;
  const std::string file = std::filesystem::canonical(_folder, error) / name;
  if (error) throw OnlineFailure(_folder.string() + ": " + error.message());
  if (std::ranges::count(_vfs->Databases, file) == 0) _vfs->Databases.push_back(file);
  const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX | SQLITE_OPEN_NOFOLLOW |
                    (mayCreate ? SQLITE_OPEN_CREATE : 0);
  sqlite3* made = nullptr;
  const int result = sqlite3_open_v2(file.c_str(), &made, flags, _vfs->zName);
  ConnectionPtr connection(made);
  if (result != SQLITE_OK) {
    throw OnlineFailure(made ? file + ": " + sqlite3_errmsg(made) : "out of memory");
  }
  sqlite3_limit(made, SQLITE_LIMIT_LENGTH, MaxValueLength);
  // Disabled, because triggers and views added by other users would run within the store's statements.
  for (const int setting :
       {SQLITE_DBCONFIG_ENABLE_TRIGGER, SQLITE_DBCONFIG_ENABLE_VIEW, SQLITE_DBCONFIG_TRUSTED_SCHEMA}) {
    sqlite3_db_config(made, setting, 0, nullptr);
  }
  return connection;
}

void OnlineFiles::Copy(sqlite3& connection, const std::string& name) const {
  const auto fail = [](const std::string& why) {
    throw OnlineFailure("the damaged database can't be copied: " + why);
  };
  sqlite3_file* from = nullptr;
  sqlite3_int64 size = 0;
  if (sqlite3_file_control(&connection, "main", SQLITE_FCNTL_FILE_POINTER, &from) != SQLITE_OK || !from ||
      !from->pMethods || from->pMethods->xFileSize(from, &size) != SQLITE_OK) {
    fail("it can't be read");
  }
  std::error_code unknown;
  const auto space = std::filesystem::space(_folder, unknown);
  if (!unknown && space.available < static_cast<uintmax_t>(size)) fail("the disk is full");

  const std::string path = _folder / name;
  const int to = OpenRegularFile(path, O_WRONLY | O_CREAT | O_EXCL, 0644);
  if (to < 0) fail(std::generic_category().message(errno));
  std::vector<char> part(1 << 20);
  int error = 0;
  for (sqlite3_int64 at = 0; at < size && error == 0;) {
    const auto count = static_cast<int>(std::min<sqlite3_int64>(size - at, std::ssize(part)));
    const bool isRead = from->pMethods->xRead(from, part.data(), count, at) == SQLITE_OK;
    const ssize_t written = isRead ? write(to, part.data(), static_cast<size_t>(count)) : 0;
    if (written > 0) {
      at += written;
    } else if (written == 0 || errno != EINTR) {
      error = written == 0 ? EIO : errno;
    }
  }
  if (error == 0 && fsync(to) != 0) error = errno;
  if (close(to) != 0 && error == 0) error = errno;
  if (error == 0) return;
  unlink(path.c_str());
  fail(std::generic_category().message(error));
}
