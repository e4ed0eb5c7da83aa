#pragma once

#include <string>

#include "context/DeviceInfo.h"
#include "framework/core/Log.h"
#include "framework/threading/ApplicationLifecycle.h"

/// What developers read to see where the time goes until a scene is there: one line in the log for each step,
/// with the milliseconds since the game was started. Any thread.
struct StepTimes {
  static void Report(const std::string& step) {
    static const Logger logger("StepTimes");
    if (DeviceInfo::ShowDebug()) logger.Trace("Timer | {} ({})", step, ApplicationLifecycle::GetElapsed());
  }
};
