/*
 * Opens a file first and then checks the descriptor instead of the path, so that replacing the
 * file in between can't change what was checked.
 */
#include "framework/storage/OutsideFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

#include "framework/core/Log.h"

namespace {
const Logger logger("OutsideFile");
}

int OpenRegularFile(const std::string& path, int flags, unsigned int permissions) {
  // O_NOFOLLOW covers only the last part of the path; links in parent folders are still followed.
  const int file = open(path.c_str(), flags | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC, permissions);
  struct stat status {};
  if (file < 0 || (fstat(file, &status) == 0 && S_ISREG(status.st_mode))) return file;
  close(file);
  // Set after close, which may change errno itself.
  errno = S_ISDIR(status.st_mode) ? EISDIR : EINVAL;
  return -1;
}

std::optional<std::string> ReadOutsideFile(const std::filesystem::path& path, size_t maxBytes) {
  const auto refuse = [&](const std::string& why) {
    logger.Warn("{0} is ignored: {1}", path.string(), why);
    return std::nullopt;
  };
  const int file = OpenRegularFile(path, O_RDONLY);
  if (file < 0) {
    if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
    return refuse(errno == EINVAL || errno == ELOOP ? "not a regular file"
                                                    : std::generic_category().message(errno));
  }
  // Checks the length while reading, because the file may still grow.
  std::string text;
  ssize_t read = 0;
  char part[1 << 16];
  // Stops once the limit is exceeded, so the text grows at most 65,536 bytes beyond it. An
  // interrupted read is repeated.
  while (text.size() <= maxBytes && (read = ::read(file, part, sizeof part)) != 0) {
    if (read > 0) {
      text.append(part, static_cast<size_t>(read));
    } else if (errno != EINTR) {
      break;
    }
  }
  // Saved before close can overwrite it.
  const int error = errno;
  close(file);
  if (read < 0) return refuse(std::generic_category().message(error));
  if (text.size() > maxBytes) return refuse("longer than " + std::to_string(maxBytes) + " bytes");
  return text;
}
