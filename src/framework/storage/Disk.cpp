/*
 * Implements file operations on POSIX calls and std::filesystem, reporting failures as exceptions.
 * Write goes through a temporary file beside the destination: fill, sync, close, rename, then sync
 * the folder. That order matters, because a rename before the sync could leave the final name
 * pointing to incomplete contents after a power failure.
 */
#include "framework/storage/Disk.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <fstream>
#include <system_error>

namespace {

// Reads errno, so call it directly after the failed system call, before anything else can change
// it.
[[noreturn]] void Fail(const std::string& what, const std::string& path) {
  throw std::system_error(errno, std::generic_category(), what + " " + path);
}

class OpenFile {
 public:
  OpenFile(const std::string& path, int flags)
      : _path(path), _file(open(path.c_str(), flags | O_CLOEXEC, 0600)) {
    if (_file < 0) Fail("can't open", path);
  }
  ~OpenFile() { Close(); }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  int Number() const { return _file; }
  void Sync() {
    if (fsync(_file) != 0) Fail("can't write", _path);
  }
  // The number is set to -1 before closing, so the destructor doesn't close it again; the system
  // may have reused it for another file by then.
  int Close() { return _file < 0 ? 0 : close(std::exchange(_file, -1)); }

 private:
  std::string _path;
  int _file;
};

std::string FolderOf(const std::string& path) {
  const std::string folder = std::filesystem::path(path).parent_path().string();
  // A bare name such as "save" has no parent path, and opening an empty path would fail.
  return folder.empty() ? "." : folder;
}

/// Makes renames survive a power failure.
void SyncFolder(const std::string& path) {
  OpenFile(FolderOf(path), O_RDONLY | O_DIRECTORY).Sync();
}

}  // namespace

std::shared_ptr<Disk> Disk::Local() {
  static const auto disk = std::make_shared<Disk>();
  return disk;
}

bool Disk::Exists(const std::string& path) const {
  return std::filesystem::exists(path);
}

bool Disk::IsEmpty(const std::string& path) const {
  return std::filesystem::file_size(path) == 0;
}

Bytes Disk::Read(const std::string& path) const {
  std::ifstream file;
  file.exceptions(std::ios::failbit | std::ios::badbit);
  file.open(path, std::ios::binary);
  Bytes bytes(std::filesystem::file_size(path));
  file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  return bytes;
}

void Disk::Write(const std::string& path, const Bytes& bytes) {
  std::filesystem::create_directories(FolderOf(path));
  const std::string unfinished = path + ".unfinished";
  try {
    OpenFile file(unfinished, O_WRONLY | O_CREAT | O_TRUNC);
    // Continues after partial writes: if 4 of 10 bytes were written, the next call starts at
    // offset 4 with 6 bytes left. An interrupted call (EINTR) is repeated.
    for (size_t done = 0; done < bytes.size();) {
      const int64_t written = WriteSome(file.Number(), bytes.data() + done, bytes.size() - done);
      if (written > 0) {
        done += static_cast<size_t>(written);
      } else if (written == 0 || errno != EINTR) {
        Fail("can't write", path);
      }
    }
    file.Sync();
    // Closed explicitly because the destructor ignores the result of close.
    if (file.Close() != 0) Fail("can't write", path);
    std::filesystem::rename(unfinished, path);
  } catch (...) {
    unlink(unfinished.c_str());
    throw;
  }
  SyncFolder(path);
}

void Disk::Move(const std::string& from, const std::string& to) {
  std::filesystem::rename(from, to);
  SyncFolder(to);
}

void Disk::Delete(const std::string& path) {
  std::filesystem::remove(path);
}

int64_t Disk::WriteSome(int file, const uint8_t* bytes, size_t count) {
  return write(file, bytes, count);
}
