#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

namespace {

/// Part of each test program: tests run side by side, and some are killed in the middle, so each program has
/// a temporary folder to itself.
class OwnTemporaryFolder {
 public:
  OwnTemporaryFolder() {
    // One that is written to after its end is noticed by what doesn't come back.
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
