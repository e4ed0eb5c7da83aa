#include <fcntl.h>
#include <spawn.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

namespace {

/// Starts a shell that removes the folder once this process and its child processes have ended, even if they
/// are killed. They inherit the open end of the pipe that the shell reads.
bool RemoveAtEnd(const std::string& folder) {
  int ends[2];
  if (pipe(ends) != 0) return false;
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, ends[0], STDIN_FILENO);
  // CTest waits until the test's output is closed.
  posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
  posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
  posix_spawn_file_actions_addclose(&files, ends[0]);
  posix_spawn_file_actions_addclose(&files, ends[1]);
  // In its own session, the shell isn't interrupted together with the test.
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
  std::string words[] = {"sh", "-c", "read -r end; rm -rf \"$0\"", folder};
  char* const arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr};
  const int error = posix_spawn(nullptr, "/bin/sh", &files, &attributes, arguments, environ);
  posix_spawnattr_destroy(&attributes);
  posix_spawn_file_actions_destroy(&files);
  close(ends[0]);
  return error == 0;
}

/// Gives each test program its own temporary folder, because tests run in parallel.
const bool hasOwnFolder = [] {
  // Without SIGPIPE, writing to a process that has ended returns an error instead of ending the test.
  std::signal(SIGPIPE, SIG_IGN);
  std::string folder = std::filesystem::temp_directory_path() / "game-XXXXXX";
  if (!mkdtemp(folder.data()) || !RemoveAtEnd(folder)) {
    std::perror(folder.c_str());
    std::abort();
  }
  setenv("TMPDIR", folder.c_str(), 1);
  setenv("TEST_TMPDIR", (folder + "/").c_str(), 1);
  return true;
}();

}  // namespace
