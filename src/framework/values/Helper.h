#pragma once

#include <string>
#include <string_view>
#include <utility>

class Helper {
 public:
  /// Calls the action when there is one.
  template <class Action, class... Args>
  static void SafeInvoke(const Action& action, Args&&... args) {
    if (action) action(std::forward<Args>(args)...);
  }

  /// Compacts JSON text: whitespace goes, except inside quoted texts.
  static std::string RemoveWhitespace(std::string_view data);
};
