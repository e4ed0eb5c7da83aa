#pragma once

#include <cstdlib>
#include <optional>

#include "DeviceProcess.h"

/// Starts a disabled test of this test program as a separate process, and kills it at a random moment after
/// the first count that it reports.
class KilledProgram {
 public:
  /// Called by the disabled test to report a count.
  static void Tell(int count) { DeviceProcess::Answer(std::to_string(count)); }

  /// The last reported count, or nothing if the program ended by itself.
  static std::optional<int> Run(const std::string& disabledTest, int longestMicroseconds) {
    DeviceProcess program(
        {"tests", "--gtest_filter=" + disabledTest, "--gtest_brief=1", "--gtest_also_run_disabled_tests"});
    usleep(static_cast<useconds_t>(rand() % longestMicroseconds));
    const std::string last = program.Kill();
    return last.empty() ? std::nullopt : std::optional(std::stoi(last));
  }
  static int Rounds(int otherwise) {
    const char* wanted = getenv("GAME_KILL_ROUNDS");
    return wanted ? std::atoi(wanted) : otherwise;
  }
};
