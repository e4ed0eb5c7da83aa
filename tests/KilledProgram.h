#pragma once

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <optional>
#include <string>
#include <vector>

/// Starts a disabled test of this test program as a program of its own and kills it at some moment. The other
/// end tells a growing number whenever something is safely saved.
class KilledProgram {
 public:
  /// What is to be called in the disabled test. False when nobody listens any more.
  static bool Tell(int count) { return write(STDOUT_FILENO, &count, sizeof count) == sizeof count; }

  /// The last number told; nothing when the program ended by itself.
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
    // The test program greets first; the counts begin after its last line.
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
