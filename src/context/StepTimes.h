#pragma once

#include <string>

#include "context/DeviceInfo.h"
#include "framework/core/Log.h"
#include "framework/threading/ApplicationLifecycle.h"

/// Debug log of loading times: one line for each step, with the milliseconds since the start of the game. Any
/// thread.
struct StepTimes {
  static void Report(const std::string& step) {
    static const Logger logger("StepTimes");
    if (DeviceInfo::ShowDebug()) logger.Trace("Timer | {} ({})", step, ApplicationLifecycle::GetElapsed());
  }
};
