/*
 * Marks a save folder as in use with a non-blocking flock on a file that stays open as long as the
 * object lives.
 */
#include "framework/storage/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>

namespace {
constexpr const char* FileName = "/in-use";
}

FolderLock::FolderLock(const std::string& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  _file = open((folder + FileName).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  // EWOULDBLOCK means that another holder exists; other errors, such as missing lock support,
  // don't count as a conflict.
  if (_file >= 0 && flock(_file, LOCK_EX | LOCK_NB) != 0) _isMine = errno != EWOULDBLOCK;
}

FolderLock::~FolderLock() {
  if (_file >= 0) close(_file);
}

bool FolderLock::HasForeignFiles(const std::string& folder) {
  std::error_code error;
  // The file remains after unlocking, so it also reveals earlier use.
  if (std::filesystem::exists(folder + FileName, error)) return false;
  for (std::filesystem::directory_iterator file(folder, error), end; file != end; file.increment(error)) {
    // A server in this subfolder may have started before the game.
    if (file->path().filename() != "online") return true;
  }
  return false;
}
