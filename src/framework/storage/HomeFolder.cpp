/*
 * Builds a per-program folder path from the environment, falling back to the user database for the
 * home directory.
 */
#include "framework/storage/HomeFolder.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>

std::filesystem::path HomeFolder(const char* variable, const char* inHome, const char* program) {
  // Relative or empty values are ignored, as if the variable were unset.
  if (const char* set = std::getenv(variable); set && *set == '/')
    return std::filesystem::path(set) / program;
  const char* home = std::getenv("HOME");
  if (!home || *home != '/') {
    const passwd* user = getpwuid(getuid());
    home = user ? user->pw_dir : nullptr;
  }
  return home && *home == '/' ? std::filesystem::path(home) / inHome / program : "";
}
