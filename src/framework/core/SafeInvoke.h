#pragma once

#include <utility>

/// Calls the action when it is set.
template <class Action, class... Args>
void SafeInvoke(const Action& action, Args&&... args) {
  if (action) action(std::forward<Args>(args)...);
}
