#pragma once

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <optional>
#include <string>
#include <vector>

/// Starts a disabled test of this test program as a separate process, and kills it at a random moment after
/// the first count that it reports.
class KilledProgram {
 public:
  /// Called by the disabled test to report a count. Returns false when the parent no longer reads.
  static bool Tell(int count) { return write(STDOUT_FILENO, &count, sizeof count) == sizeof count; }

  /// The last reported count, or nothing if the program ended by itself.
  static std::optional<int> Run(const std::string& disabledTest, int longestMicroseconds) {
    int pipeEnds[2];
    if (pipe(pipeEnds) != 0) return std::nullopt;
    const pid_t child = fork();
    if (child == 0) {
      dup2(pipeEnds[1], STDOUT_FILENO);
      close(pipeEnds[0]);
      close(pipeEnds[1]);
      const std::string filter = "--gtest_filter=" + disabledTest;
      execl("/proc/self/exe", "tests", filter.c_str(), "--gtest_brief=1", "--gtest_also_run_disabled_tests",
            nullptr);
      _exit(1);
    }
    close(pipeEnds[1]);
    // The test program prints a header first; the counts begin after its last line.
    std::vector<char> told(1 << 16);
    size_t count = 0;
    bool isKilled = false;
    for (ssize_t more; (more = read(pipeEnds[0], &told[count], told.size() - count)) > 0;) {
      count += static_cast<size_t>(more);
      if (!isKilled && told[count - 1] != '\n') {
        usleep(static_cast<useconds_t>(rand() % longestMicroseconds));
        kill(child, SIGKILL);
        isKilled = true;
      }
    }
    close(pipeEnds[0]);
    int status = 0;
    waitpid(child, &status, 0);
    int last = 0;
    if (!WIFSIGNALED(status) || count < sizeof last) return std::nullopt;
    std::memcpy(&last, &told[count - sizeof last], sizeof last);
    return last;
  }
  static int Rounds(int otherwise) {
    const char* wanted = getenv("GAME_KILL_ROUNDS");
    return wanted ? std::atoi(wanted) : otherwise;
  }
};
