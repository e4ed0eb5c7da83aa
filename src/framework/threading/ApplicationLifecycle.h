#pragma once

#include <atomic>
#include <cstdint>

#include "framework/core/Signal.h"

/// Tells the stores and background threads that the application pauses, resumes or quits. The main thread
/// adds the listeners and calls them.
class ApplicationLifecycle {
 public:
  /// True when the application goes to the background, false when it comes back.
  static inline Signal<bool> ApplicationPauseListeners;
  static inline Signal<> ApplicationQuitListeners;
  /// Milliseconds since launch.
  static int64_t GetElapsed() { return Elapsed.load()(); }

  static int64_t ReallyElapsed();
  /// Where that comes from; frames that take no time put their own clock in place.
  static inline std::atomic<int64_t (*)()> Elapsed = ReallyElapsed;
};
