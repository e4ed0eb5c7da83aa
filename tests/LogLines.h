#pragma once

#include <string>
#include <vector>

#include "framework/core/LogControl.h"

/// Collects the logged errors while it is registered as a log target.
class LogLines : public LogTarget {
 public:
  std::vector<std::string> Lines;
  void Write(LogLevel level, const std::string&, std::string_view text) override {
    if (level >= LogLevel::Error) Lines.emplace_back(text);
  }
};
