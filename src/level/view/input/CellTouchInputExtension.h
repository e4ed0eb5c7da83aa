#pragma once

#include "level/view/input/InputManager.h"

class CellPositionInputEvent;
class LevelViewController;

/// Sends the touched cell and the position in it to the session whenever they change. Includes cells that a
/// fast movement crosses between two frames.
class CellTouchInputExtension : public InputExtension {
 public:
  void Update() override;

  /// Collision layers of the cells.
  uint32_t LayerMask = 0;

 protected:
  bool IsTouching() const;
  /// Treats the touch as if it began at this position.
  void BeginTouch(Vec2 place);
  /// Sends the cells on the way to this position.
  void Follow(Vec2 place);
  void EndTouch();
  std::shared_ptr<CellPositionInputEvent> MakeEvent(Vec2 place, TouchState state) const;

 private:
  void SendWhenNew(std::shared_ptr<CellPositionInputEvent> event);
  std::shared_ptr<CellPositionInputEvent> _lastEvent;
  /// World position.
  Vec2 _lastPlace;
};

/// This game's touch input. Touches that begin while updates are shown wait for the player's turn: a finger
/// that is still down, and the last swipe if it isn't too old. They are dropped if their pieces have moved or
/// changed. Later touches, popups and tutorials cancel a waiting swipe.
class KQCellTouchInputExtension : public CellTouchInputExtension {
 public:
  explicit KQCellTouchInputExtension(LevelViewController* controller);
  void Update() override;

  Handle<LevelViewController> Ctrl;

 private:
  using Piece = std::shared_ptr<const CellElement>;

  /// Null if there is none. A piece that changes becomes another one.
  Piece PieceAt(Vec2 place) const;
  /// The session is waiting for a move and has sent no further updates.
  bool IsPlayersTurn() const;
  void RecordEarlyTouch();
  void FinishSwipe(Vec2 place);
  void ReplayEarlyTouch();

  /// In world positions.
  struct EarlyTouch {
    Vec2 Place;
    Piece Touched;
    // Set when the finger is lifted: the neighbour to swap with.
    Vec2 Target = {};
    Piece Neighbor = {};
    double LiftTime = 0;
  };
  std::optional<EarlyTouch> _early;
};
