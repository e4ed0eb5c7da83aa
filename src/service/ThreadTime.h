#pragma once

#include <ctime>

#include <chrono>

/// Returns the processor time that the calling thread has used. Unlike elapsed time, it doesn't depend on how
/// busy other programs keep the machine.
inline std::chrono::nanoseconds ThreadTime() {
  timespec used{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
  return std::chrono::seconds(used.tv_sec) + std::chrono::nanoseconds(used.tv_nsec);
}
