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
  if (_file >= 0 && flock(_file, LOCK_EX | LOCK_NB) != 0) _isMine = errno != EWOULDBLOCK;
}

FolderLock::~FolderLock() {
  if (_file >= 0) close(_file);
}

bool FolderLock::HasForeignFiles(const std::string& folder) {
  std::error_code error;
  const bool hasFiles =
      std::filesystem::directory_iterator(folder, error) != std::filesystem::directory_iterator();
  return hasFiles && !std::filesystem::exists(folder + FileName, error);
}
