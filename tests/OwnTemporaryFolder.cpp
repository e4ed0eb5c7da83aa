#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

namespace {

/// Gives each test program its own temporary folder: tests run in parallel, and some are killed while they
/// write.
class OwnTemporaryFolder {
 public:
  OwnTemporaryFolder() {
    // Without SIGPIPE, writing to a process that has ended returns an error instead of ending the test.
    std::signal(SIGPIPE, SIG_IGN);
    std::string folder = std::filesystem::temp_directory_path() / "game-XXXXXX";
    if (!mkdtemp(folder.data())) return;
    _folder = folder;
    setenv("TMPDIR", folder.c_str(), 1);
    setenv("TEST_TMPDIR", (folder + "/").c_str(), 1);
  }
  ~OwnTemporaryFolder() {
    std::error_code ignored;
    if (getpid() == _owner && !_folder.empty()) std::filesystem::remove_all(_folder, ignored);
  }

 private:
  const pid_t _owner = getpid();
  std::string _folder;
};

const OwnTemporaryFolder folder;

}  // namespace
