#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Geometry.h"
#include "framework/core/Signal.h"

class BoxCollider;
class Engine;

enum class TouchPhase { Began, Moved, Ended };

/// One finger, or the mouse with its button down. Positions are in screen points from the lower left corner.
struct Touch {
  int Id = 0;
  TouchPhase Phase = TouchPhase::Began;
  Vec2 Position;
  Vec2 Delta;
  /// A canvas has taken it: the board and the map leave it alone.
  bool IsTaken = false;
};

/// How far the mouse's wheel was turned, in notches: to the right, and away from the player.
struct WheelTurn {
  Vec2 Position;
  Vec2 Notches;
};

/// What the player did, frame by frame. Every touch is seen as begun in one frame and as ended in a later
/// one, also when both happened between two frames. Owned by the engine.
class Input {
 public:
  explicit Input(Engine& engine);

  /// This frame's touches. A resting finger reads as moved by nothing.
  const std::vector<Touch>& Touches() const { return _touches; }
  std::vector<Touch>& Touches() { return _touches; }
  /// The first touch that no canvas has taken; null when there is none.
  const Touch* FreeTouch() const;
  /// The back key was released in this frame.
  bool IsBackPressed() const { return _isBackPressed; }
  /// The key for developers was pressed in this frame.
  bool IsToolsKeyPressed() const { return _isToolsKeyPressed; }
  /// While the subscription is kept, the back key goes to this action and nobody else sees it: for windows
  /// that stand over the whole game. The last one gets it.
  [[nodiscard]] Subscription TakeBack(std::function<void()> action);
  const WheelTurn& Wheel() const { return _wheel; }
  /// Keys and text typed in this frame, in UTF-8; "\b" for the delete key, "\n" for return.
  const std::string& TypedText() const { return _typedText; }

  // Told by the window; seen from the next frame on.
  void PushTouch(int id, TouchPhase phase, Vec2 position);
  void PushBack() { _nextBack = true; }
  void PushToolsKey() { _nextToolsKey = true; }
  void PushWheel(Vec2 position, Vec2 notches);
  void PushText(std::string_view text) { _nextText += text; }

  /// Touches given in advance, one a line: "frame began|moved|ended x y", "frame back" or "frame tools".
  /// Positions are counted from the upper left corner, as read off a screenshot; the frame counts from now.
  /// Throws with the line when it can't be read.
  void Play(const std::string& script);

  /// The front collider at this point of the world, of the layers of the mask. Front: highest z last made.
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
    /// In place of a touch.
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
  std::vector<std::pair<std::shared_ptr<bool>, std::function<void()>>> _backTakers;
  std::string _typedText, _nextText;
  WheelTurn _wheel, _nextWheel;
};
