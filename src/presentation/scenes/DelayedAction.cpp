#include "presentation/scenes/DelayedAction.h"

#include "framework/threading/AsyncSeries.h"

Routine RunAfter(double seconds, std::function<void()> action) {
  co_await Seconds(seconds);
  SafeInvoke(action);
}
