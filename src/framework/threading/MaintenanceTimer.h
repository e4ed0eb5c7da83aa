#pragma once

#include <functional>
#include <memory>

#include "framework/core/Signal.h"

/// Repeats a task on the main thread during its lifetime. Paused while the application is in the background.
class MaintenanceTimer {
 public:
  MaintenanceTimer(float intervalInSeconds, std::function<void()> task);

 private:
  std::shared_ptr<bool> _isPaused = std::make_shared<bool>(false);
  Subscription _pauseListener;
};
