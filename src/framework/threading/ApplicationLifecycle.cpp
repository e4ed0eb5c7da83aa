/*
 * Reads the milliseconds since launch from the steady clock, which doesn't jump when the device's
 * date changes.
 */
#include "framework/threading/ApplicationLifecycle.h"

#include <chrono>

namespace {
const auto Launch = std::chrono::steady_clock::now();
}

int64_t ApplicationLifecycle::SteadyElapsed() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(steady_clock::now() - Launch).count();
}
