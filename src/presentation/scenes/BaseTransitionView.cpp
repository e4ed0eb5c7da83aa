/*
 * Gives the plain views an immediate cover and exit, and the fading view an animated one. `Play`
 * and `Exit` of the fading view only store an action and a direction; `OnFrame` then moves the
 * alpha and runs the action at the end. All three share one action slot.
 */
#include "presentation/scenes/BaseTransitionView.h"

#include "engine/core/Engine.h"
#include "engine/widgets/UiElement.h"
#include "framework/core/SafeInvoke.h"

void BaseTransitionView::Play(Action onAllowedToChangeScene, bool) {
  SafeInvoke(onAllowedToChangeScene);
}

void BaseTransitionView::Exit(Action onDoneExiting) {
  SafeInvoke(onDoneExiting);
}

void FadingTransitionView::Describe(Fields& fields) {
  BaseTransitionView::Describe(fields);
  fields("Duration", Duration);
}

void FadingTransitionView::Play(Action onAllowedToChangeScene, bool displayImmediately) {
  // If this interrupts an exit, the exit's action still runs. The action of an interrupted `Play` is dropped.
  const Action cutOff = std::exchange(_onDone, nullptr);
  if (std::exchange(_isExiting, false)) SafeInvoke(cutOff);
  _onDone = std::move(onAllowedToChangeScene);
  SetAlpha(displayImmediately ? 1 : _alpha);
}

void FadingTransitionView::Exit(Action onDoneExiting) {
  _isExiting = true;
  _onDone = std::move(onDoneExiting);
}

// With a duration of 0.25 the limited step is at most 0.133, so a full fade takes at least 8
// frames.
void FadingTransitionView::OnFrame() {
  if (!_onDone) return;
  // Limited, because the first frame after loading a scene takes long.
  const float step = std::min(GetEngine().Time().UnscaledDelta, 1 / 30.0f) / Duration;
  const float goal = _isExiting ? 0 : 1;
  SetAlpha(std::clamp(_alpha + (_isExiting ? -step : step), 0.0f, 1.0f));
  if (_alpha != goal) return;
  _isExiting = false;
  // Emptied before the call, so that the action can start another `Play` or `Exit`.
  SafeInvoke(std::exchange(_onDone, nullptr));
}

// Drops a pending action without running it.
void FadingTransitionView::OnDisable() {
  _onDone = nullptr;
  _isExiting = false;
  _alpha = 0;
}

void FadingTransitionView::SetAlpha(float alpha) {
  _alpha = alpha;
  if (auto* group = GetComponent<UiGroup>()) group->Alpha = alpha;
}

void StatusWheelIndicator::Enable(bool shouldShow) {
  if (shouldShow != Object().IsActive()) Object().SetActive(shouldShow);
}
