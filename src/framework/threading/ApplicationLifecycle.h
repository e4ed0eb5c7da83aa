#pragma once

#include <atomic>
#include <cstdint>

#include "framework/core/Signal.h"

/// The application's pause and quit signals (main thread only), and the time since launch (any thread).
class ApplicationLifecycle {
 public:
  /// True when the application goes to the background, false when it returns.
  static inline Signal<bool> ApplicationPauseListeners;
  static inline Signal<> ApplicationQuitListeners;
  /// Milliseconds since launch.
  static int64_t GetElapsed() { return Elapsed.load()(); }

  static int64_t SteadyElapsed();
  /// Source of the elapsed time. Replaced in headless mode, where frames don't take real time.
  static inline std::atomic<int64_t (*)()> Elapsed = SteadyElapsed;
};
