#pragma once

#include <mutex>
#include <string>
#include <utility>
#include <vector>

/// Names of `AsyncSeries` steps that threw an exception. Any thread.
class FailedSteps {
 public:
  static void Add(std::string name) {
    std::lock_guard lock(_lock);
    _names.push_back(std::move(name));
  }
  /// Returns the names added since the last call.
  static std::vector<std::string> Take() {
    std::lock_guard lock(_lock);
    return std::exchange(_names, {});
  }

 private:
  static inline std::mutex _lock;
  static inline std::vector<std::string> _names;
};
