#pragma once

#include <string>
#include <vector>

#include "framework/core/LogControl.h"

/// Keeps the errors that are logged while it is one of the log's targets.
class LogLines : public LogTarget {
 public:
  std::vector<std::string> Lines;
  void Write(LogLevel level, const std::string&, std::string_view text) override {
    if (level >= LogLevel::Error) Lines.emplace_back(text);
  }
};
