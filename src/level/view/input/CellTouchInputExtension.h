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

/// This game's touch input. A touch that begins while updates are shown is delayed until the session accepts
/// it, if the finger is still down and the touched piece is still there. A finished drag counts, too, if only
/// a rejected swap was shown, or if the turn begins right after it. Popups cancel touches.
class KQCellTouchInputExtension : public CellTouchInputExtension {
 public:
  explicit KQCellTouchInputExtension(LevelViewController* controller);
  void Update() override;

  Handle<LevelViewController> Ctrl;

 private:
  /// Id of the piece at this position, or 0.
  int PieceAt(Vec2 place) const;
  /// The session is waiting for a move.
  bool IsPlayersTurn() const;
  void RecordEarlyTouch();
  void ReplayEarlyTouch();

  /// In world positions.
  struct EarlyTouch {
    Vec2 Place;
    int Piece = 0;
    /// Empty while the finger is down.
    std::optional<Vec2> LiftedAt;
    double LiftTime = 0;
  };
  std::optional<EarlyTouch> _early;
};
