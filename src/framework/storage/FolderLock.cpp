#include "framework/storage/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <stdexcept>

FolderLock::FolderLock(const std::string& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  for (std::filesystem::directory_iterator file(folder, error), end; file != end; file.increment(error)) {
    if (file->is_regular_file() && access(file->path().c_str(), R_OK) != 0)
      throw std::runtime_error(file->path().string() + " can't be read, since it belongs to another user");
  }
  _file = open((folder + "/in-use").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (_file >= 0 && flock(_file, LOCK_EX | LOCK_NB) != 0) _isMine = errno != EWOULDBLOCK;
}

FolderLock::~FolderLock() {
  if (_file >= 0) close(_file);
}
