#include "presentation/scenes/BaseTransitionView.h"

#include "engine/core/EngineObject.h"
#include "framework/threading/AsyncSeries.h"
#include "presentation/scenes/DelayedAction.h"

Routine RunAfter(double seconds, std::function<void()> action) {
  co_await Seconds(seconds);
  SafeInvoke(action);
}

void BaseTransitionView::Play(Action onAllowedToChangeScene, bool) {
  SafeInvoke(onAllowedToChangeScene);
}

void BaseTransitionView::Exit(Action onDoneExiting) {
  SafeInvoke(onDoneExiting);
}

void BaseTransitionView::Delay(Action action, float time) {
  StartRoutine(RunAfter(time, std::move(action)));
}

void StatusWheelIndicator::Enable(bool shouldShow) {
  if (shouldShow != Object().IsActive()) Object().SetActive(shouldShow);
}
