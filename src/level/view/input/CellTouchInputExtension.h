#pragma once

#include "level/view/input/InputManager.h"

class CellPositionInputEvent;
class ElementContainer;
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
/// that is still down, and the last swipe. Their pieces are enlarged meanwhile. Waiting touches are dropped
/// if their pieces move or change, and after later touches, popups and tutorials.
class KQCellTouchInputExtension : public CellTouchInputExtension {
 public:
  explicit KQCellTouchInputExtension(LevelViewController* controller);
  void Update() override;

  Handle<LevelViewController> Ctrl;

 private:
  /// A piece that takes part in a waiting touch.
  struct Part {
    /// World position.
    Vec2 Place;
    std::shared_ptr<const CellElement> Piece;
    /// The piece is enlarged while this exists.
    std::shared_ptr<void> Highlight;
  };
  struct EarlyTouch {
    Part Touched;
    /// The neighbour to swap with. Set when the finger is lifted.
    std::optional<Part> Neighbor;
  };

  std::shared_ptr<ElementContainer> PieceAt(Vec2 place) const;
  std::optional<Part> MakePart(Vec2 place) const;
  bool IsStillThere(const Part& part) const;
  /// The session is waiting for a move and has sent no further updates.
  bool IsPlayersTurn() const;
  void RecordEarlyTouch();
  /// Returns nothing if the finger hasn't left the piece.
  std::optional<Part> FindNeighbor(Vec2 from, Vec2 to) const;
  void ReplayEarlyTouch();

  std::optional<EarlyTouch> _early;
};
