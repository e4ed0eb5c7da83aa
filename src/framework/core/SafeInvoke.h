#pragma once

#include <utility>

/// Calls the action if it is set.
template <class Action, class... Args>
void SafeInvoke(const Action& action, Args&&... args) {
  if (action) action(std::forward<Args>(args)...);
}
