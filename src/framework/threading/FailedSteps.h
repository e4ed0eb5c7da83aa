#pragma once

#include <mutex>
#include <string>
#include <utility>
#include <vector>

/// Failed steps of the start, which are shown to the player. Any thread.
class FailedSteps {
 public:
  static void Add(std::string name) {
    std::lock_guard lock(_lock);
    _names.push_back(std::move(name));
  }
  /// Returns each failed step only once.
  static std::vector<std::string> Take() {
    std::lock_guard lock(_lock);
    return std::exchange(_names, {});
  }

 private:
  static inline std::mutex _lock;
  static inline std::vector<std::string> _names;
};
