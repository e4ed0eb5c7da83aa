/*
 * Waits in a coroutine that owns its copy of the action.
 */
#include "presentation/scenes/DelayedAction.h"

#include "framework/core/SafeInvoke.h"

Routine RunAfter(double seconds, std::function<void()> action) {
  co_await Seconds(seconds);
  SafeInvoke(action);
}
