/*
 * Runs the task from a `TaskQueue` coroutine, which ends once the timer and its pause flag are
 * gone.
 */
#include "framework/threading/MaintenanceTimer.h"

#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/TaskQueue.h"

MaintenanceTimer::MaintenanceTimer(float intervalInSeconds, std::function<void()> task) {
  _pauseListener = ApplicationLifecycle::ApplicationPauseListeners.Listen(
      [this](bool isPaused) { *_isPaused = isPaused; });
  TaskQueue::AddCoroutine([intervalInSeconds, task = std::move(task), isPaused = std::weak_ptr(_isPaused),
                           hasWaited = false]() mutable -> std::optional<float> {
    const auto paused = isPaused.lock();
    if (!paused) return std::nullopt;
    // The first call only starts the interval. A run that falls due during a pause is skipped, not
    // postponed.
    if (std::exchange(hasWaited, true) && !*paused) task();
    return intervalInSeconds;
  });
}
