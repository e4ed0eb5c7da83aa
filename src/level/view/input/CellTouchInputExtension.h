#pragma once

#include "level/view/input/InputManager.h"

class CellPositionInputEvent;
class LevelViewController;

/// Tells the session which cell the player's finger is on, and where in it: once for every change, and for
/// every cell on its way.
class CellTouchInputExtension : public InputExtension {
 public:
  void Update() override;

  /// The collision layers of the cells.
  uint32_t LayerMask = 0;

 protected:
  bool IsTouching() const;
  /// As if the finger had come down there only now.
  void BeginTouch(Vec2 place);
  void EndTouch();
  std::shared_ptr<CellPositionInputEvent> MakeEvent(Vec2 place, TouchState state) const;

 private:
  void Follow(Vec2 place);
  void SendWhenNew(std::shared_ptr<CellPositionInputEvent> event);
  std::shared_ptr<CellPositionInputEvent> _lastEvent;
  /// In the world.
  Vec2 _lastPlace;
};

/// The game's: touches count while nothing is being shown. One that began a little early counts from then on,
/// if it still holds the piece that it was meant for. A popup ends them all.
class KQCellTouchInputExtension : public CellTouchInputExtension {
 public:
  explicit KQCellTouchInputExtension(LevelViewController* controller);
  void Update() override;

  Handle<LevelViewController> Ctrl;

 private:
  /// Of the piece below that point; 0 without one.
  int PieceAt(Vec2 place) const;
  void NoteEarlyTouch();

  struct EarlyTouch {
    /// In the world.
    Vec2 Place;
    int Piece = 0;
  };
  std::optional<EarlyTouch> _early;
};
