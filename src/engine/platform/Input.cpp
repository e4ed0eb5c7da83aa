/*
 * Turns window events and scripted steps into input that stays the same for a whole frame. The
 * Push methods only queue; `NextFrame` first plays the due script steps through these same
 * methods, then applies the queue to `_touches` and moves the `_next` values into those that the
 * getters return. An event for a touch that has just begun or ended goes back to `_events` and
 * waits for the next frame.
 */
#include "engine/platform/Input.h"

#include <spdlog/fmt/fmt.h>

#include <sstream>
#include <stdexcept>

#include "engine/core/Engine.h"
#include "engine/platform/BoxCollider.h"

Input::Input(Engine& engine) : _engine(engine) {}

const Touch* Input::FreeTouch() const {
  for (const Touch& touch : _touches) {
    if (!touch.IsTaken) return &touch;
  }
  return nullptr;
}

void Input::PushTouch(int id, TouchPhase phase, Vec2 position) {
  _events.push_back({id, phase, position});
}

void Input::PushWheel(Vec2 position, Vec2 notches) {
  // Notches add up until the next frame; the position is that of the latest turn.
  _nextWheel = {position, _nextWheel.Notches + notches};
}

void Input::ReleaseAll() {
  // Only queues the ends. For a touch that has already ended, `NextFrame` finds no touch with this
  // id any more and drops the event.
  for (const Touch& touch : _touches) PushTouch(touch.Id, TouchPhase::Ended, touch.Position);
}

void Input::Play(const std::string& script) {
  std::istringstream lines(script);
  std::string line;
  for (int number = 1; std::getline(lines, line); ++number) {
    std::istringstream words(line);
    std::string what;
    Scripted step{};
    if (line.empty() || line[0] == '#') continue;
    words >> step.Frame >> what;
    // Counts from the frame in which `Play` is called: 10 in frame 200 becomes 210.
    step.Frame += _engine.Time().FrameNumber;
    step.IsBack = what == "back";
    step.IsToolsKey = what == "tools";
    const bool isKey = step.IsBack || step.IsToolsKey;
    if (!isKey) {
      words >> step.What.Position.X >> step.What.Position.Y;
      step.What.Phase = what == "began"   ? TouchPhase::Began
                        : what == "moved" ? TouchPhase::Moved
                                          : TouchPhase::Ended;
    }
    if (!words || (!isKey && what != "began" && what != "moved" && what != "ended")) {
      throw std::invalid_argument(fmt::format("touches, line {}: '{}' is not understood", number, line));
    }
    _script.push_back(step);
  }
}

Subscription Input::TakeBack(std::function<void()> action) {
  const auto isKept = std::make_shared<bool>(true);
  // The list shares the flag with the subscription. `NextFrame` drops entries whose flag has
  // become false.
  _backHandlers.emplace_back(isKept, std::move(action));
  return Subscription(isKept);
}

void Input::NextFrame() {
  const auto due = [this](const Scripted& step) { return step.Frame <= _engine.Time().FrameNumber; };
  for (const Scripted& step : _script) {
    if (!due(step)) continue;
    if (step.IsBack) {
      PushBack();
    } else if (step.IsToolsKey) {
      PushToolsKey();
    } else {
      const Vec2 at = step.What.Position;
      // Scripts count y from the top: 100 on a screen 1920 high becomes 1820.
      PushTouch(step.What.Id, step.What.Phase, {at.X, _engine.ScreenSize().Y - at.Y});
    }
  }
  std::erase_if(_script, due);

  // Touches that ended in the last frame go before new events are applied, so that their id can
  // begin again.
  std::erase_if(_touches, [](const Touch& touch) { return touch.Phase == TouchPhase::Ended; });
  for (Touch& touch : _touches) {
    touch.Phase = TouchPhase::Moved;
    touch.Delta = {};
  }
  // A touch keeps the phase Began or Ended for a whole frame. Its later events are delayed until the next
  // frame.
  std::vector<Event> later;
  for (const Event& event : std::exchange(_events, {})) {
    const auto touch =
        std::find_if(_touches.begin(), _touches.end(), [&](const Touch& t) { return t.Id == event.Id; });
    if (touch == _touches.end()) {
      if (event.Phase == TouchPhase::Began)
        _touches.push_back({event.Id, event.Phase, event.Position, {}, false});
    } else if (touch->Phase != TouchPhase::Moved) {
      // If a touch begins and ends between two frames, it begins now and its end waits for the
      // next frame.
      later.push_back(event);
    } else {
      touch->Delta += event.Position - touch->Position;
      touch->Position = event.Position;
      if (event.Phase == TouchPhase::Ended) touch->Phase = TouchPhase::Ended;
    }
  }
  _events = std::move(later);
  _isBackPressed = std::exchange(_nextBack, false);
  _isToolsKeyPressed = std::exchange(_nextToolsKey, false);
  std::erase_if(_backHandlers, [](const auto& taker) { return !*taker.first; });
  if (_isBackPressed && !_backHandlers.empty()) {
    _isBackPressed = false;
    // A copy, since the action may call `TakeBack` and so reallocate the list while it runs.
    const auto take = _backHandlers.back().second;
    take();
  }
  _typedText = std::exchange(_nextText, {});
  _wheel = std::exchange(_nextWheel, {});
}

BoxCollider* Input::ColliderAt(Vec2 world, uint32_t layerMask) const {
  BoxCollider* front = nullptr;
  float height = 0;
  for (BoxCollider* collider : _colliders) {
    if (!(layerMask >> collider->Object().Layer & 1) || !collider->Contains(world)) continue;
    const float z = collider->GetTransform().Position().Z;
    // At equal z the later collider in the list wins.
    if (front && z < height) continue;
    front = collider;
    height = z;
  }
  return front;
}
