#pragma once

#include <mutex>
#include <string>
#include <utility>
#include <vector>

/// The steps of the start that failed, for whoever tells the player. Any thread.
class FailedSteps {
 public:
  static void Add(std::string name) {
    std::lock_guard lock(_lock);
    _names.push_back(std::move(name));
  }
  /// Each is given once.
  static std::vector<std::string> Take() {
    std::lock_guard lock(_lock);
    return std::exchange(_names, {});
  }

 private:
  static inline std::mutex _lock;
  static inline std::vector<std::string> _names;
};
