#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Geometry.h"
#include "framework/core/Signal.h"

class BoxCollider;
class Engine;

enum class TouchPhase { Began, Moved, Ended };

/// A finger, or the mouse with its button pressed. Positions are screen coordinates from the lower left.
struct Touch {
  int Id = 0;
  TouchPhase Phase = TouchPhase::Began;
  Vec2 Position;
  Vec2 Delta;
  /// A canvas handles this touch, so the board ignores it.
  bool IsTaken = false;
};

/// Movement of the mouse wheel in notches. Positive: X to the right, Y away from the player.
struct WheelTurn {
  Vec2 Position;
  Vec2 Notches;
};

/// The player's input for each frame. Every touch begins in one frame and ends in a later one, even if both
/// events arrived between two frames. Owned by the engine.
class Input {
 public:
  explicit Input(Engine& engine);

  /// Touches of this frame. A resting finger has the phase Moved and a `Delta` of 0.
  const std::vector<Touch>& Touches() const { return _touches; }
  std::vector<Touch>& Touches() { return _touches; }
  /// Returns the first touch that no canvas handles, or null.
  const Touch* FreeTouch() const;
  /// True if the back key was released in this frame and no `TakeBack` action has handled it.
  bool IsBackPressed() const { return _isBackPressed; }
  /// True if the key of the developers' menu was pressed in this frame.
  bool IsToolsKeyPressed() const { return _isToolsKeyPressed; }
  /// Redirects the back key to this action while the subscription exists. For windows on top of the whole
  /// game. If there are several subscriptions, the latest one gets the key.
  [[nodiscard]] Subscription TakeBack(std::function<void()> action);
  const WheelTurn& Wheel() const { return _wheel; }
  /// Text typed in this frame, as UTF-8. "\b" stands for the backspace key, "\n" for the return key and
  /// "\t" for the tab key.
  const std::string& TypedText() const { return _typedText; }

  // Called by the window. The next call of `Input::NextFrame` applies the events.
  void PushTouch(int id, TouchPhase phase, Vec2 position);
  void PushBack() { _nextBack = true; }
  void PushToolsKey() { _nextToolsKey = true; }
  void PushWheel(Vec2 position, Vec2 notches);
  void PushText(std::string_view text) { _nextText += text; }

  /// Plays scripted touches, one per line: "frame began|moved|ended x y", "frame back" or "frame tools".
  /// Positions start at the upper left, like in a screenshot; frames are counted from now. Throws if a line
  /// is invalid.
  void Play(const std::string& script);

  /// Returns the collider with the highest z at this position on the layers of the mask, or null. If several
  /// have the same z, returns the one that was enabled last.
  BoxCollider* ColliderAt(Vec2 world, uint32_t layerMask) const;

 private:
  friend class Engine;
  friend class BoxCollider;
  struct Event {
    int Id;
    TouchPhase Phase;
    Vec2 Position;
  };
  struct Scripted {
    int64_t Frame;
    /// A key event instead of a touch.
    bool IsBack, IsToolsKey;
    Event What;
  };
  void NextFrame();
  void ReleaseAll();

  Engine& _engine;
  std::vector<Touch> _touches;
  std::vector<Event> _events;
  std::vector<Scripted> _script;
  std::vector<BoxCollider*> _colliders;
  bool _isBackPressed = false, _nextBack = false;
  bool _isToolsKeyPressed = false, _nextToolsKey = false;
  std::vector<std::pair<std::shared_ptr<bool>, std::function<void()>>> _backHandlers;
  std::string _typedText, _nextText;
  WheelTurn _wheel, _nextWheel;
};
