/*
 * Reads the input system anew on each call and maps the touch phase to a state, so only the last
 * position is kept between calls.
 */
#include "level/view/input/DevicePlatform.h"

#include "engine/core/Engine.h"
#include "engine/platform/Input.h"

TouchState DesktopPlatform::GetTouchState() const {
  const Touch* touch = Engine::Current().GetInput().FreeTouch();
  if (!touch) return TouchState::None;
  switch (touch->Phase) {
    case TouchPhase::Began:
      return TouchState::Began;
    case TouchPhase::Ended:
      return TouchState::End;
    default:
      return TouchState::Mid;
  }
}

Vec2 DesktopPlatform::GetTouchPosition() const {
  if (const Touch* touch = Engine::Current().GetInput().FreeTouch()) _lastPosition = touch->Position;
  return _lastPosition;
}

// Already false in the frame of the release, while GetTouchState still reports End.
bool DesktopPlatform::HasTouchPosition() const {
  const Touch* touch = Engine::Current().GetInput().FreeTouch();
  return touch && touch->Phase != TouchPhase::Ended;
}
