/*
 * Moves a character by one routine per walk, which interpolates from the start position to the
 * target and then runs the arrival action.
 */
#include "level/view/stage/CustomerView.h"

#include "engine/core/Engine.h"

void CustomerView::SetLocation(int) {
  // The negative locations for queued and served leave the last place at the counter unchanged.
  if (Location >= 0) OrderingPosition = Location;
  if (ActiveDisplayAdapter) ActiveDisplayAdapter->SetLayerOrder(Location + 1);
}

void CustomerView::MoveTo(bool, Vec3 toPosition, float duration, float multiplier, Action action) {
  _activeDuration += duration * multiplier;
  _moveAction = std::move(action);
  _activeToPosition = toPosition;
  // A running walk reads the new target and duration in its next frame, so a second routine must
  // not start.
  if (std::exchange(_isMoving, true)) return;
  _startTime = GetEngine().Time().Now;
  _oldFromPosition = GetTransform().Position();
  StartRoutine(Move());
}

Routine CustomerView::Move() {
  return Walk();
}

Routine CustomerView::Walk() {
  while (!GetTransform().Position().IsNear(_activeToPosition)) {
    const float elapsed = static_cast<float>(GetEngine().Time().Now - _startTime);
    // Also covers a duration of 0: the division below is then not reached.
    const bool isThere = elapsed >= _activeDuration;
    GetTransform().SetPosition(
        isThere ? _activeToPosition
                : Lerp(_oldFromPosition, _activeToPosition, std::max(0.f, elapsed / _activeDuration)));
    co_await NextFrame();
  }
  // Reset before the action runs, so that a `MoveTo` inside it starts a new walk instead of
  // extending this one.
  _isMoving = false;
  _activeDuration = 0;
  _startTime = 0;
  // The action may destroy this view or start the next walk.
  if (const Action arrive = std::exchange(_moveAction, nullptr)) arrive();
}
